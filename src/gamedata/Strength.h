#pragma once
#include <cstdint>

// What somebody is able to, by its place in each list of attributes that a table has ("property"). The names stand in
// text 101248.
struct Strength {
    enum Place : int32_t {
        Life,
        Mana,
        Attack,             // the least and the most, for each of the classes
        Defence = 8,        // the least and the most, against arms
        MagicDefence = 10,  // and against magic
        Hit = 12,
        Dodge,
        Heavy,  // blows
        Toughness,
        HeavyRate,
        Block,
        Thorns,
        Holy,
        Protection,
        Luck,
        MoreDamage,
        LessDamage,
        SoulDrain,
        Loot,
        LessFromHeroes,
        LifeDrain,
        Firmness,
        MoreExp,
        MoreCoins,
        InnerForce,
        MoreLife,
        MoreForce,
        count
    };
    // In hundredths of a per cent.
    static constexpr bool isShare(int32_t place) {
        return place == HeavyRate || place == Protection || (place >= MoreDamage && place <= LifeDrain) ||
               place == MoreExp || place == MoreCoins || place == MoreLife || place == MoreForce;
    }
};
