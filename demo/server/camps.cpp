// Two camps fight for a treasure, the red bird and the green dragon. The winners may open its chest.
#include "Asked.h"
#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "Boards.h"
#include "Deeds.h"
#include "Due.h"
#include "Excursion.h"
#include "features/chat/messages.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/messages.h"
#include "features/dungeons/team/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "Hours.h"
#include "Lots.h"
#include "Mailbox.h"
#include "OnBattleground.h"
#include "OnBegin.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "world/messages.h"
#include "world/notices/messages.h"

namespace camps {

using namespace demo;

enum Refusal { notOpen = -3108, inOtherFight = -3107, tooLate = -3110, notAllowed = -2606, nothingLeft = -2104 };

const Value& terms() { return table("kf_battle")[MAP_PELMAR_WAR]; }

struct Fighter {
    int64_t role = 0;
    int32_t camp = 0;  // from 1
    int64_t points = 0;
    bool isPaid = false;  // when it was decided
};
struct CampBattle {
    static constexpr const char* saved = "camps";
    explicit CampBattle(Server& server) : server(server) {}
    template <class S> void body(S& s) { s(fighters, ends, winner, stones, fromStones); }

    Maybe<Fighter> of(int64_t role) {
        auto found = std::ranges::find(fighters, role, &Fighter::role);
        return found == fighters.end() ? nullptr : &*found;
    }
    int32_t points(int32_t camp) const {
        int64_t sum = 0;
        for (const Fighter& one : fighters) sum += one.camp == camp ? one.points : 0;
        return static_cast<int32_t>(sum) + valueIn(fromStones, camp - 1);
    }
    bool isRunning() const { return server.seconds() < ends; }

    Server& server;
    std::vector<int64_t> waiting;
    std::vector<Fighter> fighters;  // the best first
    int32_t ends = 0, winner = 0;
    std::vector<HeldNpc> stones;            // that somebody holds
    std::map<int32_t, int32_t> fromStones;  // by the camp, from 0
};
// What somebody has drawn from the chest of a battle, and what he finds in it first.
struct ChestOfCamps {
    static constexpr const char* saved = "campchest";
    int32_t battle = 0;  // when it ends
    std::vector<int32_t> drawn;
    int64_t first = 0;
};

CampBattle& battleOf(const Role& role) { return role.server.get<CampBattle>(); }
bool isThere(const Role& role) { return role.record.sceneId == MAP_PELMAR_WAR; }  // also who has lost his line

template <class F> void eachFighter(CampBattle& battle, F f) {
    for (const Fighter& one : std::vector(battle.fighters))
        if (auto role = battle.server.accounts.findRole(one.role); role && isThere(*role)) f(*role, one);
}

void tellCamps(CampBattle& battle) {
    std::vector<CampOfRole> camps;
    for (const Fighter& one : battle.fighters) camps.push_back({one.role, one.camp - 1});
    eachFighter(battle, [&](Role& role, const Fighter&) {
        role.send(newCampScores, shortened(camps, &CampOfRole::role, role, mostCamps));
    });
}

void tellScores(CampBattle& battle) {
    std::vector<BattleScore> all;
    std::ranges::stable_sort(battle.fighters, std::greater(), &Fighter::points);
    for (const Fighter& one : battle.fighters)
        if (auto role = battle.server.accounts.findRole(one.role))
            all.push_back({one.role, role->record.nickname, one.points});
    eachFighter(battle, [&](Role& role, const Fighter&) {
        role.get<Boards>().show(newBattleScores, BattleScores{shortened(all, &BattleScore::id, role), battle.points(1),
                                                              battle.points(2), battle.winner});
    });
}

void tellResult(Role& role, const CampBattle& battle) {
    role.send(battleEnded, BattleResult{MAP_PELMAR_WAR, battle.winner, 0});
}

constexpr const char* chestName = "佩玛宝藏";
const Value& prizes() { return terms()["box_award"][0]; }
ChestOfCamps& chestOf(Role& role) {
    auto& own = role.get<ChestOfCamps>();
    int32_t battle = battleOf(role).ends;
    if (own.battle != battle) own = {battle, {}, pick(prizes()["item"].size())};
    return own;
}

void finish(CampBattle& battle) {
    battle.winner = battle.points(1) >= battle.points(2) ? 1 : 2;
    tellScores(battle);
    const Value& awards = terms()["rank_award"];
    for (int32_t place = 0; Fighter & one : battle.fighters) {
        int row = std::max(MoreUtil::rankOf(awards["rank"], ++place), 0);
        auto role = battle.server.accounts.findRole(one.role);
        if (!role || !(one.points || isThere(*role))) continue;  // points count, wherever he is by now
        const Value &items = awards["award_item"][row], &counts = awards["award_num"][row];
        if (role->gate && isThere(*role)) role->get<Bag>().reward(items, counts);
        else
            role->get<Mailbox>().reward(
                chestName, "胜负已分，你在战斗中获得第" + std::to_string(place) + "名，这是你的奖励。", items, counts);
        one.isPaid = true;
        if (one.camp == battle.winner) {
            chestOf(*role);
            noteWon(*role, chestName);
        }
        if (isThere(*role)) tellResult(*role, battle);
    }
}

void end(CampBattle& battle) {
    eachFighter(battle, [&](Role& role, const Fighter&) {
        role.send(leaveBattleground, BattlegroundLeave{0, BattlegroundLeave::Ended});
        bringHome(role);
    });
    battle.fighters.clear();
}

// Once a second. When the fight has had its time, the rest is for the chest.
void watch(Server& server) {
    auto& battle = server.get<CampBattle>();
    int32_t lasts = terms().i("start_time"), forChest = lasts - terms().i("buff_time");
    if (battle.fighters.empty()) return;
    battle.ends = std::min(battle.ends, server.seconds() + lasts);  // or the clock was wrong
    for (const HeldNpc& stone : battle.stones)
        if (!battle.winner) ++battle.fromStones[stone.camp];
    if (!battle.winner && battle.ends - server.seconds() < forChest) finish(battle);
    else tellScores(battle);
    if (!battle.isRunning()) return end(battle);
    server.after(1000, watch);
}
const OnBegin goesOn(watch);

// Whoever waits comes to the camp that has fewer fighters.
void gather(Server& server) {
    auto& battle = server.get<CampBattle>();
    if (battle.waiting.empty()) return;
    if (!battle.isRunning()) {
        battle.fighters.clear();
        battle.stones.clear();
        battle.fromStones = {};
        battle.winner = 0;
        battle.ends = server.seconds() + terms().i("start_time");
        server.after(1000, watch);
    }
    for (int64_t id : std::exchange(battle.waiting, {})) {
        auto role = server.accounts.findRole(id);
        if (!role) continue;
        if (battle.winner) {  // it is decided by now
            role->send(matchCancelled);
            continue;
        }
        auto birds = std::ranges::count(battle.fighters, 1, &Fighter::camp);
        bool isDragon = birds * 2 > static_cast<int64_t>(battle.fighters.size());
        if (!battle.of(id)) battle.fighters.push_back({id, 1 + isDragon});
        call(*role, MAP_PELMAR_WAR);
    }
}

void check(Role& role) {
    bool isFirst = !role.server.mergeDay() && role.server.day() == terms().i("kaifu");
    bool isOn = isFirst || has(terms()["open_day"].items(), Calendar(role.server.now()).weekDay);
    if (!isOn || !leftOf(role.server, terms().i("open"), terms().i("close"))) throw Refused{notOpen};
    if (battleOf(role).isRunning() && battleOf(role).winner) throw Refused{tooLate};
    if (!mayBeCalled(role)) throw Refused{inOtherFight};
}

void match(Role& role, int32_t id, int32_t wish) {
    constexpr int64_t patience = 5000;
    CampBattle& battle = battleOf(role);
    std::erase(battle.waiting, role.record.id);
    if (wish) {
        check(role);
        battle.waiting.push_back(role.record.id);
    }
    role.send(joinBattleground, BattlegroundMatch{wish, id});
    if (battle.waiting.size() == 1 && wish) role.server.after(patience, gather);
}

std::optional<BattlegroundEntry> fightOf(Role& role) {
    CampBattle& battle = battleOf(role);
    if (!battle.isRunning() || !battle.of(role.record.id)) return {};
    return BattlegroundEntry{MAP_PELMAR_WAR, 0, battle.ends - role.server.seconds()};
}
void enter(Role& role, int32_t) {
    CampBattle& battle = battleOf(role);
    auto fight = fightOf(role);
    if (!fight) throw Refused{tooLate};
    role.send(Events::MobileKuaFuIntoBattleground, *fight);
    const Value& enter = terms()["enter"][battle.of(role.record.id)->camp - 1];
    role.get<Player>().travel(MAP_PELMAR_WAR, {enter[0].i(), enter[1].i()});
}

void tellState(Role& role, int32_t id) {
    CampBattle& battle = battleOf(role);
    role.send(askBattleground, BattlegroundState{.id = id,
                                                 .state = has(battle.waiting, role.record.id),
                                                 .state2 = battle.isRunning() && battle.of(role.record.id)});
}

const OnBattleground camps(MAP_PELMAR_WAR, {.state = tellState, .match = match, .enter = enter});

const OnDeed arrived([](Role& role, Deed deed, int32_t, int32_t) {
    if (!isThere(role)) return;
    if (auto fight = fightOf(role); deed == Deed::Returned && fight)
        role.send(Events::MobileKuaFuIntoBattleground, *fight);
    if (deed != Deed::Entered) return;
    CampBattle& battle = battleOf(role);
    const Fighter* fighter = battle.of(role.record.id);
    if (!fighter) return bringHome(role);
    bool isPaid = fighter->isPaid;  // who comes later reads of no reward
    tellCamps(battle);
    tellScores(battle);
    if (isPaid) tellResult(role, battle);
});

void score(Role& role, int32_t points) {
    CampBattle& battle = battleOf(role);
    Fighter* fighter = isThere(role) && battle.isRunning() && !battle.winner ? battle.of(role.record.id) : nullptr;
    if (fighter) fighter->points += points;
}
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (deed == Deed::Killed) score(role, table("robot")[monster].i("lvl"));
});
const OnFall fell([](Role& role, Living& killer) {
    constexpr int32_t forPlayer = 50;
    if (auto winner = killer.master(); winner && isThere(role)) score(winner->role, forPlayer);
});

const OnCommand occupy(occupyCamp, [](Role& role, int32_t npc) {
    constexpr int reach = 4;
    CampBattle& battle = battleOf(role);
    if (!npc) return battle.stones;
    const Fighter* fighter = isThere(role) ? battle.of(role.record.id) : nullptr;
    const Value& place = table("scene")[MAP_PELMAR_WAR]["npc"][npc];
    bool isNear = Scene::isNear(role.get<Player>().cell(), {place.i("posX"), place.i("posY")}, reach);
    if (!fighter || !battle.isRunning() || battle.winner || !isNear || table("robot")[npc].i("type") != 398)
        throw Refused{notAllowed};
    std::erase_if(battle.stones, [&](const HeldNpc& stone) { return stone.npc == npc; });
    battle.stones.push_back({npc, fighter->camp - 1});
    eachFighter(battle, [&](Role& other, const Fighter&) {
        constexpr int32_t toBothCamps = 0, stoneTakenNotice = 794;
        if (&other != &role) other.send(occupyCamp, battle.stones);
        other.send(rareDropCame, toBothCamps, stoneTakenNotice, role.record.nickname, npc);
    });
    return battle.stones;
});

int64_t nextPrize(const ChestOfCamps& own) {
    if (own.drawn.empty()) return own.first;
    std::vector<int64_t> left;
    for (int64_t i = 0; i < static_cast<int64_t>(prizes()["item"].size()); ++i)
        if (!has(own.drawn, prizes()["item"][i].i())) left.push_back(i);
    return left[static_cast<size_t>(pick(left.size()))];
}
const OnCommand chest(openCampChest, [](Role& role, int32_t opens) {
    CampBattle& battle = battleOf(role);
    auto& own = chestOf(role);
    if (!opens) return ChestRecord{own.drawn, 0};
    const Fighter* fighter = battle.of(role.record.id);
    if (!fighter || fighter->camp != battle.winner) throw Refused{notAllowed};
    const Value& price = terms()["box_award"][static_cast<int64_t>(own.drawn.size())];
    if (price.isNull()) throw Refused{nothingLeft};
    if (!role.get<Bag>().hasRoom()) throw Refused{Texts::bagFull};
    role.get<Bag>().spend(price.i("money_type"), price.i("use_money"));
    int64_t prize = nextPrize(own);
    int32_t item = prizes()["item"][prize].i();
    takeDue(role, [&] { own.drawn.push_back(item); });
    role.get<Bag>().give(item, prizes()["item_num"][prize].i(), Came::Found);
    return ChestRecord{own.drawn, item};
});
// The first opening costs nothing: it is his, whether he comes to the chest or not.
const OnDue unopened(
    chestName, {[](const Role& role, DueList& due) {
        CampBattle& battle = battleOf(role);
        const auto& own = role.get<ChestOfCamps>();
        const Fighter* fighter = battle.of(role.record.id);
        bool isHis = battle.winner && fighter && fighter->camp == battle.winner && fighter->isPaid;
        if (!isHis || own.battle != battle.ends || !own.drawn.empty()) return;
        due.add(0, battle.ends, {{prizes()["item"][own.first].i(), prizes()["item_num"][own.first].i()}});
    }});

}  // namespace camps
