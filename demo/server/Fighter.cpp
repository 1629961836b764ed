#include "Fighter.h"

#include "Bag.h"
#include "base/random.h"
#include "base/report.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "gamedata/fightValues.h"
#include "gamedata/ZhanDouLi.h"
#include "OnCommand.h"
#include "OnHurt.h"
#include "Scene.h"
#include "Server.h"
#include "Team.h"
#include "world/notices/messages.h"
#include "world/replication/messages.h"

namespace demo {

namespace fighter {

// What the push valuesChanged is about.
constexpr int32_t lifeChanged = 1, mostChanged = 8, attributesChanged = 9, combatChanged = 11;

size_t classOf(const Living& who) { return static_cast<size_t>(std::clamp(who.job(), 1, 3) - 1); }

enum State : int32_t { Defended = 9, Strong = 11, Poisoned = 14, Raging = 45, Weak = 52, Shielded = 60 };

double valueOf(const Living& who, int32_t state) {
    auto held = who.states.find(state);
    return held == who.states.end() ? 0 : held->second.value / 100.;
}

void tellStates(const Living& who) { who.scene->sendNear(who, fightStatesChanged, statesOf(who)); }

// Whoever strikes or is struck is in combat, until some seconds after the last blow.
struct Combat {
    static constexpr bool passes = true;
    bool isOn = false;
};
void setCombat(Role& role, bool isOn) {
    if (role.get<Combat>().isOn != isOn) {
        role.get<Combat>().isOn = isOn;
        role.get<Player>().tell(valuesChanged, role.record.id, combatChanged, int32_t{isOn});
    }
}
void engage(Living& who) {
    constexpr int64_t lasts = 5000;
    Player* player = who.as<Player>();
    if (!player) return;
    setCombat(player->role, true);
    player->role.server.after(lasts, player->role, [](Role& role) { setCombat(role, false); });
}

double between(double least, double most) { return least + chance() * std::max(0., most - least); }
bool happens(double share) { return share > 0 && chance() < share; }

// What his client knows of it.
struct Told {
    static constexpr bool passes = true;
    std::vector<double> strength;
};

// A player fights with what he reads: that is counted anew with all that he does, so no blow has to.
using Able = std::vector<double>;
Able ableOf(Living& who) {
    auto* player = who.as<Player>();
    Able all = player ? player->role.get<Told>().strength : who.strength();
    all.resize(Strength::count);  // the table may name less, as for a cart
    return all;
}

// What follows from the strength of two who fight. A point of a pair that answer each other is worth a thousandth, and
// nobody becomes untouchable.
double toMiss(const Able& his, const Able& theirs) {
    return std::clamp(.04 + (theirs[Strength::Dodge] - his[Strength::Hit]) / 1000, 0., .3);
}
double toBeHeavy(const Able& his, const Able& theirs) {
    double points = his[Strength::Heavy] - theirs[Strength::Toughness];
    return std::clamp(.1 + points / 1000 + his[Strength::HeavyRate] / 10000, 0., .6);
}
double toBeSaved(const Able& theirs) { return std::min(theirs[Strength::Protection] / 10000, .2); }
// Then he strikes with all his attack.
double toBeLucky(const Able& his) {
    constexpr double always = 9;
    return his[Strength::Luck] / always;
}
double shareOf(const Able& his, const Able& theirs) {
    return (1 + his[Strength::MoreDamage] / 10000) * (1 - std::min(theirs[Strength::LessDamage] / 10000, .5));
}

bool isBoss(Living& who) {
    auto* monster = who.as<Monster>();
    return monster && monster->row.i("boss");
}
// Common monsters fall by the dozen, and their large numbers would hide one another.
bool isGreat(Living& who) { return isBoss(who) || who.as<Player>(); }

// Half of the armour comes off a blow. Where it is thicker than a boss is strong, the rest takes less and less: nobody
// is out of danger.
double ofBoss(double blow, double armour) { return armour <= blow ? blow - armour / 2 : blow * blow / (blow + armour); }

// Poison takes a share of the whole life each second, but from a boss no more than the strongest blow of the attacker:
// many players are to fight a boss, and it has the life for that.
int64_t poisonOf(Living& who, int32_t percent, Living& attacker) {
    int64_t share = std::max<int64_t>(1, who.maxhp * percent / 100);
    if (!isBoss(who)) return share;
    double strongest = ableOf(attacker)[Strength::Attack + classOf(attacker) * 2 + 1];
    return std::clamp<int64_t>(static_cast<int64_t>(strongest), 1, share);
}
// Once a second, as long as the poison lasts. Whoever dies of it may be gone at once.
void suffer(Living& who, int64_t by) {
    auto poison = who.states.find(Poisoned);
    if (!who.scene || who.hp <= 0 || poison == who.states.end()) return;
    auto found = who.scene->find<Living>(by);
    Living& attacker = found ? *found : who;
    who.scene->server.after(1000, who, by, suffer);
    hurt(who, poisonOf(who, poison->second.value, attacker), Hurt::Plain, attacker);
}

// Part of what he has done to somebody comes to him as life.
void drink(Living& who, int64_t life) {
    life = std::min(life, who.maxhp - who.hp);
    if (life > 0) hurt(who, -life, Hurt::Plain, who);
}

const OnWear changed(recount);
const OnCommand attributes(askAttributes, [](Role& role) { return FightValues::of(role.get<Player>().strength()); });
const OnDeed forgotten([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) role.get<Told>().strength.clear();
});
// What he was in when he left goes on, and some of it may have ended meanwhile.
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    const Player& player = role.get<Player>();
    if (deed != Deed::Returned || !player.scene) return;
    role.send(fightStatesChanged, statesOf(player));
    if (role.get<Combat>().isOn) role.send(valuesChanged, player.id, combatChanged, 1);
});

}  // namespace fighter

StatesOf statesOf(const Living& who) {
    StatesOf all{who.id, {}};
    for (const auto& [id, state] : who.states) {
        auto left = static_cast<int32_t>((state.until - who.scene->server.now() + 999) / 1000);
        all.states.push_back({id, state.value * 100, 0, state.value, left});
    }
    return all;
}

std::vector<double> grown(int32_t faction, int32_t level) {
    const Value& levels = table("title")["level"];
    const Value& property = levels[std::min(level, static_cast<int32_t>(levels.size()))]["property"];
    std::vector<double> all(Strength::count);
    for (int i = 0; i < static_cast<int>(property.size()); ++i) all[i] = property[i][std::clamp(faction, 1, 3) - 1].d();
    return all;
}

void addTo(std::vector<double>& all, const Value& more) {
    for (size_t i = 0; i < std::min(all.size(), more.size()); ++i) all[i] += more[static_cast<int>(i)].d();
}

void addSkills(std::vector<double>& all, const Value& ids, const Value& levels) {
    for (int i = 0; i < static_cast<int>(ids.size()); ++i)
        addTo(all, table("skill_prop")[ids[i].i()][levels[i].i() - 1]["property"]);
}

std::vector<double> Player::strength() const {
    std::vector<double> all = grown(role.record.faction, role.record.lvl), worn = role.get<Bag>().property();
    for (size_t i = 0; i < std::min(all.size(), worn.size()); ++i) all[i] += worn[i];
    for (auto give : OnStrength::all()) addTo(all, give(role));
    all[Strength::Life] *= 1 + all[Strength::MoreLife] / 10000;
    return all;
}

void Player::fall(Living& killer) {
    for (auto run : OnFall::all()) guarded("a fall", [&] { run(role, killer); });
}

std::vector<double> Monster::strength() const {
    std::vector<double> all(Strength::count);
    addTo(all, row["property"]);
    return all;
}

// Whatever he does may make him stronger, so nobody who gives strength has to tell. Who fails to hear of it keeps it
// from nobody else: one of them may have led him away.
void did(Role& role, Deed deed, int32_t what, int32_t count) {
    for (auto run : OnDeed::all()) guarded("a deed", [&] { run(role, deed, what, count); });
    recount(role);
}

void recount(Role& role) {
    std::vector<double> all = role.get<Player>().strength();
    PlayerRecord& record = role.record;
    record.maxhp = static_cast<int64_t>(all[Strength::Life]);
    record.maxmp = static_cast<int32_t>(all[Strength::Mana]);
    record.hp = std::min(record.hp, record.maxhp);
    record.mp = std::min(record.mp, record.maxmp);
    if (role.get<fighter::Told>().strength == all) return;
    role.get<fighter::Told>().strength = all;
    role.get<Player>().tell(valuesChanged, record.id, fighter::mostChanged, record.maxhp, record.maxmp,
                            record.maxNeiGongMP);
    role.send(valuesChanged, record.id, fighter::attributesChanged, FightValues::of(all));
    record.zhandou = ZhanDouLi::eqZhanli(std::vector<Value>(all.begin(), all.end()), record.faction);
    role.send(combatPowerChanged, record.zhandou);
    Team::show(role);
}

void strike(Living& attacker, Living& target, double power) {
    using namespace fighter;
    constexpr double heavier = 1.8;
    size_t job = classOf(attacker);
    const Able his = ableOf(attacker), theirs = ableOf(target);
    if (happens(toMiss(his, theirs))) return hurt(target, 0, Hurt::Dodged, attacker);
    if (happens(toBeSaved(theirs))) return hurt(target, 1, Hurt::Plain, attacker);
    size_t attack = Strength::Attack + job * 2, defence = job ? Strength::MagicDefence : Strength::Defence;
    bool isLucky = happens(toBeLucky(his));
    double damage = (isLucky ? his[attack + 1] : between(his[attack], his[attack + 1])) * power;
    double armour = between(theirs[defence], theirs[defence + 1]) * (1 + valueOf(target, Defended));
    damage = isBoss(attacker) ? ofBoss(damage, armour) : damage - armour / 2;
    damage *= (1 - valueOf(target, Shielded)) * (1 - valueOf(attacker, Weak)) *
              (1 + valueOf(attacker, Strong) + valueOf(attacker, Raging)) * shareOf(his, theirs);
    if (damage <= 1) return hurt(target, 1, Hurt::Plain, attacker);  // too weak to be heavy or lucky
    bool isHeavy = happens(toBeHeavy(his, theirs));
    Hurt how = isHeavy ? Hurt::Heavy : isLucky ? Hurt::Lucky : job ? Hurt::Magic : Hurt::Plain;
    int64_t before = target.hp;
    hurt(target, static_cast<int64_t>(damage * (isHeavy ? heavier : 1)), how, attacker);
    drink(attacker, static_cast<int64_t>(static_cast<double>(before - target.hp) * his[Strength::SoulDrain] / 10000));
}

void affect(Living& target, int32_t state, int32_t value, int seconds, const Living& by) {
    constexpr int64_t afterBlow = 500;  // milliseconds
    if (target.hp <= 0 || !target.scene) return;
    Server& server = target.scene->server;
    bool isNew = !target.states.count(state);
    auto& held = target.states[state];
    int64_t lasts = seconds * int64_t{1000};
    held = {value, server.now() + lasts};
    fighter::tellStates(target);
    if (isNew && state == fighter::Poisoned)  // its number and that of the blow would lie on one another
        server.after(afterBlow, target, by.id, fighter::suffer);
    server.after(lasts, target, state, [](Living& target, int32_t state) { endState(target, state); });
}

void endState(Living& who, int32_t state) {
    if (who.states.erase(state) && who.scene) fighter::tellStates(who);
}
void cure(Living& who) { endState(who, fighter::Poisoned); }

Maybe<Role> Damage::rivalOf(const Role& role) const {
    auto* player = attacker.as<Player>();
    return player && &player->role != &role ? &player->role : nullptr;
}

void hurt(Living& target, int64_t damage, Hurt how, Living& attacker) {
    if (target.hp <= 0 || !target.scene) return;
    Damage left{attacker, damage, how};
    Player* player = target.as<Player>();
    if (player)
        for (auto take : OnBlow::all())
            if (left.amount > 0) take(player->role, left);
    if (left.amount > 0) left.amount = target.guard(left.amount);
    if (left.amount >= 0 && &target != &attacker) {
        fighter::engage(target);
        fighter::engage(attacker);
    }
    if (auto master = attacker.master(); master && left.amount > 0)
        for (auto run : OnHurt::all())
            guarded("a blow", [&] { run(target, std::min(left.amount, target.hp), *master); });
    target.hp = std::clamp<int64_t>(target.hp - left.amount, 0, target.maxhp);
    if (!target.hp && &target != &attacker && fighter::isGreat(target)) left.how = Hurt::Killed;
    target.scene->sendNear(target, valuesChanged, target.id, fighter::lifeChanged, left.amount, target.hp, left.how,
                           attacker.id);
    if (left.amount > 0 && left.beside && target.hp)
        for (Role* one : {&player->role, &attacker.master()->role})
            one->send(valuesChanged, target.id, fighter::lifeChanged, int64_t{0}, target.hp, left.beside, attacker.id);
    if (!target.hp) target.fall(attacker);
    else if (left.amount >= 0) provoke(target, attacker);
}

}  // namespace demo
