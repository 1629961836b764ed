#include "Duels.h"
#include "Dungeons.h"
#include "features/dungeons/events.h"
#include "features/dungeons/messages.h"
#include "features/dungeons/team/events.h"
#include "Fighter.h"
#include "Fights.h"
#include "log.h"
#include "Mailbox.h"
#include "OnOrder.h"
#include "Scene.h"
#include "velm/UILabel.h"
#include "world/map/MapUtil.h"

#include <span>

namespace {

// The player loses his connection, or starts the client again, while he is in a dungeon or a battle.
struct Returning : Fighting {
    // Components of the windows that the tests use
    static constexpr auto gateExitButton = "renwuyindao_kelumen/but_tuichu";
    static constexpr auto gateClock = "renwuyindao_kelumen/lab_sj";
    static constexpr auto sealClock = "renwuyindao_fengmoda/daojishi";
    static constexpr auto ruinsClock = "renwuyindao_teskelyiji/lab_sj";
    static constexpr auto teamClock = "renwuyindao_tuandui/lab_time";

    // The time on a clock such as 9:30 or 0:09:30, in seconds.
    int32_t secondsOn(const std::string& clock) {
        int32_t total = 0, digits = 0;
        for (char letter : text(clock)) {
            if (letter == ':') {
                total = (total + digits) * 60;
                digits = 0;
            } else if (isdigit(static_cast<unsigned char>(letter))) digits = digits * 10 + letter - '0';
        }
        return total + digits;
    }
    // The sum of everything that fights can bring: money, badges, letters and points.
    int64_t wealth() const {
        constexpr int32_t badge = 210200142;
        auto& bag = role->get<demo::Bag>();
        return bag.count(coin) + bag.count(badge) + std::ssize(role->get<demo::Mailbox>().letters) +
               role->get<demo::Duellist>().coins + demo::defenceState(*role).buynum;
    }
    // The player loses the connection twice in this fight: at its beginning, and when all monsters are dead. He still
    // gets his reward, and the way out.
    void play(const Bout& fight) {
        SCOPED_TRACE(fight.what);
        int64_t before = wealth();
        server->held = results;
        enter(fight);
        awayWhile([] {});
        EXPECT_EQ(role->record.sceneId, fight.scene) << "the player is still in the fight";

        // The monsters of a battle come some seconds after the player.
        if (fight.lasts) {
            server->advance(untilBattle * 1000);
            seconds(1);
        }
        // The player kills all monsters, but the server's message that the fight has ended doesn't arrive.
        server->held = results;
        killAll(*role);
        seconds(.2);
        awayWhile([&] { server->advance(fight.lasts * 1000); });
        // If the server hasn't led the player out, he uses the buttons.
        auto isOut = [&] { return !isIn(fight); };
        for (const std::string& button : fight.way)
            if (!isOut()) {
                waitFor(button);
                seconds(1);
                tap(button);
            }
        until("the player has left the fight", isOut, 90);
        waitForScene(role->record.sceneId);
        EXPECT_GT(wealth(), before) << "the player has his reward";
        EXPECT_GT(role->record.hp, 0);
        putAway();
    }
    void playAll() {
        grow();
        for (const Bout& fight : fights) play(fight);
    }
};

TEST_F(Returning, AfterALostConnectionThePlayerGetsTheRewardAndTheWayOutOfEachFight) {
    expectLog(connectionError);
    playAll();
}

TEST_F(Returning, TheExitIsShownAlsoWhenTheMessagesAboutTheEndAreLost) {
    expectLog(connectionError);
    grow();
    ask<enterDungeon, MAP_KELUMEN - 1>();
    waitForScene(MAP_KELUMEN);
    seconds(1);
    server->held = results;
    killAll(*role);
    seconds(.2);
    awayWhile([&] { server->held = results; });
    waitFor(gateExitButton);
}

// The server's clock goes on while the player is away. If the client showed more time than is left, he could lose the
// fight.
TEST_F(Returning, TheClockOfAFightIsRightAfterALostConnection) {
    constexpr int32_t teamDungeonScene = 24901;
    constexpr struct {
        int32_t scene;
        void (*enter)();
        const char* clock;
    } places[] = {
        {MAP_KELUMEN, ask<enterDungeon, MAP_KELUMEN - 1>, gateClock},
        {MAP_FENGMO + 1, ask<enterDungeon, MAP_FENGMO>, sealClock},
        {MAP_RUINS + 1, ask<enterDungeon, MAP_RUINS>, ruinsClock},
        {teamDungeonScene, ask<Events::teamfuben_baomingSingleGoto, MAP_TEAMS>, teamClock},
    };
    constexpr int32_t away = 60;  // seconds
    expectLog(connectionError);
    grow();
    for (const auto& place : places) {
        SCOPED_TRACE(place.clock);
        place.enter();
        waitForScene(place.scene);
        seconds(1);
        int32_t before = secondsOn(place.clock);
        awayWhile([&] { server->advance(away * 1000); });
        // Some clocks show the time that is left, others the time that has passed.
        EXPECT_NEAR(std::abs(secondsOn(place.clock) - before), away, away / 4);
        ask<Events::s_exitfuben>();
        until("the player has left the dungeon", [&] { return role->record.sceneId != place.scene; });
        waitForScene(role->record.sceneId);
    }
}

TEST_F(Returning, AfterARestartOfTheClientThePlayerGetsTheRewardAndTheWayOutOfEachFight) {
    isAnew = true;
    playAll();
}

TEST_F(Returning, ThePlayerGetsHisRewardAlsoWhenTheServerIsRestarted) {
    grow();
    for (const Bout& fight : fights) {
        SCOPED_TRACE(fight.what);
        int64_t before = wealth();
        enter(fight);

        // The monsters of a battle come some seconds after the player.
        if (fight.lasts) {
            server->advance(untilBattle * 1000);
            seconds(1);
        }
        killAll(*role);
        seconds(.2);
        startServer();
        enterGame();
        role = &Play::role();
        seconds(1);
        server->advance(fight.lasts * 1000);
        until(
            "the player has left the fight", [&] { return !isIn(fight); }, 90);
        waitForScene(role->record.sceneId);
        EXPECT_GT(wealth(), before) << "the player has his reward";
        putAway();
    }
}

// The player leaves fights in the middle and begins them again.
struct Again : Fighting {
    static constexpr auto countdown = "PKdaojishi", panelBesideFight = "NpcYouDi";

    // The texts beside a fight, without its clocks.
    static std::string textsOf(const Node3D& node) {
        std::string texts;
        auto* label = dynamic_cast<const UILabel*>(&node);
        if (label && label->text().find(':') == std::string::npos) texts += label->text() + " ";
        for (const auto& child : node.children())
            if (child->visible()) texts += textsOf(*child);
        return texts;
    }
    // Enters a fight and returns the texts beside it.
    std::string begin(const Bout& fight) {
        fight.enter();
        waitForScene(fight.scene);
        seconds(.5);
        return textsOf(the(panelBesideFight));
    }
    // The player kills one monster and goes to the village.
    void leaveInTheMiddle(const Bout& fight) {
        if (fight.begin) {
            fight.begin();
            seconds(1);
        }
        auto& player = role->get<demo::Player>();
        for (const auto& thing : std::vector(player.scene->things))
            if (auto* monster = thing->as<demo::Monster>(); monster && monster->hp > 0) {
                demo::hurt(*monster, monster->hp, demo::Hurt::Plain, player);
                break;
            }
        seconds(2);
        demo::OnOrder::all().at("go")(*role, {MAP_VILLAGE, 0, 0});
        waitForScene(MAP_VILLAGE);
        seconds(1);
        EXPECT_FALSE(isShown(countdown)) << "the countdown of the fight is closed";
    }
};

TEST_F(Again, EachFightBeginsAnewWhateverThePlayerHasDoneBefore) {
    // The first nine fights of the list take place for this player alone. The others have several players, and go on
    // when one of them leaves.
    constexpr size_t ownPlaces = 9;
    grow();
    std::vector<std::string> first;
    for (const Bout& fight : std::span(fights).first(ownPlaces)) {
        first.push_back(begin(fight));
        leaveInTheMiddle(fight);
    }
    for (size_t i = 0; i < ownPlaces; ++i) {
        SCOPED_TRACE(fights[i].what);
        std::string again = begin(fights[i]);
        if (!MapUtil::isTower(fights[i].scene)) {  // in a tower the player goes on with the next floor
            EXPECT_EQ(again, first[i]);
        }
        leaveInTheMiddle(fights[i]);
    }
}

}  // namespace
