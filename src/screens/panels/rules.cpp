/*
 * Answers red dot queries by searching the registered rules, asking their conditions anew on each
 * call.
 */
#include "screens/panels/rules.h"

#include "screens/panels/SystemOpen.h"

static bool canOpenTab(const PanelRule& rule) {
    return SystemOpen::PageBtn(rule.key, rule.tab, Silently) && SystemOpen::PageOpen(rule.key, rule.tab, Silently);
}

// Whole is -1, not a tab number, so such rules skip the SystemOpen checks.
static bool isDue(const PanelRule& rule) { return rule.holds() && (rule.tab == PanelRule::Whole || canOpenTab(rule)); }

bool RedDot::isOn(std::string_view key) {
    return any(all(), [&](auto& rule) { return rule.key == key && isDue(rule); });
}

bool RedDot::isOn(std::string_view key, int tab) {
    return any(all(), [&](auto& rule) { return rule.key == key && rule.tab == tab && isDue(rule); });
}

// Doesn't call holds(), so a rule counts even while its dot is off.
bool RedDot::isKnown(std::string_view key, int tab) {
    return any(all(), [&](auto& rule) { return rule.key == key && rule.tab == tab; });
}
