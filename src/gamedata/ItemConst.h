#pragma once
#include <cstdint>
#include <string>

// The kinds of ids, and the ids of some special items. The first digits of an id tell whether it is an item, a skill, a
// monster or something else.
struct ItemConst {
    enum Type : int32_t {
        EQUIP = 1,
        PROPS,
        GEM,
        SKILL,
        MONSTER,
        MOUNTS,
        PET,
        NPC,
        DIAOXIANG,
        AnimalSkill = 491,
        Produce = 509,
    };
    // The Type of an id: its first digit, or its first three digits for AnimalSkill and Produce.
    static int32_t getItemtype(int32_t cid);
    static bool isType(int32_t cid, int32_t type) { return getItemtype(cid) == type; }
    // Some columns contain either the id of an item or a small number that stands for a currency. This tells whether it
    // is the id of an item.
    static bool isItem(int32_t code) { return code > 200000000; }
    static bool isProduce(int32_t cid) { return isType(cid, Produce); }
    static bool isChest(int32_t id) { return id == 21; }
    static bool isGouhuo(int32_t id) { return id == 17 || id == 18; }

    enum Cid : int32_t {
        Gaiming = 210200075,
        Fubenjuan = 210200102,
        hanghuizijin = 210200140,
        hanghuizijin1 = 210200360,
        hanghuigongxian = 210200141,
        CHUANSONG_CID = 210200010,
        RandomCS_CID = 210200011,
        WanNianXueShuangBao_CID = 210200004,
        YBjuan = 210210576,  // a voucher for an ingot
        shenCiFu = 250300003,
        YaoQianshu = 210210578,
    };
    static constexpr int32_t BAOSHIID[] = {210201597, 210201598, 210201599, 210201600, 210201601};
    // The numbers of the pictures that the bag shows in slots which the player hasn't unlocked yet.
    enum Cell : int32_t { LOCK = 1000, KAI, TQ, TEQUAN = 2000, VIP = 3000 };

    // Returns the name of a privilege that players can buy. The first privilege has the index 0.
    static std::string TeQuanName(size_t index);
};
