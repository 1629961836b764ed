// The war for the dragon city (龙城争霸): on some evenings eight sides fight for the city. The side whose player has
// touched the pillar last holds it, which brings points each second.
#include "DragonWar.h"
#include "base/maps.h"
#include "Battle.h"
#include "Deeds.h"
#include "features/chat/messages.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/playerOf.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"

namespace dragonwar {

using namespace demo;

constexpr int32_t dragon = 500930030, sideCount = 8;  // the sides are counted from 1

// The pillar of the city (龙柱), which a dragon guards at first.
struct Pearl {
    static constexpr const char* saved = "dragonpearl";
    std::map<int32_t, int32_t> points;  // the points that each side has got for holding the pillar
    bool isDragonDead = false;
};

int32_t pointsOf(const Battle& battle, int32_t side) {
    return battle.pointsOf(side) + valueIn(battle.server.get<Pearl>().points, side);
}

// Adds the state of the pillar and the points of the sides to what the client shows of the battle.
void look(Battle& battle, Role&, Battlefield::Phase& phase, BattleRanks& ranking) {
    phase.boosdied = battle.server.get<Pearl>().isDragonDead;
    phase.zhanling = static_cast<int32_t>(battle.holder);
    for (int32_t side = 1; side <= sideCount; ++side) ranking.sides[side - 1].points = pointsOf(battle, side);
    for (const Battle::Fighter& fighter : battle.fighters)
        ranking.sides[fighter.camp - 1].contribution += fighter.kills;
}

// Runs once a second during the battle.
void addPillarPoints(Battle& battle) {
    constexpr int32_t pointsPerSecond = 2;
    auto holder = static_cast<int32_t>(battle.holder);
    if (holder) battle.server.get<Pearl>().points[holder] += pointsPerSecond;
}

// Shows a notice to all players of the server.
void announce(Battle& battle, int32_t notice) {
    static constexpr int32_t onlyShown = 10;
    battle.server.accounts.eachRole([notice](Role& role) {
        if (role.chat) role.chat->send(chatNoticeCame, onlyShown, notice);
    });
}
void begin(Battle& battle) {
    constexpr int32_t beginNotice = 321;
    battle.server.get<Pearl>() = {};
    announce(battle, beginNotice);
}

// Sides with equal points share a place. Sides without points are on the last one.
int32_t placeOfSide(const Battle& battle, int32_t side) {
    int32_t points = pointsOf(battle, side), place = 1;
    if (!points) return sideCount;
    for (int32_t other = 1; other <= sideCount; ++other)
        if (pointsOf(battle, other) > points) ++place;
    return place;
}

// Gives the player the reward for a place. The table has columns such as "zy_rank" for the places of the sides, and
// "gr_rank" for those of the players.
void rewardPlace(Battle& battle, Role& role, const std::string& prefix, int32_t place, const std::string& text) {
    const Value& terms = battle.terms();
    int row = MoreUtil::rankOf(terms[prefix + "_rank"], place);
    if (row >= 0) battle.reward(role, terms[prefix + "_item"][row], terms[prefix + "_item_num"][row], text);
}

// Rewards each player for the place of his side, and for his own place.
void end(Battle& battle) {
    constexpr int32_t dragonWar = 12, endNotice = 323;
    constexpr int32_t placeWithoutPoints = 999;  // the client uses the same number
    announce(battle, endNotice);
    battle.eachWinner([&](Role& role) {
        int32_t sidePlace = placeOfSide(battle, battle.fighter(role).camp);
        int32_t ownPlace = battle.placeOf(role.record.id);
        rewardPlace(battle, role, "zy", sidePlace, "你的阵营获得第" + std::to_string(sidePlace) + "名。");
        if (ownPlace)
            rewardPlace(battle, role, "gr", ownPlace, "你在个人排行中获得第" + std::to_string(ownPlace) + "名。");
        else rewardPlace(battle, role, "gr", placeWithoutPoints, "感谢你参加龙城争霸。");
        battle.tellEnd(role, dragonWar, ownPlace);
    });
}

const OnBattle dragonCity({.scene = Map_LCZC,
                           .activity = 58,
                           .isOpenAlways = true,
                           .campOf = [](Battle&, Role& role) { return sideOf(role.record.id); },
                           .begin = begin,
                           .second = addPillarPoints,
                           .end = end,
                           .look = look});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    bool isDragon = deed == Deed::Killed && monster == dragon;
    if (isDragon && role.record.sceneId == Map_LCZC) role.server.get<Pearl>().isDragonDead = true;
});

}  // namespace dragonwar

void demo::takePillar(Role& role) {
    constexpr int32_t pillarGuarded = -2651;
    if (!role.server.get<dragonwar::Pearl>().isDragonDead) throw Refused{pillarGuarded};
    Battle& battle = *Battle::in(role.server, Map_LCZC);
    battle.holder = sideOf(role.record.id);
    battle.each([&](Role& other) { battle.tell(other); });
}
