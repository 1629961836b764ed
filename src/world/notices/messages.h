#pragma once
#include "gamedata/Battlefield.h"
#include "gamedata/OwnTitles.h"
#include "net/Message.h"
#include "world/replication/messages.h"

#include <cstdint>
#include <string>
#include <vector>

struct Statue {
    int32_t scenId = 0;
    int64_t jueId = 0;  // the player whom it shows
    std::string names;
};
inline constexpr Push<void(Statue, Statue, Statue)> newStatues{800801};

struct TreasurePoints {
    int32_t id = 0, jifen = 0;
};
struct PieceCount {
    struct Piece {
        int32_t part = 0, num = 0;
    };
    int32_t id = 0;
    std::vector<Piece> arr;
};
inline constexpr Push<void(std::vector<TreasurePoints>, std::vector<PieceCount>)> treasurePointsChanged{500685};

// The player's VIP levels at the platform of the operator, see UsData. The client ignores the fields whose names end
// with a number.
struct PlatformVip {
    int32_t isHorL = 0, hlvl = 0, nhlvl = 0, value4 = 0, value5 = 0, bluelvl = 0, nbluelvl = 0;
    int32_t value8 = 0, value9 = 0, value10 = 0, value11 = 0, value12 = 0;
    std::vector<int32_t> list1, list2, list3;
};
inline constexpr Push<void(PlatformVip)> newPlatformVip{800315};

struct BattlegroundLeave {
    enum Reason : int32_t { Left, Ended, Dropped };
    int32_t unused = 0, reason = 0;
};
inline constexpr Command<BattlegroundLeave(int32_t id)> leaveBattleground{102254};

struct ChestPrize {
    int32_t opens = 0;  // how often the player has opened a chest today
    int32_t item = 0, count = 0;
};
inline constexpr Command<ChestPrize(int32_t kind)> openXiuluo{102117};

inline constexpr Command<void(int32_t state, int32_t begins)> tellCityState{100352};
inline constexpr Command<void()> mountOrDismount{100673};
inline constexpr Command<std::vector<int32_t>(int32_t kind)> askXiuluo{102122};
inline constexpr Command<void()> leaveBattlefield{102205};
inline constexpr Command<void()> climbMineTower{103103}, climbTower{103112}, climbAbroad{103117};
inline constexpr Command<void()> leaveMineTower{103104};
// The commands with which the player leaves a dungeon or the tower that is shared with other servers. The features
// raise them as the events Events::s_exitfuben and Events::send_kuafutongtian_Exit. This folder can't include the
// features, so the commands have a second name here.
inline constexpr Command<void()> leaveDungeon{102104}, leaveAbroadTower{103107};
inline constexpr Push<void(int32_t seconds)> heroPauseChanged{500803};
inline constexpr Push<void(int32_t kind, int32_t isAccepted)> cityTaskAnswered{500959};
inline constexpr Push<void(int32_t seconds)> returnTimeChanged{800213};
inline constexpr Push<void()> becameRed{800216};
inline constexpr Push<void(int32_t x, int32_t y)> chestAppeared{800304};
inline constexpr Push<void(std::vector<OwnTitle>)> ownTitlesChanged{800405};
inline constexpr Push<void(int32_t servers)> mergedServersChanged{800603};
inline constexpr Push<void(int32_t power)> combatPowerChanged{800907};
inline constexpr Push<void(int32_t cid)> mountActivated{800908};
inline constexpr Push<void(BattleRanks)> newBattleRanks{801103};
inline constexpr Incoming battleIsOver{801104};  // its body depends on how the battle has ended
inline constexpr Push<void(Battlefield::Phase)> newBattlePhase{801105};
inline constexpr Push<void(int32_t hp)> newLordLife{801109};
inline constexpr Incoming newRaidState{801111};  // Battlefield::Waves, and whether a new wave has begun
inline constexpr Push<void(Gathers)> somebodyGathers{801191};
inline constexpr Push<void()> climbCleared{801703};
inline constexpr Push<void()> climbFailed{801704};
inline constexpr Push<void(std::string name)> chatterSilenced{801901};
