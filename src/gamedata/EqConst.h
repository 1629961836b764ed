#pragma once
#include <cstdint>

// Parts of equipment, and the sets that they belong to.
struct EqConst {
    enum Part : int32_t {
        WEAPON = 1,
        CLOTHING = 2,
        MEDAL = 10,
        SHIZ = 13,
        WING = 14,
        HUDUN = 24,
        MOUNT_SHIZ = 51,
        MOUNT = 52,
        DOULI = 62,
        WING_SHIZ = 99  // an outfit for wings, on somebody whom one looks at
    };

    static bool isBasePart(int32_t part) { return part == 10 || part > 11; }
    static bool isOldBasePart(int32_t part) { return part == 10 || in(part, 12, 19) || in(part, 53, 62); }
    static bool isShenZhuang(int32_t part) { return in(part, 20, 30) || part == DOULI; }
    static bool isHunZhuang(int32_t part) { return in(part, 31, 40); }
    static bool isrongyao(int32_t part) { return in(part, 41, 50); }
    static bool isWingPart(int32_t part) { return in(part, 54, 61); }
    static bool isMaJuPart(int32_t part) { return in(part, 63, 70); }
    static bool islunhui(int32_t part) { return in(part, 71, 76); }
    // Whether it may be taken off.
    static bool canXieXia(int32_t part) { return part != 53 && part != 10 && !in(part, 12, 19); }

    // Gear of mounts, by the type of the item.
    static bool isMajuType(int32_t type) { return in(type, 16, 23); }

private:
    static bool in(int32_t number, int32_t first, int32_t last) { return number >= first && number <= last; }
};
