#pragma once
#include "Bag.h"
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
#include "world/notices/events.h"
#include "world/notices/messages.h"

// Sends a command with these values to the server.
template <const auto& command, int32_t... values> void ask() {
    ConnectionManager::getConnection().Send(command, values...);
}

// A dungeon or a battle in which the tests fight.
struct Bout {
    const char* what;                   // its name in the messages of failed tests
    int32_t scene;                      // in which the player fights
    void (*enter)();                    // asks the server to let the player in
    int32_t lasts = 0;                  // the longest time in seconds. 0 if it ends only when all monsters have fallen
    void (*begin)() = nullptr;          // starts the fight where it doesn't begin by itself
    std::vector<std::string> way = {};  // the buttons that lead out, if the player isn't led out by the server
};
constexpr int32_t untilBattle = 20;  // seconds between the arrival of the player and the beginning of a battle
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
    // The messages of the server that tell how a fight has ended.
    const std::set<Incoming> results{dungeonEnded,     defenceEnded,    dungeonFailed, teamBattleEnded,
                                     battleEnded,      mineTowerFailed, climbCleared,  climbFailed,
                                     mineTowerCleared, abroadFailed,    abroadCleared};
    demo::Role* role = nullptr;
    bool isAnew = false;  // true if the player ends the client in awayWhile(), false if he only loses the connection

    // Calls `happens` while the player is away, and returns when he is back in the game.
    template <class F> void awayWhile(F happens) {
        if (isAnew) stop();
        else server->drop(demo::Door::Gate);
        for (int left = 100; role->gate && left; --left) server->step();
        server->held.clear();
        happens();
        server->step();
        if (isAnew) return enterGame();
        waitForLostConnection();
        waitForReturn();
        seconds(1);
    }

    bool isIn(const Bout& fight) const { return role->record.sceneId == fight.scene; }
    void grow() {
        role = &enterGrown(60);
        role->get<demo::Bag>().give(ingot, 1000);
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
    // After a fight, closes the windows that would lie over the next one.
    void putAway() {
        constexpr auto siegeNotice = "sangshi_tishi";  // closes by itself
        seconds(1);
        waitForEnd(siegeNotice);
        if (isShown(claimOfflineExpButton)) {
            tap(claimOfflineExpButton);
            seconds(1);
        }
    }
};
