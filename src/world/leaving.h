#pragma once
#include "base/Hook.h"
#include "base/order.h"
#include "base/Rows.h"

// What he would lose by leaving the place where he is, in the words of the question. Nothing when it has nothing for
// him any more, or he can come back for nothing.
std::string lossHere();
// Carries out what leads out of here; as long as he'd lose something, when he agrees to that. Commands to the server
// that lead out ask by themselves, whoever sends them: leaving.cpp lists them.
void leaveBy(const Order& way);

// A kind of place, and what he loses there:
//   const AtStake duels(MapUtil::isDuel, [] { return language(Texts::askToGiveUp); });
struct AtStake : ManyRows<AtStake, std::pair<bool (*)(), std::string (*)()>> {
    AtStake(bool (*isThere)(), std::string (*loss)()) : ManyRows({isThere, loss}) {}
};
// In all other dungeons.
inline Hook<std::string()> lossOfDungeon{"lossOfDungeon"};
