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

struct Returning : Fighting {
    // What stands there as 9:30 or 0:09:30.
    int32_t secondsOn(const std::string& clock) {
        int32_t all = 0, digits = 0;
        for (char letter : text(clock)) {
            if (letter == ':') {
                all = (all + digits) * 60;
                digits = 0;
            } else if (isdigit(static_cast<unsigned char>(letter))) digits = digits * 10 + letter - '0';
        }
        return all + digits;
    }
    // Of all kinds that fights bring.
    int64_t wealth() const {
        constexpr int32_t coins = 4, badge = 210200142;
        auto& bag = role->get<demo::Bag>();
        return bag.count(coins) + bag.count(badge) + std::ssize(role->get<demo::Mailbox>().letters) +
               role->get<demo::Duellist>().coins + demo::defenceState(*role).buynum;
    }
    void play(const Bout& fight) {
        SCOPED_TRACE(fight.what);
        int64_t before = wealth();  // where he fights by himself, it may be over soon
        server->held = results;
        enter(fight);
        awayWhile([] {});
        EXPECT_EQ(role->record.sceneId, fight.scene) << "it goes on";

        if (fight.lasts) {
            server->advance(untilBattle * 1000);
            seconds(1);
        }
        server->held = results;
        killAll(*role);
        seconds(.2);
        awayWhile([&] { server->advance(fight.lasts * 1000); });
        auto isOut = [&] { return !isIn(fight); };
        for (const std::string& button : fight.way)
            if (!isOut()) {
                waitFor(button);
                seconds(1);
                tap(button);
            }
        until("he is out of it", isOut, 90);
        waitForScene(role->record.sceneId);
        EXPECT_GT(wealth(), before) << "he has his reward";
        EXPECT_GT(role->record.hp, 0);
        putAway();
    }
    void playAll() {
        grow();
        for (const Bout& fight : fights) play(fight);
    }
};

TEST_F(Returning, OverANewLineOneFindsTheWayOutOfEachFightAndTheReward) {
    expectLog("连接错误");
    playAll();
}

TEST_F(Returning, WhoIsNotToldAgainThatAllHaveFallenIsLedOutAllTheSame) {
    expectLog("连接错误");
    grow();
    ask<enterDungeon, 20700>();
    waitForScene(MAP_KELUMEN);
    seconds(1);
    server->held = results;
    killAll(*role);
    seconds(.2);
    awayWhile([&] { server->held = results; });
    waitFor("renwuyindao_kelumen/but_tuichu");
}

// The server doesn't wait for him. Where a fight ends with its time, one would lose it with minutes on the clock.
TEST_F(Returning, TheClockBesideAFightHasGoneOnWhileTheLineWasLost) {
    constexpr struct {
        int32_t scene;
        void (*enter)();
        const char* clock;
    } places[] = {
        {MAP_KELUMEN, ask<enterDungeon, 20700>, "renwuyindao_kelumen/lab_sj"},
        {MAP_FENGMO + 1, ask<enterDungeon, MAP_FENGMO>, "renwuyindao_fengmoda/daojishi"},
        {MAP_RUINS + 1, ask<enterDungeon, MAP_RUINS>, "renwuyindao_teskelyiji/lab_sj"},
        {24901, ask<Events::teamfuben_baomingSingleGoto, 38000>, "renwuyindao_tuandui/lab_time"},
    };
    constexpr int32_t away = 60;
    expectLog("连接错误");
    grow();
    for (const auto& place : places) {
        SCOPED_TRACE(place.clock);
        place.enter();
        waitForScene(place.scene);
        seconds(1);
        int32_t before = secondsOn(place.clock);
        awayWhile([&] { server->advance(away * 1000); });
        EXPECT_NEAR(std::abs(secondsOn(place.clock) - before), away, away / 4);
        ask<Events::s_exitfuben>();
        until("he is out of it", [&] { return role->record.sceneId != place.scene; });
        waitForScene(role->record.sceneId);
    }
}

TEST_F(Returning, WithANewClientOneFindsTheWayOutOfEachFightAndTheReward) {
    isAnew = true;
    playAll();
}

TEST_F(Returning, WhatHeHasEarnedOutlastsTheServer) {
    grow();
    for (const Bout& fight : fights) {
        SCOPED_TRACE(fight.what);
        int64_t before = wealth();
        enter(fight);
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
            "he is out of it", [&] { return !isIn(fight); }, 90);
        waitForScene(role->record.sceneId);
        EXPECT_GT(wealth(), before) << "he has his reward";
        putAway();
    }
}

struct Again : Fighting {
    // What stands beside a fight, without its clocks.
    static std::string textsOf(const Node3D& node) {
        std::string all;
        auto* label = dynamic_cast<const UILabel*>(&node);
        if (label && label->text().find(':') == std::string::npos) all += label->text() + " ";
        for (const auto& child : node.children())
            if (child->visible()) all += textsOf(*child);
        return all;
    }
    std::string begin(const Bout& fight) {
        fight.enter();
        waitForScene(fight.scene);
        seconds(.5);
        return textsOf(the("NpcYouDi"));
    }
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
        EXPECT_FALSE(isShown("PKdaojishi")) << "its clock has ended with it";
    }
};

TEST_F(Again, AFightBeginsAsTheFirstOneDidWhateverTheLastOneWas) {
    constexpr size_t ownPlaces = 9;  // where others fight on, it goes on without him
    grow();
    std::vector<std::string> first;
    for (const Bout& fight : std::span(fights).first(ownPlaces)) {
        first.push_back(begin(fight));
        leaveInTheMiddle(fight);
    }
    for (size_t i = 0; i < ownPlaces; ++i) {
        SCOPED_TRACE(fights[i].what);
        std::string again = begin(fights[i]);
        if (!MapUtil::isTower(fights[i].scene)) {  // there he climbs on
            EXPECT_EQ(again, first[i]);
        }
        leaveInTheMiddle(fights[i]);
    }
}

}  // namespace
