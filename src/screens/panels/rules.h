#pragma once
#include "base/lists.h"
#include "base/Rows.h"

// What a feature says of its panel, or of one tab of it. It stands in the feature's own file.
struct PanelRule {
    static constexpr int Whole = -1;  // the panel itself

    std::string key;
    int tab;
    bool (*holds)();
};

// What the panel or the tab asks for besides the level and the day that the tables name. The function tells the player
// why not, and answers false:
//   const OpenRule warehouse("beibao", 3, [] { return isVip(3) || offerVip(); });
struct OpenRule : private ManyRows<OpenRule, PanelRule> {
    OpenRule(std::string key, int tab, bool (*allows)()) : ManyRows({std::move(key), tab, allows}) {}
    OpenRule(std::string key, bool (*allows)()) : OpenRule(std::move(key), PanelRule::Whole, allows) {}

    static bool allows(std::string_view key, int tab = PanelRule::Whole) {
        return !any(all(), [&](auto& rule) { return rule.key == key && rule.tab == tab && !rule.holds(); });
    }
};

// Whether there is something for the player to do. Whoever draws a button that leads there asks, and puts a dot on it:
//   const RedDot mails("youjian", [] { return session<Mailbox>().hasUnread(); });
//   showTishi(btn_youjian, RedDot::isOn("youjian"));
struct RedDot : private ManyRows<RedDot, PanelRule> {
    RedDot(std::string key, int tab, bool (*isOn)()) : ManyRows({std::move(key), tab, isOn}) {}
    RedDot(std::string key, bool (*isOn)()) : RedDot(std::move(key), PanelRule::Whole, isOn) {}

    static bool isOn(std::string_view key) {
        return any(all(), [&](auto& rule) { return rule.key == key && rule.holds(); });
    }
    static bool isOn(std::string_view key, int tab) {
        return any(all(), [&](auto& rule) { return rule.key == key && rule.tab == tab && rule.holds(); });
    }
};

// Whether the activity behind a button of the main screen's bar runs for the player, by the panel's key:
//   const Running wheel("choujiang", [] { return !session<Wheel>().isOver(); });
// "showyoushangbut" and "removeyoushangbut" tell the bar, with the button's name, that it began or ended; the first one
// without a name, that any may have.
struct Running : private ManyRows<Running, PanelRule> {
    Running(std::string key, bool (*runs)()) : ManyRows({std::move(key), PanelRule::Whole, runs}) {}

    static bool isOn(std::string_view key) {
        return any(all(), [&](auto& rule) { return rule.key == key && rule.holds(); });
    }
};
