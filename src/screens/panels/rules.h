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

// Whether there is something for the player to do. That is all: the buttons of the menu and of the bar that lead there,
// and the tabs of the panel, look for it again and again. Any other button says so:
//   const RedDot mails("youjian", [] { return session<Mailbox>().hasUnread(); });
//   followTishi(btn_youjian, 0, 0, [] { return RedDot::isOn("youjian"); });
struct RedDot : private ManyRows<RedDot, PanelRule> {
    RedDot(std::string key, int tab, bool (*isOn)()) : ManyRows({std::move(key), tab, isOn}) {}
    RedDot(std::string key, bool (*isOn)()) : RedDot(std::move(key), PanelRule::Whole, isOn) {}

    // What waits on a tab that isn't open yet doesn't count.
    static bool isOn(std::string_view key);
    static bool isOn(std::string_view key, int tab);
    static bool isKnown(std::string_view key, int tab);
};

// Whether the activity behind a button of the main screen's bar runs for the player, by the panel's key. The button is
// there as long as it does.
//   const Running wheel("choujiang", [] { return !session<Wheel>().isOver(); });
struct Running : private ManyRows<Running, PanelRule> {
    Running(std::string key, bool (*runs)()) : ManyRows({std::move(key), PanelRule::Whole, runs}) {}

    static bool isOn(std::string_view key) {
        return any(all(), [&](auto& rule) { return rule.key == key && rule.holds(); });
    }
};

// A round button above the orb, by its number. It calls the player as long as there is a cause; he who has tapped it is
// called again when there is another one, and on another day.
//   const Calling gift(18, [] { return session<Gifts>().waiting(); });
struct Calling : Rows<Calling, int32_t, int64_t (*)()> {
    using Rows::Rows;

    // For those who wait for his answer, by their ids: somebody else is another cause.
    static int64_t by(const auto& waiting) {
        int64_t cause = 0;
        for (const auto& one : waiting) cause += one.id;
        return cause;
    }
};
