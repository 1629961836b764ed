// Two players fight for points. Whoever finds nobody meets an opponent of the server's.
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
constexpr int32_t toCome = 11, toPrepare = 10, toFight = 180;  // seconds
constexpr int64_t nobody = -1, neither = -2, theRival = 0;     // in place of a fighter's id

struct Duel {
    std::array<int64_t, 2> fighters;
    std::shared_ptr<Scene> scene;
    int32_t begins = 0;                 // in seconds; until then nobody can be hurt
    std::map<int64_t, int32_t> missed;  // for how long each of them wasn't there since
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

void check(Role& role, const Value& terms) {
    Calendar now(role.server.now());
    int32_t clock = now.hours * 100 + now.minutes;
    if (role.server.day() < terms.i("kaifu") || clock < terms.i("open") || clock >= terms.i("close"))
        throw Refused{notOpen};
    if (!mayBeCalled(role)) throw Refused{inOtherFight};
}

bool isThere(Role& role, const Duel& duel) { return role.get<Excursion>().isIn(*duel.scene); }

// The next one begins unharmed.
void heal(Player& player) { hurt(player, -player.maxhp, Hurt::Silent, player); }

// Nobody is the winner when the time is up. Both have lost when neither of them came.
void end(Server& server, const Duel& duel, int64_t winner) {
    drop(server.get<Duels>().all, [&](const auto& one) { return one.get() == &duel; });
    for (int64_t id : duel.fighters) {
        auto role = server.accounts.findRole(id);
        auto other = server.accounts.findRole(duel.fighters[duel.fighters[0] == id]);
        Verdict verdict = winner == nobody ? Verdict::Drawn : id == winner ? Verdict::Won : Verdict::Lost;
        if (role && isThere(*role, duel)) heal(role->get<Player>());
        if (role) OnDuel::all().at(duel.scene->id)(*role, verdict, other ? other->record.nickname : "挑战者");
    }
}
int64_t foeOf(const Role& role, const Duel& duel) { return duel.fighters[duel.fighters[0] == role.record.id]; }
void giveUp(Role& role, const Duel& duel) { end(role.server, duel, foeOf(role, duel)); }

// Who can't be struck there: he has no line, his client says nothing, or he has gone elsewhere.
bool isMissing(int64_t id, const Duel& duel) {
    auto role = duel.scene->server.accounts.findRole(id);
    return role && role->get<Player>().scene != duel.scene.get();
}
Maybe<Role> missing(const Duel& duel) {
    for (int64_t id : duel.fighters)
        if (isMissing(id, duel)) return duel.scene->server.accounts.findRole(id);
    return nullptr;
}
// Who is missing as well hasn't won.
void endWithout(Role& role, const Duel& duel) {
    int64_t foe = foeOf(role, duel);
    end(role.server, duel, isMissing(foe, duel) ? neither : foe);
}

// Whoever has lost his line may come back for a while, which doesn't begin anew each time that he does.
void watch(Scene& arena) {
    auto duel = arena.server.get<Duels>().in(arena);
    if (!duel) return;
    auto away = missing(*duel);
    if (away && (++duel->missed[away->record.id] > toComeBack || !isThere(*away, *duel)))
        return endWithout(*away, *duel);
    arena.server.after(1000, arena, watch);
}

// Who didn't come has lost.
void begin(Server& server, Duel& duel) {
    std::vector<int64_t> there;
    for (int64_t id : duel.fighters) {
        auto role = server.accounts.findRole(id);
        if (id == theRival || (role && isThere(*role, duel))) there.push_back(id);
    }
    if (there.size() < 2) return end(server, duel, there.empty() ? neither : there[0]);
    auto role = server.accounts.findRole(duel.fighters[0]);
    for (const auto& thing : duel.scene->things)
        if (auto* rival = thing->as<Monster>()) provoke(*rival, role->get<Player>());
    watch(*duel.scene);
}

void meet(Server& server, int32_t arena, int64_t one, int64_t other) {
    Duel& duel = *server.get<Duels>().all.emplace_back(
        made<Duel>(Duel{{one, other}, server.world.copy(arena), server.seconds() + toCome + toPrepare}));
    constexpr int64_t toBegin = (toCome + toPrepare) * 1000;
    server.after(toBegin, *duel.scene, [](Scene& arena) {
        if (auto duel = arena.server.get<Duels>().in(arena)) begin(arena.server, *duel);
    });
    server.after(toBegin + toFight * 1000, *duel.scene, [](Scene& arena) {
        auto duel = arena.server.get<Duels>().in(arena);
        auto away = duel ? missing(*duel) : nullptr;
        if (away) endWithout(*away, *duel);
        else if (duel) end(arena.server, *duel, nobody);
    });
    for (int64_t id : duel.fighters)
        if (auto role = server.accounts.findRole(id)) call(*role, arena);
}

void stopWaiting(Role& role) {
    std::erase_if(role.server.get<Duels>().waiting, [&](const auto& one) { return one.role == role.record.id; });
}

// Whoever has gone into a battle or a dungeon since isn't called out of it: he waits no longer.
bool mayMeet(Role& role) {
    if (!role.gate) return false;
    if (!mayBeCalled(role)) callOffDuel(role);
    return mayBeCalled(role);
}

}  // namespace duels

void callOffDuel(Role& role) {
    duels::stopWaiting(role);
    role.send(matchCancelled);
}

bool waitsForDuel(Role& role, int32_t scene) {
    return any(role.server.get<duels::Duels>().waiting,
               [&](const auto& one) { return one.role == role.record.id && one.scene == scene; });
}

// For one at a time: whoever wishes another one gives up the first.
void waitForDuel(Role& role, int32_t scene, int32_t wish) { waitForDuel(role, scene, wish, 0); }
void waitForDuel(Role& role, int32_t scene, int32_t wish, int64_t foe) {
    auto& duels = role.server.get<duels::Duels>();
    if (wish) duels::check(role, table("kf_battle")[scene]);
    if (wish && duels.of(role.record.id)) throw Refused{duels::inOtherFight};
    if (wish || waitsForDuel(role, scene)) duels::stopWaiting(role);
    role.send(joinBattleground, BattlegroundMatch{wish, scene});
    if (!wish) return;
    for (const auto& waiting : std::vector(duels.waiting)) {
        auto other = role.server.accounts.findRole(waiting.role);
        if (waiting.scene != scene || (foe && foe != waiting.role)) continue;
        if (!other || !duels::mayMeet(*other)) continue;
        duels::stopWaiting(*other);
        return duels::meet(role.server, scene, role.record.id, waiting.role);
    }
    duels.waiting.push_back({role.record.id, scene});
}

// What is left of the time to get ready, and of the fight.
static void tellDuel(Role& role) {
    auto duel = role.server.get<duels::Duels>().of(role.record.id);
    if (!duel) return;
    int32_t toBegin = duel->begins - role.server.seconds();
    role.send(Events::MobileKuaFuIntoBattleground,
              BattlegroundEntry{duel->scene->id, std::max(toBegin, 0), duels::toFight + std::min(toBegin, 0)});
}
// Who runs away has lost. Before it begins he may come back.
static void flee(Role& role) {
    auto duel = role.server.get<duels::Duels>().of(role.record.id);
    if (duel && duel->isRunning(role.server.seconds())) giveUp(role, *duel);
}

void enterDuel(Role& role, int32_t) {
    constexpr int apart = 4;  // farther away he would stand behind what is shown at the edge
    static constexpr Venue venue{tellDuel, flee};
    auto duel = role.server.get<duels::Duels>().of(role.record.id);
    if (!duel || duel->isRunning(role.server.seconds())) throw Refused{duels::tooLate};
    tellDuel(role);
    role.get<Excursion>().begin(venue, duel->scene, duel->fighters[0] == role.record.id ? 0 : apart);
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
    auto& own = role.get<Duellist>();
    own.newDay();
    role.send(askBattleground,
              BattlegroundState{
                  .id = id, .awardnum = own.today.fights, .state = waitsForDuel(role, id), .jifen = own.points});
}

void ranking(Role& role, int32_t id, int32_t) {
    tellRanking(role, id, [](Role& other) -> int64_t { return other.get<Duellist>().points; });
}

const OnBattleground duels(Map_1v1, {tellState, waitForDuel, enterDuel, leaveDuel, ranking, waitsForDuel});
const OnDuel finished(Map_1v1,
                      [](Role& role, Verdict verdict, const std::string&) { role.get<Duellist>().finish(verdict); });

// One that the server's end cuts short has no winner.
const OnEnd undecided([](Role& role) { role.server.get<Duels>().all.clear(); });

// Nobody drinks here, and a fight shall last long enough for more than the strongest blow.
const OnBlow lighter([](Role& role, Damage& damage) {
    constexpr int64_t percent = 30;
    auto duel = role.server.get<Duels>().of(role.record.id);
    auto foe = damage.attacker.master();
    if (awaitsFight(role)) damage.amount = 0;
    else if (duel && isThere(role, *duel) && foe && foe->id != role.record.id)
        damage.amount = std::max<int64_t>(damage.amount * percent / 100, 1);
});

// As strong as the player, less or more with his grade.
class Rival : public Monster {
public:
    Rival(Role& role, int32_t cid, Cell home) : Monster(role.server.newId(), cid, home) {
        double share = .55 + .09 * role.get<Duellist>().grade();
        const PlayerRecord& his = role.record;
        strength_ = role.get<Player>().strength();
        auto job = static_cast<size_t>(std::clamp(his.faction, 1, 3) - 1) * 2;
        strength_[2] = strength_[2 + job];
        strength_[3] = strength_[3 + job];
        for (double& value : strength_) value *= share;
        record.hp = record.maxhp = std::max<int64_t>(1, static_cast<int64_t>(strength_[0] * 2));
    }
    std::vector<double> strength() const override { return strength_; }
    void fall(Living& killer) override {
        Scene& arena = *scene;
        Monster::fall(killer);
        auto player = killer.master();
        if (auto duel = arena.server.get<Duels>().in(arena); duel && player)
            duels::end(arena.server, *duel, player->id);
        else if (player) end(player->role, Verdict::Won);
    }
    // Where he is met for practice.
    void end(Role& role, Verdict verdict) {
        if (!std::exchange(isOver_, true)) role.get<Duellist>().finish(verdict);
    }

private:
    std::vector<double> strength_;
    bool isOver_ = false;
};

bool isWithRival(const Scene& scene) { return Map_AI1v1 <= scene.id && scene.id <= Map_AI1v1_MAX; }
Maybe<Rival> rivalIn(const Scene& scene) {
    for (const auto& thing : scene.things)
        if (auto* rival = thing->as<Rival>()) return rival;
    return nullptr;
}

void awaitRival(Role& role, Scene& scene) {
    constexpr int32_t toArrive = 10;  // as long as the client's clock runs
    const Value& place = scene.row()["rival"];
    auto& rival = scene.add<Rival>(role, place[0].i(), scene.openNear({place[1].i(), place[2].i()}));
    role.server.after(toArrive * 1000, role, rival, [](Role& role, Rival& rival) {
        if (rival.scene) provoke(rival, role.get<Player>());
    });
    role.server.after(int64_t{toArrive + toFight} * 1000, role, scene, [](Role& role, Scene& scene) {
        if (auto rival = role.get<Excursion>().isIn(scene) ? rivalIn(scene) : nullptr) rival->end(role, Verdict::Drawn);
    });
}
const OnDungeon rivals(Map_AI1v1, Map_AI1v1_MAX, {awaitRival});

const OnFall beaten([](Role& role, Living&) {
    Scene& scene = *role.get<Player>().scene;
    if (auto duel = role.server.get<Duels>().of(role.record.id); duel && isThere(role, *duel))
        return giveUp(role, *duel);
    if (auto rival = isWithRival(scene) ? rivalIn(scene) : nullptr) rival->end(role, Verdict::Lost);
});

}  // namespace duels

void sendRival(Role& role, int32_t scene) {
    constexpr int64_t patience = 5000;
    role.server.after(patience, role, scene, [](Role& role, int32_t scene) {
        if (!waitsForDuel(role, scene)) return;
        if (!role.gate) return sendRival(role, scene);  // he may be back by then
        if (!duels::mayMeet(role)) return;
        duels::stopWaiting(role);
        duels::meet(role.server, scene, role.record.id, duels::theRival);
        Scene& arena = *role.server.get<duels::Duels>().of(role.record.id)->scene;
        const Value& place = arena.row()["rival"];
        arena.add<duels::Rival>(role, place[0].i(), arena.openNear({place[1].i(), place[2].i()}));
    });
}

}  // namespace demo
