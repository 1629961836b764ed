#include "screens/panels/rules.h"

#include "screens/panels/SystemOpen.h"

static bool isDue(const PanelRule& rule) {
    auto isReached = [&] {
        return SystemOpen::PageBtn(rule.key, rule.tab, Silently) && SystemOpen::PageOpen(rule.key, rule.tab, Silently);
    };
    return rule.holds() && (rule.tab == PanelRule::Whole || isReached());
}

bool RedDot::isOn(std::string_view key) {
    return any(all(), [&](auto& rule) { return rule.key == key && isDue(rule); });
}

bool RedDot::isOn(std::string_view key, int tab) {
    return any(all(), [&](auto& rule) { return rule.key == key && rule.tab == tab && isDue(rule); });
}

bool RedDot::isKnown(std::string_view key, int tab) {
    return any(all(), [&](auto& rule) { return rule.key == key && rule.tab == tab; });
}
