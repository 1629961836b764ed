#pragma once
#include "base/Rows.h"
#include "gamedata/DragVO.h"

// Calculates combat power: a single number that says how strong a list of attributes makes a character. The server
// calculates that of the player himself. The client only needs these functions to compare equipment and to show parts
// of the power.
struct ZhanDouLi {
    // The sum of the attributes, each multiplied by its weight in the table "down_level". `job` is the class; 0 for the
    // player's present one. `factor` raises all attributes but life and mana.
    static int32_t eqZhanli(const Value& property, int32_t job = 0, double factor = 1);
    static int32_t getEqVoValue(const EquipVO* equip) { return equip ? eqZhanli(equip->property, equip->job) : 0; }
    // Returns a simpler estimate of the power, which only considers life, attack and defence. `job` is the class; 0 for
    // the player's present one.
    static int32_t equipZhanDouLi(const Value& property, int32_t job = 0);
    // The sources of the player's combat power, such as his wings. Scripts and windows use these numbers.
    // getZhanLiBytype() returns the power that comes from one source.
    enum Source {
        Level,
        Stars,
        Enhancement = 6,
        Wings,
        Trinket,
        Kernels,
        Gems,
        Medal,
        Rank,
        Prestige,
        Talents = 15,
        Rings,
        Equipment,
        Rebirth
    };
    static int32_t getZhanLiBytype(int32_t source);
};

// Registers a source whose power is calculated by a feature. The feature's own file contains it:
//   const PowerSource gems(ZhanDouLi::Gems, [] { return ...; });
struct PowerSource : Rows<PowerSource, int32_t, int32_t (*)()> {
    using Rows::Rows;
};
