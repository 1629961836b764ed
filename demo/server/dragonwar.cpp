// On some evenings the eight sides fight for the dragon city. Whoever has touched the pillar last holds it, which
// brings his side points.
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

constexpr int32_t dragon = 500930030, sideCount = 8;

struct Pearl {
    static constexpr const char* saved = "dragonpearl";
    std::map<int32_t, int32_t> points;  // that it has brought the sides
    bool isDragonDead = false;
};

int32_t pointsOf(const Battle& battle, int32_t side) {
    return battle.pointsOf(side) + valueIn(battle.server.get<Pearl>().points, side);
}

void look(Battle& battle, Role&, Battlefield::Phase& phase, BattleRanks& ranking) {
    phase.boosdied = battle.server.get<Pearl>().isDragonDead;
    phase.zhanling = static_cast<int32_t>(battle.holder);
    for (int32_t side = 1; side <= sideCount; ++side) ranking.sides[side - 1].points = pointsOf(battle, side);
    for (const Battle::Fighter& one : battle.fighters) ranking.sides[one.camp - 1].contribution += one.kills;
}

void count(Battle& battle) {
    constexpr int32_t forPearl = 2;
    if (battle.holder) battle.server.get<Pearl>().points[static_cast<int32_t>(battle.holder)] += forPearl;
}

// All hear of it, wherever they are.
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

// Sides with equal points share a place. Sides without points take the last one.
int32_t placeOfSide(const Battle& battle, int32_t side) {
    int32_t points = pointsOf(battle, side), place = 1;
    if (!points) return sideCount;
    for (int32_t other = 1; other <= sideCount; ++other) place += pointsOf(battle, other) > points;
    return place;
}

void end(Battle& battle) {
    constexpr int32_t dragonWar = 12, notRanked = 999;  // so his client reckons who has no points
    constexpr int32_t endNotice = 323;
    announce(battle, endNotice);
    battle.eachWinner([&](Role& role) {
        int32_t ofSide = placeOfSide(battle, battle.fighter(role).camp), place = battle.placeOf(role.record.id);
        auto reward = [&](const std::string& of, int32_t place, const std::string& text) {
            int row = MoreUtil::rankOf(battle.terms()[of + "_rank"], place);
            if (row >= 0)
                battle.reward(role, battle.terms()[of + "_item"][row], battle.terms()[of + "_item_num"][row], text);
        };
        reward("zy", ofSide, "你的阵营获得第" + std::to_string(ofSide) + "名。");
        if (place) reward("gr", place, "你在个人排行中获得第" + std::to_string(place) + "名。");
        else reward("gr", notRanked, "感谢你参加龙城争霸。");
        battle.tellEnd(role, dragonWar, place);
    });
}

const OnBattle dragonCity({.scene = Map_LCZC,
                           .activity = 58,
                           .isOpenAlways = true,
                           .campOf = [](Battle&, Role& role) { return sideOf(role.record.id); },
                           .begin = begin,
                           .second = count,
                           .end = end,
                           .look = look});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (deed == Deed::Killed && monster == dragon && role.record.sceneId == Map_LCZC)
        role.server.get<Pearl>().isDragonDead = true;
});

}  // namespace dragonwar

void demo::takePillar(Role& role) {
    constexpr int32_t pillarGuarded = -2651;
    if (!role.server.get<dragonwar::Pearl>().isDragonDead) throw Refused{pillarGuarded};
    Battle& battle = *Battle::in(role.server, Map_LCZC);
    battle.holder = sideOf(role.record.id);
    battle.each([&](Role& other) { battle.tell(other); });
}
