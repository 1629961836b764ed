#pragma once
#include <cstdint>

// The numbers of all slots that can contain an item of the player. Each container, such as the bag, has a range of
// numbers: the bag is 20000, and its slots are 20001, 20002 and so on. In the code such a number is called `seq`.
struct SequenceUtil {
    enum Container : int32_t {
        // The equipment that the player wears with his first, second and third class. The slot is the number of the
        // part.
        sBody = 10000,
        sBody1 = 10100,
        sBody2 = 10200,
        sZhenbao = 11000,
        hunshi = 12000,
        nyBody = 13000,
        nybaoshi = 14000,
        tejie = 15000,
        shizhuang = 16000,
        YuanXQ = 17000,
        sBag = 20000,
        hunshicang = 21000,
        sLinShiBag = 22000,
        sCangKu = 30000,
        sbaozang = 39000,
        sSangShiBody = 40000,  // the separate equipment in the zombies' siege, and the bag there
        sSangShiBag = 50000,
        sTrading = 60000,
        sOtherTrading = 65000,
        YuanBag = 90000,
        // While the player chooses items to smelt: the chosen ones, and the others in the bag. The server doesn't know
        // these.
        furnace = 120000,
        furnaceBag = 220000,
        shcCangku = 500000,
    };
    static constexpr int32_t funSeqArr[] = {sBody, sBody1, sBody2};

    // The container of a slot.
    static int32_t GetType(int32_t seq) { return seq / 1000 * 1000; }
    // Whether a slot belongs to a container with up to `range` slots.
    static bool Check(int32_t seq, int32_t container, int32_t range = 5000) {
        return seq >= container && seq < container + range;
    }
    // Whether it is a slot for equipment that the player wears, with any of his classes.
    static bool isBodySeq(int32_t seq) { return seq >= sBody && seq < sBody2 + 100; }
    static int32_t getBodySeq(int32_t part) { return sBody + part; }
};
