// The treasure of Pelmar (佩玛宝藏): two camps of players, the Vermilion Bird and the Azure Dragon, fight for points.
// When the time is over, the players of the winning camp can open the treasure chest.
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

enum Camp : int32_t { Bird = 1, Dragon };  // messages count them from 0

struct Fighter {
    int64_t role = 0;
    int32_t camp = 0;
    int64_t points = 0;
    bool isPaid = false;  // the player has got the reward for his place
};
// The battle that is running or was the last one. It goes on after a restart of the server.
struct CampBattle {
    static constexpr const char* saved = "camps";
    explicit CampBattle(Server& server) : server(server) {}
    template <class S> void body(S& s) { s(fighters, ends, winner, stones, fromStones); }

    // The player as a fighter, or null.
    Maybe<Fighter> find(int64_t role) {
        auto found = std::ranges::find(fighters, role, &Fighter::role);
        return found == fighters.end() ? nullptr : &*found;
    }
    int32_t points(int32_t camp) const {
        int64_t sum = 0;
        for (const Fighter& fighter : fighters)
            if (fighter.camp == camp) sum += fighter.points;
        return static_cast<int32_t>(sum) + valueIn(fromStones, camp - 1);
    }
    bool isRunning() const { return server.seconds() < ends; }
    Camp smallerCamp() const {
        auto birds = std::ranges::count(fighters, Bird, &Fighter::camp);
        auto dragons = std::ssize(fighters) - birds;
        return birds > dragons ? Dragon : Bird;
    }

    Server& server;
    std::vector<int64_t> waiting;           // players who have signed up for the next battle
    std::vector<Fighter> fighters;          // the one with the most points first
    int32_t ends = 0, winner = 0;           // the second of its end, and the winning camp, or 0 before the decision
    std::vector<HeldNpc> stones;            // the stones that a camp has occupied
    std::map<int32_t, int32_t> fromStones;  // the points for occupied stones, by camp from 0
};
// The treasure chest of a player.
struct ChestOfCamps {
    static constexpr const char* saved = "campchest";
    int32_t battle = 0;          // the end of the battle to which the chest belongs
    std::vector<int32_t> drawn;  // the items that he has found in it
    int64_t first = 0;           // the prize that he finds when he opens it for the first time
};

CampBattle& battleOf(const Role& role) { return role.server.get<CampBattle>(); }
// True if the player is on the battlefield, also if he has lost his connection there.
bool isThere(const Role& role) { return role.record.sceneId == MAP_PELMAR_WAR; }

template <class F> void eachFighter(CampBattle& battle, F f) {
    for (const Fighter& fighter : std::vector(battle.fighters))
        if (auto role = battle.server.accounts.findRole(fighter.role); role && isThere(*role)) f(*role, fighter);
}

void tellCamps(CampBattle& battle) {
    std::vector<CampOfRole> camps;
    for (const Fighter& fighter : battle.fighters) camps.push_back({fighter.role, fighter.camp - 1});
    eachFighter(battle, [&](Role& role, const Fighter&) {
        role.send(newCampScores, shortened(camps, &CampOfRole::role, role, mostCamps));
    });
}

void tellScores(CampBattle& battle) {
    std::vector<BattleScore> scores;
    std::ranges::stable_sort(battle.fighters, std::greater(), &Fighter::points);
    for (const Fighter& fighter : battle.fighters)
        if (auto role = battle.server.accounts.findRole(fighter.role))
            scores.push_back({fighter.role, role->record.nickname, fighter.points});
    eachFighter(battle, [&](Role& role, const Fighter&) {
        BattleScores board{shortened(scores, &BattleScore::id, role), battle.points(Bird), battle.points(Dragon),
                           battle.winner};
        role.get<Boards>().show(newBattleScores, board);
    });
}

void tellResult(Role& role, const CampBattle& battle) {
    role.send(battleEnded, BattleResult{MAP_PELMAR_WAR, battle.winner, 0});
}

constexpr const char* chestName = "佩玛宝藏";
const Value& prizes() { return terms()["box_award"][0]; }
// Returns the player's chest of the current battle.
ChestOfCamps& chestOf(Role& role) {
    auto& chest = role.get<ChestOfCamps>();
    int32_t battle = battleOf(role).ends;
    if (chest.battle != battle) chest = {battle, {}, pick(prizes()["item"].size())};
    return chest;
}

// Gives the player the reward for his place. If he isn't on the battlefield any more, he gets it by mail.
void rewardPlace(Role& role, int32_t place) {
    const Value& awards = terms()["rank_award"];
    int row = std::max(MoreUtil::rankOf(awards["rank"], place), 0);
    const Value &items = awards["award_item"][row], &counts = awards["award_num"][row];
    if (role.gate && isThere(role)) {
        role.get<Bag>().reward(items, counts);
        return;
    }
    std::string text = "胜负已分，你在战斗中获得第" + std::to_string(place) + "名，这是你的奖励。";
    role.get<Mailbox>().reward(chestName, text, items, counts);
}

// Decides the battle and rewards the players. Those who have left without points get nothing.
void decide(CampBattle& battle) {
    battle.winner = battle.points(Bird) >= battle.points(Dragon) ? Bird : Dragon;
    tellScores(battle);
    int32_t place = 0;
    for (Fighter& fighter : battle.fighters) {
        ++place;
        auto role = battle.server.accounts.findRole(fighter.role);
        bool isRewarded = role && (fighter.points || isThere(*role));
        if (!isRewarded) continue;
        rewardPlace(*role, place);
        fighter.isPaid = true;
        if (fighter.camp == battle.winner) {
            chestOf(*role);  // creates the chest, whose first prize is noted now
            noteWon(*role, chestName);
        }
        if (isThere(*role)) tellResult(*role, battle);
    }
}

// Brings all players home.
void end(CampBattle& battle) {
    eachFighter(battle, [&](Role& role, const Fighter&) {
        role.send(leaveBattleground, BattlegroundLeave{0, BattlegroundLeave::Ended});
        bringHome(role);
    });
    battle.fighters.clear();
}

// Runs once a second. The battle is decided some time before its end, so that the winners can open their chests.
void watch(Server& server) {
    auto& battle = server.get<CampBattle>();
    int32_t totalSeconds = terms().i("start_time"), fightSeconds = terms().i("buff_time");
    int32_t chestSeconds = totalSeconds - fightSeconds;  // how long the winners can open their chests
    if (battle.fighters.empty()) return;
    // The end can only be later than this if the clock was ahead when it was set.
    battle.ends = std::min(battle.ends, server.seconds() + totalSeconds);
    if (!battle.winner)
        for (const HeldNpc& stone : battle.stones) ++battle.fromStones[stone.camp];
    bool isTimeOver = battle.ends - server.seconds() < chestSeconds;
    // decide() also sends the final scores.
    if (!battle.winner && isTimeOver) decide(battle);
    else tellScores(battle);
    if (!battle.isRunning()) return end(battle);
    server.after(1000, watch);
}
const OnBegin continueBattle(watch);

void beginBattle(CampBattle& battle) {
    battle.fighters.clear();
    battle.stones.clear();
    battle.fromStones = {};
    battle.winner = 0;
    battle.ends = battle.server.seconds() + terms().i("start_time");
    battle.server.after(1000, watch);
}

// Calls the waiting players to the battle, which begins if none is running. They can also join a running battle, as
// long as it isn't decided.
void gather(Server& server) {
    auto& battle = server.get<CampBattle>();
    if (battle.waiting.empty()) return;
    if (!battle.isRunning()) beginBattle(battle);
    for (int64_t id : std::exchange(battle.waiting, {})) {
        auto role = server.accounts.findRole(id);
        if (!role) continue;
        if (battle.winner) {
            role->send(matchCancelled);
            continue;
        }
        if (!battle.find(id)) battle.fighters.push_back({id, battle.smallerCamp()});
        call(*role, MAP_PELMAR_WAR);
    }
}

// Refuses a player who can't join a battle now. Battles take place on one day after the opening of the server, and on
// certain days of the week.
void checkOpen(Role& role) {
    bool isFirstBattleDay = !role.server.mergeDay() && role.server.day() == terms().i("kaifu");
    bool isBattleDay = isFirstBattleDay || has(terms()["open_day"].items(), Calendar(role.server.now()).weekDay);
    bool isOpen = isBattleDay && leftOf(role.server, terms().i("open"), terms().i("close")) > 0;
    if (!isOpen) throw Refused{notOpen};
    if (battleOf(role).isRunning() && battleOf(role).winner) throw Refused{tooLate};
    if (!mayBeCalled(role)) throw Refused{inOtherFight};
}

// Signs the player up for a battle, or cancels that. The first one who signs up waits some seconds for others.
void match(Role& role, int32_t id, int32_t wantsToFight) {
    constexpr int64_t waitingTime = 5000;
    CampBattle& battle = battleOf(role);
    std::erase(battle.waiting, role.record.id);
    if (wantsToFight) {
        checkOpen(role);
        battle.waiting.push_back(role.record.id);
    }
    role.send(joinBattleground, BattlegroundMatch{wantsToFight, id});
    if (wantsToFight && battle.waiting.size() == 1) role.server.after(waitingTime, gather);
}

// The message with which the player enters his battle, or nothing if he isn't in one.
std::optional<BattlegroundEntry> entryOf(Role& role) {
    CampBattle& battle = battleOf(role);
    if (!battle.isRunning() || !battle.find(role.record.id)) return {};
    return BattlegroundEntry{MAP_PELMAR_WAR, 0, battle.ends - role.server.seconds()};
}
void enter(Role& role, int32_t) {
    auto entry = entryOf(role);
    if (!entry) throw Refused{tooLate};
    role.send(Events::MobileKuaFuIntoBattleground, *entry);
    int32_t camp = battleOf(role).find(role.record.id)->camp;
    const Value& entrance = terms()["enter"][camp - 1];
    role.get<Player>().travel(MAP_PELMAR_WAR, {entrance[0].i(), entrance[1].i()});
}

void tellState(Role& role, int32_t id) {
    CampBattle& battle = battleOf(role);
    bool isWaiting = has(battle.waiting, role.record.id);
    bool isFighting = battle.isRunning() && battle.find(role.record.id);
    role.send(askBattleground, BattlegroundState{.id = id, .state = isWaiting, .state2 = isFighting});
}

const OnBattleground camps(MAP_PELMAR_WAR, {.state = tellState, .match = match, .enter = enter});

// Tells a player who enters the battlefield the scores, and after the decision also the result.
const OnDeed arrived([](Role& role, Deed deed, int32_t, int32_t) {
    if (!isThere(role)) return;
    auto entry = entryOf(role);
    // A client that was started again needs the remaining time of the battle.
    if (entry && deed == Deed::Returned) role.send(Events::MobileKuaFuIntoBattleground, *entry);
    if (deed != Deed::Entered) return;
    CampBattle& battle = battleOf(role);
    const Fighter* fighter = battle.find(role.record.id);
    if (!fighter) return bringHome(role);
    bool isPaid = fighter->isPaid;  // is read before tellScores(), which sorts the fighters
    tellCamps(battle);
    tellScores(battle);
    if (isPaid) tellResult(role, battle);
});

// Adds points for a killed monster or player, unless the battle is decided.
void score(Role& role, int32_t points) {
    CampBattle& battle = battleOf(role);
    if (!isThere(role) || !battle.isRunning() || battle.winner) return;
    if (Fighter* fighter = battle.find(role.record.id)) fighter->points += points;
}
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (deed == Deed::Killed) score(role, table("robot")[monster].i("lvl"));
});
const OnFall killedPlayer([](Role& role, Living& killer) {
    constexpr int32_t pointsForPlayer = 50;
    auto winner = killer.master();
    if (winner && isThere(role)) score(winner->role, pointsForPlayer);
});

// Refuses a player who can't occupy this stone: he must fight in a running battle and stand beside the stone.
void checkStone(Role& role, CampBattle& battle, int32_t npc) {
    constexpr int reach = 4;
    constexpr int32_t stoneType = 398;
    const Value& place = table("scene")[MAP_PELMAR_WAR]["npc"][npc];
    bool isStone = table("robot")[npc].i("type") == stoneType;
    bool isNear = Scene::isNear(role.get<Player>().cell(), {place.i("posX"), place.i("posY")}, reach);
    bool isFighting = isThere(role) && battle.find(role.record.id) && battle.isRunning() && !battle.winner;
    if (!isStone || !isNear || !isFighting) throw Refused{notAllowed};
}

// Occupies the stone `npc` for the player's camp, which gets a point for it each second. Returns all occupied stones. A
// client that only asks for them sends 0.
const OnCommand occupy(occupyCamp, [](Role& role, int32_t npc) {
    constexpr int32_t toBothCamps = 0, stoneTakenNotice = 794;
    CampBattle& battle = battleOf(role);
    if (!npc) return battle.stones;
    checkStone(role, battle, npc);
    int32_t camp = battle.find(role.record.id)->camp;
    std::erase_if(battle.stones, [&](const HeldNpc& stone) { return stone.npc == npc; });
    battle.stones.push_back({npc, camp - 1});
    eachFighter(battle, [&](Role& other, const Fighter&) {
        if (&other != &role) other.send(occupyCamp, battle.stones);
        other.send(rareDropCame, toBothCamps, stoneTakenNotice, role.record.nickname, npc);
    });
    return battle.stones;
});

// The index of the prize that the player finds next. He finds each prize only once.
int64_t nextPrize(const ChestOfCamps& chest) {
    if (chest.drawn.empty()) return chest.first;
    std::vector<int64_t> prizesLeft;
    for (int64_t i = 0; i < static_cast<int64_t>(prizes()["item"].size()); ++i)
        if (!has(chest.drawn, prizes()["item"][i].i())) prizesLeft.push_back(i);
    return prizesLeft[static_cast<size_t>(pick(prizesLeft.size()))];
}
// Opens the player's chest once more, or only returns what he has found in it so far.
const OnCommand openChest(openCampChest, [](Role& role, int32_t opens) {
    CampBattle& battle = battleOf(role);
    auto& chest = chestOf(role);
    if (!opens) return ChestRecord{chest.drawn, 0};
    const Fighter* fighter = battle.find(role.record.id);
    bool hasWon = fighter && fighter->camp == battle.winner;
    if (!hasWon) throw Refused{notAllowed};
    // The table has a row with the price for each time that the chest can be opened.
    const Value& price = terms()["box_award"][static_cast<int64_t>(chest.drawn.size())];
    if (price.isNull()) throw Refused{nothingLeft};
    if (!role.get<Bag>().hasRoom()) throw Refused{Texts::bagFull};
    role.get<Bag>().spend(price.i("money_type"), price.i("use_money"));
    int64_t prize = nextPrize(chest);
    int32_t item = prizes()["item"][prize].i(), count = prizes()["item_num"][prize].i();
    takeDue(role, [&] { chest.drawn.push_back(item); });  // keeps the prize from being mailed as well
    role.get<Bag>().give(item, count, Came::Found);
    return ChestRecord{chest.drawn, item};
});
// Opening the chest for the first time is free. So a winner who hasn't opened it gets the first prize by mail.
void listFirstPrize(const Role& role, DueList& due) {
    CampBattle& battle = battleOf(role);
    const auto& chest = role.get<ChestOfCamps>();
    const Fighter* fighter = battle.find(role.record.id);
    bool hasWon = battle.winner && fighter && fighter->camp == battle.winner && fighter->isPaid;
    bool isUnopened = chest.battle == battle.ends && chest.drawn.empty();
    if (!hasWon || !isUnopened) return;
    due.add(0, battle.ends, {{prizes()["item"][chest.first].i(), prizes()["item_num"][chest.first].i()}});
}
const OnDue firstPrize(chestName, {listFirstPrize});

}  // namespace camps
