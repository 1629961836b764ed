#pragma once
#include "Bag.h"
#include "config/ServerConfig.h"
#include "features/crossserver/arena/messages.h"
#include "features/crossserver/battles/messages.h"
#include "features/dungeons/abroad/events.h"
#include "features/dungeons/defence/messages.h"
#include "features/dungeons/messages.h"
#include "features/dungeons/team/events.h"
#include "features/dungeons/team/messages.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "net/ConnectionManager.h"
#include "Play.h"
#include "script/session.h"
#include "world/map/MapData.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"

template <const auto& command, int32_t... values> void ask() {
    ConnectionManager::getConnection().Send(command, values...);
}

// Where one fights, and for how many seconds at most; 0 where it is over when all have fallen. Where nothing leads out
// by itself, these buttons do.
struct Bout {
    const char* what;
    int32_t scene;
    void (*enter)();
    int32_t lasts = 0;
    void (*begin)() = nullptr;
    std::vector<std::string> way = {};
};
constexpr int32_t untilBattle = 20;
inline const Bout fights[] = {
    {"dungeon", 20301, ask<enterDungeon, 20300>},
    {"gate", MAP_KELUMEN, ask<enterDungeon, 20700>},
    {"seal", MAP_FENGMO + 1, ask<enterDungeon, MAP_FENGMO>, 900, ask<startDefence>},
    {"tower", MAP_TONGTIAN, ask<Events::s_tongtianjoin, 1>, 0, nullptr, {"tongtianta_guoguan/but_2"}},
    {"miners' tower", Map_WKTTT, ask<enterMineTower>, 0, nullptr, {"renwuyindao_tttwk/but_tuichu"}},
    {"tower of all worlds",
     MAP_KFTONGTIAN,
     ask<Events::send_kuafutongtian_Join, 1>,
     0,
     nullptr,
     {"kuafuttt_guoguan/but_2"}},
    {"team's dungeon",
     24901,
     ask<Events::teamfuben_baomingSingleGoto, 38000>,
     0,
     nullptr,
     {"tuanduifuben_jiesuan/btn_queding", "renwuyindao_tuandui/but_tuichu"}},
    {"duel against the server's rival", 24401, ask<enterDungeon, Map_AI1v1>},
    {"siege", Map_SangShi, ask<joinBattleground, Map_SangShi, 1>, 900, nullptr, {"sangshi_tishi/but_jx"}},
    {"battle of camps", MAP_BENZHEN, ask<Events::into_Battlefield, MAP_BENZHEN>, 660},
    {"slaughter", MAP_SHALU_MIN, ask<Events::into_Battlefield, MAP_SHALU_MIN>, 620},
    {"world boss", MAP_SHIJIEBOSS, ask<Events::into_Battlefield, MAP_SHIJIEBOSS>, 3700},
};

struct Fighting : Play {
    // They tell how it has ended.
    const std::set<Incoming> results{dungeonEnded,     defenceEnded,    dungeonFailed, teamBattleEnded,
                                     battleEnded,      mineTowerFailed, climbCleared,  climbFailed,
                                     mineTowerCleared, abroadFailed,    abroadCleared};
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

    bool isIn(const Bout& fight) const { return role->record.sceneId == fight.scene; }
    void grow() {
        role = &enterGrown(60);
        role->get<demo::Bag>().give(1, 1000);
    }
    void enter(const Bout& fight) {
        fight.enter();
        waitForScene(fight.scene);
        seconds(1);
        if (fight.begin) {
            fight.begin();
            seconds(1);
        }
    }
    // What would lie over the next fight.
    void putAway() {
        constexpr const char* earnedMeanwhile = "lixianjingyan/btn_chongzhi";
        seconds(1);
        waitForEnd("sangshi_tishi");
        if (isShown(earnedMeanwhile)) {
            tap(earnedMeanwhile);
            seconds(1);
        }
    }
};
