// Two players fight for points. Whoever finds nobody meets an opponent of the server's.
#include "Duels.h"
#include "Bag.h"
#include "base/calendar.h"
#include "Dungeons.h"
#include "Excursion.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "OnBattleground.h"

#include <list>

namespace demo {

namespace {

enum Refusal { isClosed = -3108, isBusy = -3107, tooLate = -3110 };
constexpr int32_t toCome = 11, toPrepare = 10, toFight = 180;  // seconds

const Value& terms() { return table("kf_battle")[Duellist::scene]; }

struct Duel {
    std::array<int64_t, 2> fighters;
    std::shared_ptr<Scene> scene;
    int32_t begins;  // in seconds; until then nobody can be hurt
    bool isRunning(int32_t now) const { return now >= begins; }
};
struct Duels {
    explicit Duels(Server&) {}
    std::vector<int64_t> waiting;
    std::list<Duel> all;

    Duel* of(int64_t role) {
        for (Duel& duel : all)
            if (std::ranges::count(duel.fighters, role)) return &duel;
        return nullptr;
    }
};

void check(Role& role) {
    Calendar now(role.server.now());
    int32_t clock = now.hours * 100 + now.minutes;
    if (role.server.day < terms().i("kaifu") || clock < terms().i("open") || clock >= terms().i("close"))
        throw Refused{isClosed};
    Player& player = role.get<Player>();
    if (!player.scene || !player.scene->refills || player.hp <= 0) throw Refused{isBusy};
}

bool isThere(Role& role, const Duel& duel) { return role.get<Player>().scene == duel.scene.get(); }

// Nobody is the winner when the time is up.
void end(Server& server, Duel& duel, int64_t winner) {
    auto fighters = duel.fighters;
    server.get<Duels>().all.remove_if([&](const Duel& one) { return &one == &duel; });
    for (int64_t id : fighters)
        if (auto role = server.accounts.findRole(id))
            role->get<Duellist>().finish(!winner ? Verdict::Drawn : id == winner ? Verdict::Won : Verdict::Lost);
}

// Who didn't come has lost.
void begin(Server& server, Duel& duel) {
    std::vector<int64_t> there;
    for (int64_t id : duel.fighters)
        if (auto role = server.accounts.findRole(id); role && isThere(*role, duel)) there.push_back(id);
    if (there.size() < 2) end(server, duel, there.empty() ? 0 : there[0]);
}

void meet(Role& one, Role& other) {
    Server& server = one.server;
    auto& duels = server.get<Duels>();
    Duel& duel = duels.all.emplace_back(Duel{
        {one.record.id, other.record.id}, server.world.copy(Duellist::scene), server.seconds() + toCome + toPrepare});
    std::weak_ptr<Scene> scene = duel.scene;
    auto after = [&](int32_t seconds, auto f) { server.after(int64_t{seconds} * 1000, scene, f); };
    after(toCome + toPrepare, [server = &server, id = one.record.id] {
        if (Duel* duel = server->get<Duels>().of(id)) begin(*server, *duel);
    });
    after(toCome + toPrepare + toFight, [server = &server, id = one.record.id] {
        if (Duel* duel = server->get<Duels>().of(id)) end(*server, *duel, 0);
    });
    for (Role* role : {&one, &other}) {
        role->send(502250, BattlegroundMatch{0, Duellist::scene});
        role->send(801110, Duellist::scene, 0);
    }
}

void match(Role& role, int32_t id, int32_t wish) {
    auto& duels = role.server.get<Duels>();
    std::erase(duels.waiting, role.record.id);
    if (wish) check(role);
    role.send(502250, BattlegroundMatch{wish, id});
    if (!wish) return;
    for (int64_t waiting : std::vector(duels.waiting)) {
        std::erase(duels.waiting, waiting);
        auto other = role.server.accounts.findRole(waiting);
        if (other && other->gate) return meet(role, *other);
    }
    duels.waiting.push_back(role.record.id);
}

void enter(Role& role, int32_t id) {
    Duel* duel = role.server.get<Duels>().of(role.record.id);
    int32_t now = role.server.seconds();
    if (!duel || duel->isRunning(now)) throw Refused{tooLate};
    role.send(502251, BattlegroundEntry{id, duel->begins - now, toFight});
    constexpr int apart = 7;
    role.get<Excursion>().begin(duel->scene, duel->fighters[0] == role.record.id ? 0 : apart);
}

void leave(Role& role, int32_t) {
    if (role.record.sceneId != Duellist::scene) throw Refused{isBusy};
    if (Duel* duel = role.server.get<Duels>().of(role.record.id))
        end(role.server, *duel, duel->fighters[duel->fighters[0] == role.record.id]);
    role.send(502254, BattlegroundLeave{0, BattlegroundLeave::Left});
    role.get<Excursion>().end();
}

void tellState(Role& role, int32_t id) {
    auto& own = role.get<Duellist>();
    own.newDay();
    bool waits = std::ranges::count(role.server.get<Duels>().waiting, role.record.id);
    role.send(502265, BattlegroundState{.id = id, .awardnum = own.today.fights, .state = waits, .jifen = own.points});
}

void tellRanking(Role& role, int32_t id, int32_t) {
    BattleRanking ranking{id, {}, role.get<Duellist>().points, 0};
    role.server.accounts.eachRole([&](Role& other) {
        if (int32_t points = other.get<Duellist>().points)
            ranking.rows.push_back({other.record.id, other.record.nickname, points, other.record.faction});
    });
    role.send(502252, ranked(ranking, role.record.id));
}

const OnBattleground duels(Duellist::scene, {tellState, match, enter, leave, tellRanking});

const OnBlow early([](Role& role, int64_t damage, const Living&) {
    Duel* duel = role.record.sceneId == Duellist::scene ? role.server.get<Duels>().of(role.record.id) : nullptr;
    return duel && !duel->isRunning(role.server.seconds()) ? int64_t{0} : damage;
});

// As strong as the player, less or more with his grade.
class Rival : public Monster {
public:
    Rival(Role& role, int32_t cid, Cell home) : Monster(role.server.newId(), cid, home) {
        double share = .55 + .09 * role.get<Duellist>().grade();
        const PlayerRecord& his = role.record;
        strength_ = role.get<Player>().strength();
        auto job = static_cast<size_t>(std::clamp(his.faction, 1, 3) - 1) * 2;
        strength_[2] = strength_[2 + job], strength_[3] = strength_[3 + job];
        for (double& value : strength_) value *= share;
        record.hp = record.maxhp = std::max<int64_t>(1, static_cast<int64_t>(strength_[0] * 2));
    }
    std::vector<double> strength() const override { return strength_; }
    void fall(Living& killer) override {
        Monster::fall(killer);
        if (Player* player = killer.master()) end(player->role, Verdict::Won);
    }
    void end(Role& role, Verdict verdict) {
        if (!std::exchange(isOver_, true)) role.get<Duellist>().finish(verdict);
    }

private:
    std::vector<double> strength_;
    bool isOver_ = false;
};

constexpr int32_t firstOfRivals = 24400, lastOfRivals = 24899;
bool isWithRival(const Scene& scene) { return firstOfRivals <= scene.id && scene.id <= lastOfRivals; }
Rival* rivalIn(const Scene& scene) {
    for (const auto& thing : scene.things)
        if (auto* rival = thing->as<Rival>()) return rival;
    return nullptr;
}

const OnDungeon rivals(firstOfRivals, lastOfRivals, [](Role& role, Scene& scene) {
    constexpr int32_t toArrive = 3;
    const Value& place = scene.row()["rival"];
    auto& rival = scene.add<Rival>(role, place[0].i(), scene.openNear({place[1].i(), place[2].i()}));
    role.server.after(toArrive * 1000, rival.weak_from_this(), [rival = &rival, role = &role] {
        if (rival->scene) provoke(*rival, role->get<Player>());
    });
    role.server.after(int64_t{toArrive + toFight} * 1000, scene.weak_from_this(), [scene = &scene, role = &role] {
        if (Rival* rival = role->get<Player>().scene == scene ? rivalIn(*scene) : nullptr)
            rival->end(*role, Verdict::Drawn);
    });
});

const OnFall beaten([](Role& role, Living&) {
    Scene& scene = *role.get<Player>().scene;
    if (Duel* duel = role.server.get<Duels>().of(role.record.id); duel && isThere(role, *duel))
        return end(role.server, *duel, duel->fighters[duel->fighters[0] == role.record.id]);
    if (Rival* rival = isWithRival(scene) ? rivalIn(scene) : nullptr) rival->end(role, Verdict::Lost);
});

}  // namespace

}  // namespace demo
