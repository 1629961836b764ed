#include "Bag.h"
#include "config/ServerConfig.h"
#include "Duels.h"
#include "Dungeons.h"
#include "gamedata/Scenes.h"
#include "log.h"
#include "Mailbox.h"
#include "net/ConnectionManager.h"
#include "Play.h"
#include "Scene.h"
#include "script/session.h"
#include "world/map/MapData.h"

namespace {

template <int32_t command, int32_t... values> void ask() {
    ConnectionManager::getConnection().Send(command, values...);
}

// Where one fights, and for how many seconds at most; 0 where it is over when all have fallen. Where nothing leads out
// by itself, these buttons do.
struct Fight {
    const char* what;
    int32_t scene;
    void (*enter)();
    int32_t lasts = 0;
    void (*begin)() = nullptr;
    std::vector<std::string> way = {};
};
constexpr int32_t untilBattle = 20;
const Fight fights[] = {
    {"dungeon", 20301, ask<102101, 20300>},
    {"gate", MAP_KELUMEN, ask<102101, 20700>},
    {"seal", MAP_FENGMO + 1, ask<102101, MAP_FENGMO>, 900, ask<102002>, {"fubentongguai/btn_sell"}},
    {"tower", MAP_TONGTIAN, ask<103109, 1>, 0, nullptr, {"tongtianta_guoguan/but_2"}},
    {"miners' tower", Map_WKTTT, ask<103102>, 0, nullptr, {"renwuyindao_tttwk/but_tuichu"}},
    {"tower of all worlds", MAP_KFTONGTIAN, ask<103106, 1>, 0, nullptr, {"kuafuttt_guoguan/but_2"}},
    {"team's dungeon",
     24901,
     ask<100527, 38000>,
     0,
     nullptr,
     {"tuanduifuben_jiesuan/btn_queding", "renwuyindao_tuandui/but_tuichu", "xinxitishi/but_1"}},
    {"duel against the server's rival", 24401, ask<102101, Map_AI1v1>},
    {"siege", Map_SangShi, ask<102250, Map_SangShi, 1>, 900, nullptr, {"sangshi_tishi/but_jx", "xinxitishi/but_1"}},
    {"battle of camps", MAP_BENZHEN, ask<102204, MAP_BENZHEN>, 660},
    {"slaughter", MAP_SHALU_MIN, ask<102204, MAP_SHALU_MIN>, 620},
    {"world boss", MAP_SHIJIEBOSS, ask<102204, MAP_SHIJIEBOSS>, 3700},
};

struct Returning : Play {
    demo::Role* role = nullptr;
    bool isAnew = false;  // his client, not only the line

    template <class F> void awayWhile(F happens) {
        if (isAnew) stop();
        else server->drop(demo::Door::Gate);
        for (int left = 100; role->gate && left; --left) server->step();
        server->held.clear();
        happens();
        server->step();
        if (isAnew) return enterGame();
        until("he has noticed", [] { return ServerConfig::serverErr; });
        until("he is back", [] { return !ServerConfig::serverErr && session<MapData>().sceneReady; });
        seconds(1);
    }
    // What stands there as 9:30 or 0:09:30.
    int32_t secondsOn(const std::string& clock) {
        int32_t all = 0, digits = 0;
        for (char letter : text(clock)) {
            if (letter == ':') all = (all + digits) * 60, digits = 0;
            else if (isdigit(static_cast<unsigned char>(letter))) digits = digits * 10 + letter - '0';
        }
        return all + digits;
    }
    // Of all kinds that fights bring.
    int64_t wealth() const {
        constexpr int32_t coins = 4, badge = 210200140;
        auto& bag = role->get<demo::Bag>();
        return bag.count(coins) + bag.count(badge) + std::ssize(role->get<demo::Mailbox>().letters) +
               role->get<demo::Duellist>().coins + demo::defenceState(*role).buynum;
    }
    void play(const Fight& fight) {
        SCOPED_TRACE(fight.what);
        int64_t before = wealth();  // where he fights by himself, it may be over soon
        fight.enter();
        waitForScene(fight.scene);
        seconds(1);
        if (fight.begin) fight.begin(), seconds(1);
        awayWhile([] {});
        EXPECT_EQ(role->record.sceneId, fight.scene) << "it goes on";

        if (fight.lasts) server->advance(untilBattle * 1000), seconds(1);
        server->held = {801011, 801016, 801114, 801117, 801703, 801705, 801708};
        killAll(*role);
        seconds(.2);
        awayWhile([&] { server->advance(fight.lasts * 1000); });
        auto isOut = [&] { return role->record.sceneId != fight.scene; };
        for (const std::string& button : fight.way)
            if (!isOut()) waitFor(button), seconds(1), tap(button);
        until("he is out of it", isOut, 90);
        waitForScene(role->record.sceneId);
        EXPECT_GT(wealth(), before) << "he has his reward";
        EXPECT_GT(role->record.hp, 0);
        putAway();
    }
    // What would lie over the next fight.
    void putAway() {
        constexpr const char* earnedMeanwhile = "lixianjingyan/btn_chongzhi";
        seconds(1);
        waitForEnd("sangshi_tishi");
        if (isShown(earnedMeanwhile)) tap(earnedMeanwhile), seconds(1);
    }
    void playAll() {
        role = &enterGrown(60);
        role->get<demo::Bag>().add(1, 1000);
        for (const Fight& fight : fights) play(fight);
    }
};

TEST_F(Returning, OverANewLineOneFindsTheWayOutOfEachFightAndTheReward) {
    expectLog("连接错误");
    playAll();
}

// The server doesn't wait for him. Where a fight ends with its time, one would lose it with minutes on the clock.
TEST_F(Returning, TheClockBesideAFightHasGoneOnWhileTheLineWasLost) {
    constexpr struct {
        int32_t scene;
        void (*enter)();
        const char* clock;
    } places[] = {
        {MAP_KELUMEN, ask<102101, 20700>, "renwuyindao_kelumen/lab_sj"},
        {MAP_FENGMO + 1, ask<102101, MAP_FENGMO>, "renwuyindao_fengmoda/daojishi"},
        {MAP_RUINS + 1, ask<102101, MAP_RUINS>, "renwuyindao_teskelyiji/lab_sj"},
        {24901, ask<100527, 38000>, "renwuyindao_tuandui/lab_time"},
    };
    constexpr int32_t away = 60;
    expectLog("连接错误");
    role = &enterGrown(60);
    role->get<demo::Bag>().add(1, 1000);
    for (const auto& place : places) {
        SCOPED_TRACE(place.clock);
        place.enter();
        waitForScene(place.scene);
        seconds(1);
        int32_t before = secondsOn(place.clock);
        awayWhile([&] { server->advance(away * 1000); });
        EXPECT_NEAR(std::abs(secondsOn(place.clock) - before), away, away / 4);
        ask<102104>();
        until("he is out of it", [&] { return role->record.sceneId != place.scene; });
        waitForScene(role->record.sceneId);
    }
}

TEST_F(Returning, WithANewClientOneFindsTheWayOutOfEachFightAndTheReward) {
    isAnew = true;
    playAll();
}

}  // namespace
