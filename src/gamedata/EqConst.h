#pragma once
#include <cstdint>

// The parts of the body on which equipment is worn. The number of a part also tells to which system of equipment it
// belongs.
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
        WING_SHIZ = 99  // an outfit that changes the look of wings. Only used when the player views another player
    };

    // A player with several classes has separate equipment for each class on parts 1 to 9 and 11. All other parts are
    // common to his classes.
    static bool isBasePart(int32_t part) { return part == 10 || part > 11; }
    static bool isOldBasePart(int32_t part) { return part == 10 || in(part, 12, 19) || in(part, 53, 62); }
    static bool isShenZhuang(int32_t part) { return in(part, 20, 30) || part == DOULI; }  // divine outfit
    static bool isHunZhuang(int32_t part) { return in(part, 31, 40); }                    // soul equipment
    static bool isrongyao(int32_t part) { return in(part, 41, 50); }                      // equipment of honour
    static bool isWingPart(int32_t part) { return in(part, 54, 61); }                     // feathers of the wings
    static bool isMaJuPart(int32_t part) { return in(part, 63, 70); }                     // gear of the mount
    static bool islunhui(int32_t part) { return in(part, 71, 76); }                       // equipment of reincarnation
    // Whether the player can take off the equipment on this part of the body.
    static bool canXieXia(int32_t part) { return part != 53 && part != 10 && !in(part, 12, 19); }

    // Whether an item of this type is gear for the mount.
    static bool isMajuType(int32_t type) { return in(type, 16, 23); }

private:
    static bool in(int32_t number, int32_t first, int32_t last) { return number >= first && number <= last; }
};
