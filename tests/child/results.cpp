// After a fight a window shows the result and then leads the player out, or on to the next floor. He must get out just
// as well if he closes the window early, another window replaces it, or its message is lost.
#include "child/Child.h"
#include "Fighter.h"
#include "scenes/Fights.h"

namespace {

struct Results : Fighting {
    enum End { Won, Lost, Late, ends };             // how the fight ends
    enum Fate { Escaped, Covered, Missed, fates };  // what happens to the window with the result

    // Whether the player is outside, or on the next floor, where new monsters live.
    bool hasLeft(const Bout& fight) const {
        auto& player = role->get<demo::Player>();
        return !isIn(fight) || (player.hp > 0 && any(player.scene->things, [](const auto& thing) {
                                    auto* monster = thing->template as<demo::Monster>();
                                    return monster && monster->hp > 0;
                                }));
    }
    // Lets the player win, lose or run out of time.
    void end(const Bout& fight, End how) {
        auto& player = role->get<demo::Player>();
        if (fight.lasts) {
            server->advance(untilBattle * 1000);
            seconds(1);
        }
        if (how == Won) killAll(*role);
        if (how == Lost) demo::hurt(player, player.maxhp * 100, demo::Hurt::Plain, player);
        if (how == Late) server->advance(std::max(fight.lasts, 900) * 1000);
        seconds(2);
    }
    // Ends a fight in this way, disturbs the window with its result, and waits until the player is outside.
    void play(const Bout& fight, End how, Fate fate) {
        constexpr const char *ending[] = {"won", "lost", "out of time"}, *becomes[] = {"escaped", "covered", "missed"};
        constexpr double longest = 40;
        std::string what = std::string(fight.what) + ", " + ending[how] + ", " + becomes[fate];
        std::puts(what.c_str());
        enter(fight);
        if (fate == Missed) server->held = results;
        end(fight, how);
        if (fate == Escaped) press(Key::Escape);
        if (fate == Covered) UIopenManager::Open({"beibao", 0, MenuParams::OPEN});
        if (fate == Missed) awayWhile([] {});
        until(
            what + ": the player has left", [&] { return hasLeft(fight); }, longest);
        DialogManager::current().closeAll();
        bool goesOn = isIn(fight);
        if (goesOn) demo::OnOrder::all().at("go")(*role, {home, 0, 0});
        waitForScene(goesOn ? home : role->record.sceneId);
        putAway();
    }
};

// A short run plays two fights, a long one all of them, each with a random end.
TEST_F(Results, LeadOutWhateverBecomesOfTheirWindow) {
    grow();
    if (!minutes) {
        play(fights[2], Won, Escaped);
        return play(fights[3], Lost, Covered);
    }
    constexpr int64_t untilMorning = 18 * 3600'000;  // one battle can't be entered in the afternoon
    server->advance(untilMorning);
    seconds(5);
    std::mt19937 random(seed);
    for (const Bout& fight : fights)
        play(fight, static_cast<End>(random() % ends), static_cast<Fate>(random() % fates));
}

}  // namespace
