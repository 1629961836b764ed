#pragma once
#include "base/Rows.h"
#include "combat/Hurteff.h"
#include "Thing.h"

struct StatesOf;

namespace demo {

using Hurt = Hurteff::Kind;  // how the client shows the lost life: as a plain, critical or missed blow and so on

// The attributes of a class at a level, without equipment. The indexes are those of Strength.
std::vector<double> grown(int32_t faction, int32_t level);
void addTo(std::vector<double>& sum, const Value& attributes);  // adds attributes from a table
// Adds the attributes of passive skills. `ids` and `levels` have the same order.
void addSkills(std::vector<double>& sum, const Value& ids, const Value& levels);
// Further attributes of a character, for example from an office or from prestige. The functions return them as tables
// list them.
struct OnStrength : ManyRows<OnStrength, const Value& (*)(Role& role)> {
    using ManyRows::ManyRows;
};
// A blow that is about to hit a character. The functions in OnBlow can change it before he loses life.
struct Damage {
    Living& attacker;
    int64_t amount;
    Hurt how;
    // A second text that both players see above the target, besides the lost life. Silent for none.
    Hurt beside = Hurt::Silent;

    // The attacking player. Null if a monster attacks, or the player himself.
    Maybe<Role> rivalOf(const Role& role) const;
};
// Called before a character loses life. The functions reduce the damage, for example because of a shield.
struct OnBlow : ManyRows<OnBlow, void (*)(Role& role, Damage& damage)> {
    using ManyRows::ManyRows;
};
// Called when a character was killed. A feature that depends on it registers a function.
struct OnFall : ManyRows<OnFall, void (*)(Role& role, Living& killer)> {
    using ManyRows::ManyRows;
};
// Computes the attributes of a character again and sends them to his client if they have changed.
void recount(Role& role);

// Carries out a blow, which the target may dodge. `power` is a factor for the damage: 1 for a plain blow, more for a
// skill.
void strike(Living& attacker, Living& target, double power = 1);
// Reduces the life of the target. A negative `damage` heals it. It dies when its life is 0.
void hurt(Living& target, int64_t damage, Hurt how, Living& attacker);
// Puts the target into a state such as poisoned, for some seconds. `state` is its row in the table of states, and
// `value` its strength in percent.
void affect(Living& target, int32_t state, int32_t value, int seconds, const Living& attacker);
void endState(Living& target, int32_t state);
void cure(Living& target);                // ends a poisoning
StatesOf statesOf(const Living& target);  // the states as they are sent to clients
// Lets a monster fight back against its attacker.
void provoke(Living& target, const Living& attacker);

void face(Living& fighter, Cell target);     // turns the fighter to this cell
bool isFree(const Scene& scene, Cell cell);  // it can be walked on, and nobody stands there
// A path of one cell towards `to`, around others who stand in the way. Empty if there is no way.
std::vector<Cell> stepTo(const Scene& scene, Cell from, Cell to);

}  // namespace demo
