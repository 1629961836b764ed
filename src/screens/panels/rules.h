#pragma once
#include "base/lists.h"
#include "base/Rows.h"

// A condition that belongs to a panel or to one of its tabs. Each feature defines the rules of its panel in its own
// file.
struct PanelRule {
    static constexpr int Whole = -1;  // the rule is for the panel, not for a tab

    std::string key;
    int tab;
    bool (*holds)();
};

// A condition for opening a panel or a tab, in addition to the level and the day in the tables. When the function
// returns false, it has also told the player why:
//   const OpenRule warehouse("beibao", 3, [] { return isVip(3) || offerVip(); });
struct OpenRule : private ManyRows<OpenRule, PanelRule> {
    OpenRule(std::string key, int tab, bool (*allows)()) : ManyRows({std::move(key), tab, allows}) {}
    OpenRule(std::string key, bool (*allows)()) : OpenRule(std::move(key), PanelRule::Whole, allows) {}

    static bool allows(std::string_view key, int tab = PanelRule::Whole) {
        return !any(all(), [&](auto& rule) { return rule.key == key && rule.tab == tab && !rule.holds(); });
    }
};

// Whether the player can do something in a panel or on a tab. Then the buttons of the main screen that open the panel,
// and the tab itself, show a red dot:
//   const RedDot mails("youjian", [] { return session<Mailbox>().hasUnread(); });
// Other buttons that lead to the panel follow the rule with:
//   followTishi(btn_youjian, 0, 0, [] { return RedDot::isOn("youjian"); });
struct RedDot : private ManyRows<RedDot, PanelRule> {
    RedDot(std::string key, int tab, bool (*isOn)()) : ManyRows({std::move(key), tab, isOn}) {}
    RedDot(std::string key, bool (*isOn)()) : RedDot(std::move(key), PanelRule::Whole, isOn) {}

    // Whether the panel or any of its tabs has a red dot. Tabs that the player can't open yet don't count.
    static bool isOn(std::string_view key);
    static bool isOn(std::string_view key, int tab);
    static bool isKnown(std::string_view key, int tab);  // whether there is a rule for this tab
};

// Whether an activity is running for the player, by the key of its panel. The main screen shows the activity's button
// as long as the function returns true.
//   const Running wheel("choujiang", [] { return !session<Wheel>().isOver(); });
struct Running : private ManyRows<Running, PanelRule> {
    Running(std::string key, bool (*runs)()) : ManyRows({std::move(key), PanelRule::Whole, runs}) {}

    static bool isOn(std::string_view key) {
        return any(all(), [&](auto& rule) { return rule.key == key && rule.holds(); });
    }
};

// A round button above the orb on the main screen, by its number. It is shown while the function returns a number other
// than 0, which stands for the cause. When the player has tapped the button, it disappears until there is another
// cause, or until the next day.
//   const Calling gift(18, [] { return session<Gifts>().waiting(); });
struct Calling : Rows<Calling, int32_t, int64_t (*)()> {
    using Rows::Rows;

    // The cause for a button that is shown while other players wait for an answer: the sum of their ids, because that
    // changes when somebody else waits.
    static int64_t by(const auto& waiting) {
        int64_t cause = 0;
        for (const auto& player : waiting) cause += player.id;
        return cause;
    }
};
