#pragma once
#include "base/Rows.h"
#include "combat/Hurteff.h"
#include "Thing.h"

struct StatesOf;

namespace demo {

using Hurt = Hurteff::Kind;  // how the client shows what somebody suffers

// What a class has at a level, without anything worn, by the places in Strength.
std::vector<double> grown(int32_t faction, int32_t level);
void addTo(std::vector<double>& all, const Value& more);  // what a table lists
// What skills add that work by themselves.
void addSkills(std::vector<double>& all, const Value& ids, const Value& levels);
// What else makes a character stronger, as the tables list attributes: an office, prestige.
struct OnStrength : ManyRows<OnStrength, const Value& (*)(Role& role)> {
    using ManyRows::ManyRows;
};
// What a blow is about to do to a character, and what comes between them: it may change all of that.
struct Damage {
    Living& attacker;
    int64_t amount;
    Hurt how;
    Hurt beside = Hurt::Silent;  // what both of them read besides the number

    Maybe<Role> rivalOf(const Role& role) const;  // the other player who strikes him
};
struct OnBlow : ManyRows<OnBlow, void (*)(Role& role, Damage& damage)> {
    using ManyRows::ManyRows;
};
// Whoever must know that a character was killed enters himself at the end of his file.
struct OnFall : ManyRows<OnFall, void (*)(Role& role, Living& killer)> {
    using ManyRows::ManyRows;
};
// Counts anew what a character has from his level, his class and his clothes, and tells his client.
void recount(Role& role);

// A blow reaches somebody, who may dodge it. With a power of 1 it is a plain one.
void strike(Living& attacker, Living& target, double power = 1);
// He loses life, or gets some when it is less than nothing. At 0 he dies.
void hurt(Living& target, int64_t damage, Hurt how, Living& attacker);
// He is in a state for some seconds: the table says what it is, and the value how strong.
void affect(Living& target, int32_t state, int32_t value, int seconds, const Living& by);
void endState(Living& who, int32_t state);  // also between two scenes
void cure(Living& who);                     // he is poisoned no more
StatesOf statesOf(const Living& who);       // as clients are told
// A monster that is struck strikes back.
void provoke(Living& target, const Living& attacker);

void face(Living& who, Cell target);
bool isFree(const Scene& scene, Cell cell);  // and nobody stands there
// A step towards a place, around whoever stands there; none when all ways are taken.
std::vector<Cell> stepTo(const Scene& scene, Cell from, Cell to);

}  // namespace demo
