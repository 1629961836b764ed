#pragma once
#include <cstdint>

// Every slot that can hold an item has a number. These are the first ones of the containers; their slots begin one
// behind it.
struct SequenceUtil {
    enum Container : int32_t {
        sBody = 10000,  // worn with the first class, the second and the third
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
        sSangShiBody = 40000,  // in the battleground of survival
        sSangShiBag = 50000,
        sTrading = 60000,
        sOtherTrading = 65000,
        YuanBag = 90000,
        furnace = 120000,  // what is chosen to be smelted, and what is left of the bag then
        furnaceBag = 220000,
        shcCangku = 500000,
    };
    static constexpr int32_t funSeqArr[] = {sBody, sBody1, sBody2};

    static int32_t GetType(int32_t seq) { return seq / 1000 * 1000; }
    static bool Check(int32_t seq, int32_t container, int32_t range = 5000) {
        return seq >= container && seq < container + range;
    }
    static bool isBodySeq(int32_t seq) { return seq >= sBody && seq < sBody2 + 100; }
    static int32_t getBodySeq(int32_t part) { return sBody + part; }
};
