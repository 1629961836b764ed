#pragma once
#include <cstdint>

// What kind of thing stands in the scene. The group is in the upper bits.
struct AnKind {
    enum Type { T_THING = 1, T_EFFECT = 8, T_EXIT = 9 };
    enum Kind : int32_t {
        NPC = T_THING << 4 | 1,
        PET,
        USER,
        MOUNTS,
        MONSTER,
        PLAYER,  // the player's own figure
        C_USER,  // these three are made by the client
        C_MONSTER,
        C_PET,
        PRODUCE,
        TOOL,
        FAC_FLAG,
        DART,
        HUOQIANG,
        GOUHUO,
        CHEST,
        SHIBEI = (T_THING << 4) + 20,
        EFFECT = T_EFFECT << 4 | 1,
        SIGN,
        ANQUAN,
        EXIT = T_EXIT << 4 | 1,
    };
    static Type getType(Kind kind) { return static_cast<Type>(kind >> 4); }

    // By the rows of monsters and NPCs.
    static bool isBoss(int32_t cid);
    static bool isBoss3(int32_t cid);  // nobody aims at these by himself
    static bool isBoss14(int32_t cid);
    static bool isKanggong(int32_t cid);
    // Whether the player has the points that it takes to fight it.
    static bool xianmoCan(int32_t cid, int32_t points);
    static bool notName(int32_t npcType) { return npcType == 376; }
};
