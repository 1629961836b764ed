// Duels (1v1): two players who have signed up for the same arena fight there. A player who finds no opponent fights
// against a monster, the rival.
#include "Duels.h"
#include "Bag.h"
#include "base/calendar.h"
#include "base/lists.h"
#include "Deeds.h"
#include "Dungeons.h"
#include "Excursion.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/messages.h"
#include "features/dungeons/team/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "OnBattleground.h"
#include "OnEnd.h"
#include "world/notices/messages.h"

namespace demo {

namespace duels {

enum Refusal { notOpen = -3108, inOtherFight = -3107, tooLate = -3110 };
// The seconds in which the players come to the arena and prepare, and the longest time of the fight.
constexpr int32_t comingTime = 11, preparationTime = 10, fightTime = 180;
// A duel without a winner has one of these numbers instead of the winner's id. In a draw both players get the reward
// for a draw. If neither player is in the arena, both have lost.
constexpr int64_t drawnDuel = -1, bothLost = -2;
constexpr int64_t theRival = 0;  // replaces the id of the second fighter if he is a monster

struct Duel {
    std::array<int64_t, 2> fighters;
    std::shared_ptr<Scene> scene;
    int32_t begins = 0;                 // in seconds; nobody can be hurt before
    std::map<int64_t, int32_t> missed;  // how many seconds of the fight each player was absent
    bool isRunning(int32_t now) const { return now >= begins; }
};
struct Duels {
    static constexpr bool passes = true;
    struct Waiting {
        int64_t role = 0;
        int32_t scene = 0;
    };
    std::vector<Waiting> waiting;
    std::vector<std::shared_ptr<Duel>> all;

    // The duel of a player, or in an arena. Null if there is none.
    Maybe<Duel> of(int64_t role) {
        for (const auto& duel : all)
            if (std::ranges::count(duel->fighters, role)) return duel.get();
        return nullptr;
    }
    Maybe<Duel> in(const Scene& arena) {
        for (const auto& duel : all)
            if (duel->scene.get() == &arena) return duel.get();
        return nullptr;
    }
};

// Refuses a player if duels aren't open now, or if he is in another fight. `terms` is the row of the arena.
void checkOpen(Role& role, const Value& terms) {
    Calendar now(role.server.now());
    int32_t time = now.hours * 100 + now.minutes;
    bool isDay = role.server.day() >= terms.i("kaifu");
    bool isHour = time >= terms.i("open") && time < terms.i("close");
    if (!isDay || !isHour) throw Refused{notOpen};
    if (!mayBeCalled(role)) throw Refused{inOtherFight};
}

bool isThere(Role& role, const Duel& duel) { return role.get<Excursion>().isIn(*duel.scene); }
int64_t opponentOf(int64_t fighter, const Duel& duel) { return duel.fighters[duel.fighters[0] == fighter ? 1 : 0]; }

// Gives the player back his full life.
void heal(Player& player) { hurt(player, -player.maxhp, Hurt::Silent, player); }

// Ends the duel, and tells the result to both players. `winner` is a player's id, `drawnDuel` or `bothLost`.
void end(Server& server, const Duel& duel, int64_t winner) {
    drop(server.get<Duels>().all, [&](const auto& other) { return other.get() == &duel; });
    for (int64_t id : duel.fighters) {
        auto role = server.accounts.findRole(id);
        if (!role) continue;
        Verdict verdict = id == winner ? Verdict::Won : Verdict::Lost;
        if (winner == drawnDuel) verdict = Verdict::Drawn;
        auto opponent = server.accounts.findRole(opponentOf(id, duel));
        std::string opponentName = opponent ? opponent->record.nickname : "挑战者";
        if (isThere(*role, duel)) heal(role->get<Player>());
        auto bookResult = OnDuel::all().at(duel.scene->id);  // each kind of duel has its own function for the result
        bookResult(*role, verdict, opponentName);
    }
}
void giveUp(Role& role, const Duel& duel) { end(role.server, duel, opponentOf(role.record.id, duel)); }

// True if the player can't be attacked in the arena: he has lost his connection, or is in another scene. A monster is
// never missing.
bool isMissing(int64_t id, const Duel& duel) {
    auto role = duel.scene->server.accounts.findRole(id);
    return role && role->get<Player>().scene != duel.scene.get();
}
// Returns the first player who is missing, or null.
Maybe<Role> missingPlayer(const Duel& duel) {
    for (int64_t id : duel.fighters)
        if (isMissing(id, duel)) return duel.scene->server.accounts.findRole(id);
    return nullptr;
}
// Ends the duel because this player is missing. His opponent wins, unless he is missing as well.
void endWithout(Role& role, const Duel& duel) {
    int64_t opponent = opponentOf(role.record.id, duel);
    end(role.server, duel, isMissing(opponent, duel) ? bothLost : opponent);
}

// Checks each second whether a player is missing. He loses if he has left the arena, or has been absent for too many
// seconds of the fight.
void watch(Scene& arena) {
    auto duel = arena.server.get<Duels>().in(arena);
    if (!duel) return;
    if (auto player = missingPlayer(*duel)) {
        int32_t& missedSeconds = duel->missed[player->record.id];
        ++missedSeconds;
        if (missedSeconds > toComeBack || !isThere(*player, *duel)) return endWithout(*player, *duel);
    }
    arena.server.after(1000, arena, watch);
}

// Begins the fight. A player who hasn't come loses.
void begin(Server& server, Duel& duel) {
    std::vector<int64_t> presentFighters;
    for (int64_t id : duel.fighters) {
        auto role = server.accounts.findRole(id);
        if (id == theRival || (role && isThere(*role, duel))) presentFighters.push_back(id);
    }
    if (presentFighters.empty()) return end(server, duel, bothLost);
    if (presentFighters.size() == 1) return end(server, duel, presentFighters[0]);
    // If a monster takes the place of the second player, it attacks the first player now.
    auto role = server.accounts.findRole(duel.fighters[0]);
    for (const auto& thing : duel.scene->things)
        if (auto* rival = thing->as<Monster>()) provoke(*rival, role->get<Player>());
    watch(*duel.scene);
}

void beginIn(Scene& arena) {
    if (auto duel = arena.server.get<Duels>().in(arena)) begin(arena.server, *duel);
}
// Ends a duel whose time is over. It is a draw, unless a player is missing.
void endTime(Scene& arena) {
    auto duel = arena.server.get<Duels>().in(arena);
    if (!duel) return;
    auto player = missingPlayer(*duel);
    if (player) endWithout(*player, *duel);
    else end(arena.server, *duel, drawnDuel);
}

// Creates an arena for two players, and calls them to it.
void arrangeDuel(Server& server, int32_t arena, int64_t first, int64_t second) {
    constexpr int64_t untilBegin = (comingTime + preparationTime) * 1000;
    int32_t begins = server.seconds() + comingTime + preparationTime;
    auto created = made<Duel>(Duel{{first, second}, server.world.copy(arena), begins});
    Duel& duel = *server.get<Duels>().all.emplace_back(created);
    server.after(untilBegin, *duel.scene, beginIn);
    server.after(untilBegin + fightTime * 1000, *duel.scene, endTime);
    for (int64_t id : duel.fighters)
        if (auto role = server.accounts.findRole(id)) call(*role, arena);
}

void stopWaiting(Role& role) {
    std::erase_if(role.server.get<Duels>().waiting, [&](const auto& entry) { return entry.role == role.record.id; });
}

// Signs a waiting player off if he has gone into a battle or a dungeon since he signed up.
void callOffIfBusy(Role& role) {
    if (role.gate && !mayBeCalled(role)) callOffDuel(role);
}
bool canFight(Role& role) { return role.gate && mayBeCalled(role); }

// Returns a player who waits for a duel in this arena and can fight now, or null. If `foe` isn't 0, only the player
// with this id is wanted.
Maybe<Role> findOpponent(Server& server, int32_t arena, int64_t foe) {
    for (const auto& waiting : std::vector(server.get<Duels>().waiting)) {
        bool isWanted = waiting.scene == arena && (!foe || foe == waiting.role);
        if (!isWanted) continue;
        auto opponent = server.accounts.findRole(waiting.role);
        if (!opponent) continue;
        callOffIfBusy(*opponent);
        if (canFight(*opponent)) return opponent;
    }
    return nullptr;
}

}  // namespace duels

void callOffDuel(Role& role) {
    duels::stopWaiting(role);
    role.send(matchCancelled);
}

bool waitsForDuel(Role& role, int32_t scene) {
    return any(role.server.get<duels::Duels>().waiting,
               [&](const auto& entry) { return entry.role == role.record.id && entry.scene == scene; });
}

void waitForDuel(Role& role, int32_t scene, int32_t wish) { waitForDuel(role, scene, wish, 0); }

// Signs the player up for a duel, or off if `wish` is 0. If another player already waits for the same arena, their duel
// is arranged at once, otherwise this player waits. He can wait for only one arena. If `foe` isn't 0, only the player
// with this id can be his opponent.
void waitForDuel(Role& role, int32_t scene, int32_t wish, int64_t foe) {
    auto& duels = role.server.get<duels::Duels>();
    if (wish) duels::checkOpen(role, table("kf_battle")[scene]);
    if (wish && duels.of(role.record.id)) throw Refused{duels::inOtherFight};
    // Signing off from an arena for which the player doesn't wait has no effect on the one for which he does.
    if (wish || waitsForDuel(role, scene)) duels::stopWaiting(role);
    role.send(joinBattleground, BattlegroundMatch{wish, scene});
    if (!wish) return;
    auto opponent = duels::findOpponent(role.server, scene, foe);
    if (!opponent) {
        duels.waiting.push_back({role.record.id, scene});
        return;
    }
    duels::stopWaiting(*opponent);
    duels::arrangeDuel(role.server, scene, role.record.id, opponent->record.id);
}

// Tells the client the seconds until the fight begins, and until it ends.
static void tellDuel(Role& role) {
    auto duel = role.server.get<duels::Duels>().of(role.record.id);
    if (!duel) return;
    int32_t untilBegin = duel->begins - role.server.seconds();  // negative during the fight
    int32_t preparationLeft = std::max(untilBegin, 0), fightLeft = duels::fightTime + std::min(untilBegin, 0);
    role.send(Events::MobileKuaFuIntoBattleground, BattlegroundEntry{duel->scene->id, preparationLeft, fightLeft});
}
// A player who leaves during the fight loses. Before the fight he can leave and return.
static void flee(Role& role) {
    auto duel = role.server.get<duels::Duels>().of(role.record.id);
    if (duel && duel->isRunning(role.server.seconds())) giveUp(role, *duel);
}

void enterDuel(Role& role, int32_t) {
    constexpr int distance = 4;  // cells between the players. With more the buttons would hide one of them
    static constexpr Venue venue{tellDuel, flee};
    auto duel = role.server.get<duels::Duels>().of(role.record.id);
    if (!duel || duel->isRunning(role.server.seconds())) throw Refused{duels::tooLate};
    tellDuel(role);
    bool isFirst = duel->fighters[0] == role.record.id;
    role.get<Excursion>().begin(venue, duel->scene, isFirst ? 0 : distance);
}

bool awaitsFight(Role& role) {
    auto duel = role.server.get<duels::Duels>().of(role.record.id);
    return duel && isThere(role, *duel) && !duel->isRunning(role.server.seconds());
}

void leaveDuel(Role& role, int32_t scene) {
    if (role.record.sceneId != scene) throw Refused{duels::inOtherFight};
    flee(role);
    role.send(leaveBattleground, BattlegroundLeave{0, BattlegroundLeave::Left});
    role.get<Excursion>().end();
}

namespace duels {

void tellState(Role& role, int32_t id) {
    auto& duellist = role.get<Duellist>();
    duellist.newDay();
    BattlegroundState state{
        .id = id, .awardnum = duellist.today.fights, .state = waitsForDuel(role, id), .jifen = duellist.points};
    role.send(askBattleground, state);
}

void ranking(Role& role, int32_t id, int32_t) {
    tellRanking(role, id, [](Role& other) -> int64_t { return other.get<Duellist>().points; });
}

const OnBattleground duels(Map_1v1, {tellState, waitForDuel, enterDuel, leaveDuel, ranking, waitsForDuel});
const OnDuel finished(Map_1v1,
                      [](Role& role, Verdict verdict, const std::string&) { role.get<Duellist>().finish(verdict); });

// Duels that are interrupted by the end of the server have no result.
const OnEnd cancelAll([](Role& role) { role.server.get<Duels>().all.clear(); });

// Reduces the damage in duels, so that they last longer. Before the fight nobody is hurt.
const OnBlow reduceDamage([](Role& role, Damage& damage) {
    constexpr int64_t percent = 30;
    auto duel = role.server.get<Duels>().of(role.record.id);
    auto attacker = damage.attacker.master();
    if (awaitsFight(role)) {
        damage.amount = 0;
        return;
    }
    bool isInDuel = duel && isThere(role, *duel);
    bool isFromOpponent = attacker && attacker->id != role.record.id;
    if (isInDuel && isFromOpponent) damage.amount = std::max<int64_t>(damage.amount * percent / 100, 1);
});

// The monster that replaces an opponent.
class Rival : public Monster {
public:
    // The rival has a share of the player's attributes, which grows with the player's grade.
    Rival(Role& role, int32_t cid, Cell home) : Monster(role.server.newId(), cid, home) {
        double share = .55 + .09 * role.get<Duellist>().grade();
        strength_ = role.get<Player>().strength();
        // The list of attributes has two numbers for the attack of each class: the lowest and the highest damage. A
        // monster uses those of the first class, so the numbers of the player's class are copied there.
        constexpr size_t life = 0, attack = 2;
        auto ownAttack = attack + static_cast<size_t>(std::clamp(role.record.faction, 1, 3) - 1) * 2;
        strength_[attack] = strength_[ownAttack];
        strength_[attack + 1] = strength_[ownAttack + 1];
        for (double& value : strength_) value *= share;
        record.maxhp = std::max<int64_t>(1, static_cast<int64_t>(strength_[life] * 2));
        record.hp = record.maxhp;
    }
    std::vector<double> strength() const override { return strength_; }
    void fall(Living& killer) override {
        Scene& arena = *scene;
        Monster::fall(killer);
        auto player = killer.master();
        if (!player) return;
        auto duel = arena.server.get<Duels>().in(arena);
        if (duel) duels::end(arena.server, *duel, player->id);
        else end(player->role, Verdict::Won);
    }
    // Ends a duel in a practice arena, which isn't in the list of duels.
    void end(Role& role, Verdict verdict) {
        if (isOver_) return;
        isOver_ = true;
        role.get<Duellist>().finish(verdict);
    }

private:
    std::vector<double> strength_;
    bool isOver_ = false;
};

bool isPracticeArena(const Scene& scene) { return Map_AI1v1 <= scene.id && scene.id <= Map_AI1v1_MAX; }
Maybe<Rival> rivalIn(const Scene& scene) {
    for (const auto& thing : scene.things)
        if (auto* rival = thing->as<Rival>()) return rival;
    return nullptr;
}

Rival& addRival(Role& role, Scene& arena) {
    const Value& place = arena.row()["rival"];
    int32_t cid = place[0].i();
    Cell cell{place[1].i(), place[2].i()};
    return arena.add<Rival>(role, cid, arena.openNear(cell));
}

void attackPlayer(Role& role, Rival& rival) {
    if (rival.scene) provoke(rival, role.get<Player>());
}
void endPractice(Role& role, Scene& arena) {
    if (!role.get<Excursion>().isIn(arena)) return;
    if (auto rival = rivalIn(arena)) rival->end(role, Verdict::Drawn);
}
// Prepares a practice arena with a rival. He attacks when the countdown of the client is over.
void beginPractice(Role& role, Scene& arena) {
    constexpr int32_t countdown = 10;
    Rival& rival = addRival(role, arena);
    role.server.after(countdown * 1000, role, rival, attackPlayer);
    role.server.after(int64_t{countdown + fightTime} * 1000, role, arena, endPractice);
}
const OnDungeon rivals(Map_AI1v1, Map_AI1v1_MAX, {beginPractice});

// A player who dies has lost his duel.
const OnFall beaten([](Role& role, Living&) {
    Scene& scene = *role.get<Player>().scene;
    auto duel = role.server.get<Duels>().of(role.record.id);
    if (duel && isThere(role, *duel)) return giveUp(role, *duel);
    auto rival = isPracticeArena(scene) ? rivalIn(scene) : nullptr;
    if (rival) rival->end(role, Verdict::Lost);
});

// Arranges a duel with a rival if the player is still waiting. If he has lost his connection, it is tried again later.
void replaceOpponent(Role& role, int32_t scene) {
    if (!waitsForDuel(role, scene)) return;
    if (!role.gate) return sendRival(role, scene);
    callOffIfBusy(role);
    if (!canFight(role)) return;
    stopWaiting(role);
    arrangeDuel(role.server, scene, role.record.id, theRival);
    addRival(role, *role.server.get<Duels>().of(role.record.id)->scene);
}

}  // namespace duels

void sendRival(Role& role, int32_t scene) {
    constexpr int64_t waitingTime = 5000;
    role.server.after(waitingTime, role, scene, duels::replaceOpponent);
}

}  // namespace demo
