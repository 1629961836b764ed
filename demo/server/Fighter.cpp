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

// The kinds of values in the message valuesChanged.
constexpr int32_t lifeChanged = 1, maximaChanged = 8, attributesChanged = 9, combatChanged = 11;

// The index of the class as which somebody fights: 0 to 2.
size_t classIndexOf(const Living& fighter) { return static_cast<size_t>(std::clamp(fighter.job(), 1, 3) - 1); }

// The states that have an effect on a fight, by their rows in the table.
enum State : int32_t { Defended = 9, Strong = 11, Poisoned = 14, Raging = 45, Weak = 52, Shielded = 60 };

// The strength of a state as a share, such as 0.2 for 20 %. 0 if the fighter isn't in this state.
double shareOfState(const Living& fighter, int32_t state) {
    auto found = fighter.states.find(state);
    return found == fighter.states.end() ? 0 : found->second.value / 100.;
}

void tellStates(const Living& fighter) { fighter.scene->sendNear(fighter, fightStatesChanged, statesOf(fighter)); }

// A player who attacks or is attacked is in combat until five seconds after the last blow. The client shows it.
struct Combat {
    static constexpr bool passes = true;
    bool isOn = false;
};
void setCombat(Role& role, bool isOn) {
    Combat& combat = role.get<Combat>();
    if (combat.isOn == isOn) return;
    combat.isOn = isOn;
    role.get<Player>().tell(valuesChanged, role.record.id, combatChanged, int32_t{isOn});
}
void beginCombat(Living& fighter) {
    constexpr int64_t milliseconds = 5000;
    Player* player = fighter.as<Player>();
    if (!player) return;
    setCombat(player->role, true);
    player->role.server.after(milliseconds, player->role, [](Role& role) { setCombat(role, false); });
}

double randomBetween(double least, double most) { return least + chance() * std::max(0., most - least); }
// A random decision that is true with this probability.
bool happens(double probability) { return probability > 0 && chance() < probability; }

// The attributes that were sent to the player's client last.
struct SentAttributes {
    static constexpr bool passes = true;
    std::vector<double> strength;
};

// The attributes with which somebody fights. For a player these are the ones that his client shows. They are computed
// again after everything that he does, so a blow needn't do that.
using Attributes = std::vector<double>;
Attributes attributesOf(Living& fighter) {
    auto* player = fighter.as<Player>();
    Attributes attributes = player ? player->role.get<SentAttributes>().strength : fighter.strength();
    attributes.resize(Strength::count);  // the tables don't list all attributes for carts
    return attributes;
}

// The probabilities of a missed, critical, weakened or lucky blow. Attributes such as dodging and hitting work against
// each other, and one point changes the probability by a thousandth. Each probability has a limit, so that nobody
// becomes invulnerable.
double missProbability(const Attributes& attacker, const Attributes& target) {
    return std::clamp(.04 + (target[Strength::Dodge] - attacker[Strength::Hit]) / 1000, 0., .3);
}
double criticalProbability(const Attributes& attacker, const Attributes& target) {
    double points = attacker[Strength::Heavy] - target[Strength::Toughness];
    return std::clamp(.1 + points / 1000 + attacker[Strength::HeavyRate] / 10000, 0., .6);
}
// Returns the probability that the target's protection reduces the damage of a blow to one point of life.
double protectionProbability(const Attributes& target) { return std::min(target[Strength::Protection] / 10000, .2); }
// A lucky blow has the highest damage that the attacker can do. With 9 points of luck all blows are lucky.
double luckProbability(const Attributes& attacker) {
    constexpr double always = 9;
    return attacker[Strength::Luck] / always;
}
// The factor from attributes that raise or lower all damage by a percentage.
double damageFactor(const Attributes& attacker, const Attributes& target) {
    double more = attacker[Strength::MoreDamage] / 10000, less = target[Strength::LessDamage] / 10000;
    return (1 + more) * (1 - std::min(less, .5));
}

// The two fighters of a blow, with their attributes.
struct Opponents {
    Living &attacker, &target;
    const Attributes attackers = attributesOf(attacker), targets = attributesOf(target);
};

bool isBoss(Living& fighter) {
    auto* monster = fighter.as<Monster>();
    return monster && monster->row.i("boss");
}
// The client shows the last blow against a boss or a player in large digits. For common monsters, many of which die at
// the same time, the digits would cover each other.
bool isLastBlowShown(Living& target) { return isBoss(target) || target.as<Player>(); }

// The damage of a boss's blow after the target's armour. Half of the armour is subtracted. If the armour is higher than
// the blow, the damage gets smaller and smaller but never reaches 0, so that a boss is a danger for everybody.
double bossDamage(double blow, double armour) {
    if (armour <= blow) return blow - armour / 2;
    return blow * blow / (blow + armour);
}

// The life that poison takes each second: a percentage of the target's maximum. A boss loses at most as much as by the
// attacker's strongest blow, because he has much more life than a player.
int64_t poisonDamage(Living& target, int32_t percent, Living& attacker) {
    int64_t share = std::max<int64_t>(1, target.maxhp * percent / 100);
    if (!isBoss(target)) return share;
    size_t highestAttack = Strength::Attack + classIndexOf(attacker) * 2 + 1;
    double strongestBlow = attributesOf(attacker)[highestAttack];
    return std::clamp<int64_t>(static_cast<int64_t>(strongestBlow), 1, share);
}
// Takes life from a poisoned target, and runs again after a second until the poisoning ends. The timer is set first,
// because the target may be removed from the scene when it dies.
void sufferPoison(Living& target, int64_t attackerId) {
    auto poison = target.states.find(Poisoned);
    if (!target.scene || target.hp <= 0 || poison == target.states.end()) return;
    auto found = target.scene->find<Living>(attackerId);
    Living& attacker = found ? *found : target;  // the attacker may have left
    target.scene->server.after(1000, target, attackerId, sufferPoison);
    hurt(target, poisonDamage(target, poison->second.value, attacker), Hurt::Plain, attacker);
}

// Heals an attacker whose blows drain life.
void heal(Living& attacker, int64_t life) {
    life = std::min(life, attacker.maxhp - attacker.hp);
    if (life > 0) hurt(attacker, -life, Hurt::Plain, attacker);
}

// The damage of a blow, after the target's armour and with the states of both fighters. `power` is a factor for the
// attack. A lucky blow has the highest possible attack.
double damageOf(const Opponents& opponents, double power, bool isLucky) {
    const auto& [attacker, target, attackers, targets] = opponents;
    size_t classIndex = classIndexOf(attacker);  // 0 fights with weapons, the others with magic
    size_t attack = Strength::Attack + classIndex * 2;
    size_t defence = classIndex ? Strength::MagicDefence : Strength::Defence;
    double blow = isLucky ? attackers[attack + 1] : randomBetween(attackers[attack], attackers[attack + 1]);
    blow *= power;
    double armour = randomBetween(targets[defence], targets[defence + 1]) * (1 + shareOfState(target, Defended));
    double damage = isBoss(attacker) ? bossDamage(blow, armour) : blow - armour / 2;
    double less = (1 - shareOfState(target, Shielded)) * (1 - shareOfState(attacker, Weak));
    double more = 1 + shareOfState(attacker, Strong) + shareOfState(attacker, Raging);
    return damage * (less * more * damageFactor(attackers, targets));
}

// Lets shields and other features reduce the damage of a blow, and returns what is left of it.
Damage reduced(Living& target, Damage damage) {
    if (Player* player = target.as<Player>())
        for (auto reduce : OnBlow::all())
            if (damage.amount > 0) reduce(player->role, damage);
    if (damage.amount > 0) damage.amount = target.guard(damage.amount);
    return damage;
}

// Tells the functions in OnHurt how much life the target loses because of a player.
void countDamage(Living& target, int64_t damage, Living& attacker) {
    auto player = attacker.master();
    if (!player || damage <= 0) return;
    for (auto count : OnHurt::all()) guarded("a blow", [&] { count(target, std::min(damage, target.hp), *player); });
}

const OnWear changed(recount);
const OnCommand attributes(askAttributes, [](Role& role) { return FightValues::of(role.get<Player>().strength()); });
// A client that connects again doesn't know the attributes, so the next recount() sends them.
const OnDeed forgotten([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) role.get<SentAttributes>().strength.clear();
});
// Sends the states in which the player was when he lost his connection. Some of them may have ended meanwhile.
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    const Player& player = role.get<Player>();
    if (deed != Deed::Returned || !player.scene) return;
    role.send(fightStatesChanged, statesOf(player));
    if (role.get<Combat>().isOn) role.send(valuesChanged, player.id, combatChanged, 1);
});

}  // namespace fighter

StatesOf statesOf(const Living& target) {
    StatesOf sent{target.id, {}};
    for (const auto& [id, state] : target.states) {
        int64_t millisecondsLeft = state.until - target.scene->server.now();
        auto secondsLeft = static_cast<int32_t>((millisecondsLeft + 999) / 1000);
        sent.states.push_back({id, state.value * 100, 0, state.value, secondsLeft});
    }
    return sent;
}

std::vector<double> grown(int32_t faction, int32_t level) {
    const Value& levels = table("title")["level"];
    const Value& values = levels[std::min(level, static_cast<int32_t>(levels.size()))]["property"];
    int32_t classIndex = std::clamp(faction, 1, 3) - 1;
    std::vector<double> attributes(Strength::count);
    for (int i = 0; i < static_cast<int>(values.size()); ++i) attributes[i] = values[i][classIndex].d();
    return attributes;
}

void addTo(std::vector<double>& sum, const Value& attributes) {
    for (size_t i = 0; i < std::min(sum.size(), attributes.size()); ++i) sum[i] += attributes[static_cast<int>(i)].d();
}

void addSkills(std::vector<double>& sum, const Value& ids, const Value& levels) {
    for (int i = 0; i < static_cast<int>(ids.size()); ++i)
        addTo(sum, table("skill_prop")[ids[i].i()][levels[i].i() - 1]["property"]);
}

std::vector<double> Player::strength() const {
    std::vector<double> sum = grown(role.record.faction, role.record.lvl);
    std::vector<double> ofEquipment = role.get<Bag>().property();
    for (size_t i = 0; i < std::min(sum.size(), ofEquipment.size()); ++i) sum[i] += ofEquipment[i];
    for (auto furtherAttributes : OnStrength::all()) addTo(sum, furtherAttributes(role));
    sum[Strength::Life] *= 1 + sum[Strength::MoreLife] / 10000;
    return sum;
}

void Player::fall(Living& killer) {
    for (auto run : OnFall::all()) guarded("a fall", [&] { run(role, killer); });
}

std::vector<double> Monster::strength() const {
    std::vector<double> attributes(Strength::count);
    addTo(attributes, row["property"]);
    return attributes;
}

// Each deed may change the player's attributes, so they are computed again here, and features needn't do it. An
// exception in one function doesn't keep the others from being called.
void did(Role& role, Deed deed, int32_t what, int32_t count) {
    for (auto run : OnDeed::all()) guarded("a deed", [&] { run(role, deed, what, count); });
    recount(role);
}

// Computes the attributes of a character again, and sends them to the clients if they have changed.
void recount(Role& role) {
    std::vector<double> attributes = role.get<Player>().strength();
    PlayerRecord& record = role.record;
    record.maxhp = static_cast<int64_t>(attributes[Strength::Life]);
    record.maxmp = static_cast<int32_t>(attributes[Strength::Mana]);
    record.hp = std::min(record.hp, record.maxhp);
    record.mp = std::min(record.mp, record.maxmp);
    std::vector<double>& sent = role.get<fighter::SentAttributes>().strength;
    if (sent == attributes) return;
    sent = attributes;
    role.get<Player>().tell(valuesChanged, record.id, fighter::maximaChanged, record.maxhp, record.maxmp,
                            record.maxNeiGongMP);
    role.send(valuesChanged, record.id, fighter::attributesChanged, FightValues::of(attributes));
    std::vector<Value> values(attributes.begin(), attributes.end());
    record.zhandou = ZhanDouLi::eqZhanli(values, record.faction);  // the combat power
    role.send(combatPowerChanged, record.zhandou);
    Team::show(role);  // the list of his team shows his life
}

// Carries out a blow. Chance decides whether it misses, is lucky or is critical.
void strike(Living& attacker, Living& target, double power) {
    using namespace fighter;
    constexpr double criticalFactor = 1.8;
    const Opponents opponents{attacker, target};
    const Attributes &attackers = opponents.attackers, &targets = opponents.targets;
    if (happens(missProbability(attackers, targets))) return hurt(target, 0, Hurt::Dodged, attacker);
    if (happens(protectionProbability(targets))) return hurt(target, 1, Hurt::Plain, attacker);
    bool isLucky = happens(luckProbability(attackers));
    double damage = damageOf(opponents, power, isLucky);
    if (damage <= 1) return hurt(target, 1, Hurt::Plain, attacker);  // such a weak blow can't be critical
    bool isCritical = happens(criticalProbability(attackers, targets));
    if (isCritical) damage *= criticalFactor;
    Hurt how = classIndexOf(attacker) ? Hurt::Magic : Hurt::Plain;
    if (isLucky) how = Hurt::Lucky;
    if (isCritical) how = Hurt::Heavy;
    int64_t lifeBefore = target.hp;
    hurt(target, static_cast<int64_t>(damage), how, attacker);
    double lostLife = static_cast<double>(lifeBefore - target.hp);
    heal(attacker, static_cast<int64_t>(lostLife * attackers[Strength::SoulDrain] / 10000));
}

void affect(Living& target, int32_t state, int32_t value, int seconds, const Living& attacker) {
    constexpr int64_t untilPoison = 500;  // milliseconds
    if (target.hp <= 0 || !target.scene) return;
    Server& server = target.scene->server;
    bool isNew = !target.states.count(state);
    int64_t duration = int64_t{seconds} * 1000;
    target.states[state] = {value, server.now() + duration};
    fighter::tellStates(target);
    // The poison begins a moment after the blow, because the client would show both numbers at the same place.
    if (isNew && state == fighter::Poisoned) server.after(untilPoison, target, attacker.id, fighter::sufferPoison);
    server.after(duration, target, state, [](Living& target, int32_t state) { endState(target, state); });
}

void endState(Living& target, int32_t state) {
    bool wasInState = target.states.erase(state) > 0;
    if (wasInState && target.scene) fighter::tellStates(target);  // a player between two scenes has none
}
void cure(Living& target) { endState(target, fighter::Poisoned); }

Maybe<Role> Damage::rivalOf(const Role& role) const {
    auto* player = attacker.as<Player>();
    bool isOther = player && &player->role != &role;
    return isOther ? &player->role : nullptr;
}

// Takes life from the target, or heals it if `damage` is negative, and shows this to all players near it.
void hurt(Living& target, int64_t damage, Hurt how, Living& attacker) {
    if (target.hp <= 0 || !target.scene) return;
    using fighter::lifeChanged;
    Damage blow = fighter::reduced(target, {attacker, damage, how});
    bool isByOther = &target != &attacker;
    if (blow.amount >= 0 && isByOther) {
        fighter::beginCombat(target);
        fighter::beginCombat(attacker);
    }
    fighter::countDamage(target, blow.amount, attacker);
    target.hp = std::clamp<int64_t>(target.hp - blow.amount, 0, target.maxhp);
    if (!target.hp && isByOther && fighter::isLastBlowShown(target)) blow.how = Hurt::Killed;
    target.scene->sendNear(target, valuesChanged, target.id, lifeChanged, blow.amount, target.hp, blow.how,
                           attacker.id);
    // Shows both players the additional text `beside`, if the blow has one. Only fights between two players have such
    // texts, so the target is a player, and the attacker is a player or belongs to one.
    if (blow.amount > 0 && blow.beside && target.hp)
        for (Role* role : {&target.as<Player>()->role, &attacker.master()->role})
            role->send(valuesChanged, target.id, lifeChanged, int64_t{0}, target.hp, blow.beside, attacker.id);
    if (!target.hp) target.fall(attacker);
    else if (blow.amount >= 0) provoke(target, attacker);
}

}  // namespace demo
