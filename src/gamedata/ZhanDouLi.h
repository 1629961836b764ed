#pragma once
#include "base/Rows.h"
#include "gamedata/DragVO.h"

// Combat power: how much attributes are worth to a class. The server knows the player's own; this is for comparing and
// for showing.
struct ZhanDouLi {
    // By what the table "down_level" says that attributes are worth. Class 0 is the player's present one.
    static int32_t eqZhanli(const Value& property, int32_t job = 0, double factor = 1);
    static int32_t getEqVoValue(const EquipVO* equip) { return equip ? eqZhanli(equip->property, equip->job) : 0; }
    // By the same weights for everybody: life, the attack of the class, and both defences.
    static int32_t equipZhanDouLi(const Value& property, int32_t job = 0);
    // What one source of the player's own power brings. Screens know the sources by these numbers.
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

// A source of which only a feature knows. It says so in its own file:
//   const PowerSource gems(ZhanDouLi::Gems, [] { return ...; });
struct PowerSource : Rows<PowerSource, int32_t, int32_t (*)()> {
    using Rows::Rows;
};
