#pragma once
#include <cstdint>

// The kinds of things in a scene. A Kind contains its Type in the upper bits.
struct AnKind {
    enum Type { T_THING = 1, T_EFFECT = 8, T_EXIT = 9 };
    enum Kind : int32_t {
        NPC = T_THING << 4 | 1,
        PET,
        USER,
        MOUNTS,
        MONSTER,
        PLAYER,  // the player's own character
        C_USER,  // this kind and the next two are created by the client, and the server doesn't know them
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

    // Whether a monster or an NPC is a boss, a special boss, a beast or a miner. `cid` is the id of its row in the
    // table "robot".
    static bool isBoss(int32_t cid);
    static bool isBoss3(int32_t cid);  // special bosses and miners, which aren't attacked automatically
    static bool isBoss14(int32_t cid);
    static bool isKanggong(int32_t cid);  // miners
    // Whether a player with so many points may fight this boss. `cid` is the id of its row in the table "robot".
    static bool xianmoCan(int32_t cid, int32_t points);
    // NPCs of this type are shown without their names.
    static bool notName(int32_t npcType) { return npcType == 376; }
};
