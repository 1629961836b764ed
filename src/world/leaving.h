#pragma once
#include "base/Hook.h"
#include "base/order.h"
#include "base/Rows.h"

// The question that warns the player of what he would lose by leaving the current scene, such as a reward. Empty if he
// would lose nothing.
std::string lossHere();
// Carries out an order that takes the player out of the scene. If he would lose something, he is asked first. Commands
// to the server don't need this function: those that lead out of a scene are listed in leaving.cpp, and are always held
// back until the player agrees.
void leaveBy(const Order& way);

// A rule for scenes in which the player would lose something by leaving. The first function returns whether the player
// is in such a scene. The second one returns the question that he is asked before he leaves, which is empty if he would
// lose nothing at the moment:
//   const AtStake duels(MapUtil::isDuel, [] { return language(Texts::askToGiveUp); });
struct AtStake : ManyRows<AtStake, std::pair<bool (*)(), std::string (*)()>> {
    AtStake(bool (*isThere)(), std::string (*loss)()) : ManyRows({isThere, loss}) {}
};
// The question for all dungeons that have no AtStake row.
inline Hook<std::string()> lossOfDungeon{"lossOfDungeon"};
