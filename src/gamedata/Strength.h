#pragma once
#include <cstdint>

// The attributes of characters and equipment. The tables contain lists of attributes in this order, in the column
// "property". The names of the attributes are in the text 101248.
struct Strength {
    enum Place : int32_t {
        Life,
        Mana,
        Attack,             // six numbers: the minimum and the maximum for each class
        Defence = 8,        // the minimum and the maximum against weapons
        MagicDefence = 10,  // the minimum and the maximum against magic
        Hit = 12,
        Dodge,
        Heavy,  // critical hits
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
    // Whether the attribute is a rate in hundredths of a percent.
    static constexpr bool isShare(int32_t place) {
        return place == HeavyRate || place == Protection || (place >= MoreDamage && place <= LifeDrain) ||
               place == MoreExp || place == MoreCoins || place == MoreLife || place == MoreForce;
    }
};
