#pragma once
#include "gamedata/DragVO.h"

// Combat power: how much attributes are worth to a class. The server knows the player's own; this is for comparing and
// for showing.
struct ZhanDouLi {
    // Life, attack and defence alone. Class 0 is the player's present one.
    static int32_t equipZhanDouLi(const Value& property, int32_t job = 0);
    // All attributes, by what the table "down_level" says that they are worth.
    static int32_t eqZhanli(const Value& property, int32_t job = 0, double factor = 1);
    static int32_t getEqVoValue(const EquipVO* equip) { return equip ? eqZhanli(equip->property, equip->job) : 0; }
};
