#pragma once
#include "base/Hook.h"
#include "base/Tell.h"

#include <cstdint>
#include <string>

// Whether the player can pay, and how prices are shown. The server decides; asking here first saves a request that it
// would refuse. For what he hasn't asked for he has nothing, see SpendsNothing, and isn't told either.
struct MoneyUtil {
    enum Currency : int32_t {
        AllMoney,
        Yuanbao,
        BoundYuanbao,
        Money = 4,
        JIFEN = 6,
        HanghuiMoney,
        Gongxian,
        EqJiFen = 16,
        LCjifen,
        XMJZ,
        SAIJIBI = 29,
        RONGYAOBI = 31,
        RONGLIANBI = 33,
    };
    // What isn't kept in the player's record. Features enter their own.
    static inline Hook<int64_t()> cityCoins{"cityCoins"};
    static inline Hook<int64_t()> bossScrolls{"bossScrolls"};
    static inline Hook<int64_t()> seasonCoins{"seasonCoins"};
    static inline Hook<int64_t()> honourCoins{"honourCoins"};
    static inline Hook<int64_t()> furnaceMoney{"furnaceMoney"};

    // Aloud he hears what he lacks, and with `quickBuy` where to get it. Currencies that are in no list of prices are
    // never enough.
    static bool haveMoenyByType(double amount, int32_t code, Tell tell, bool quickBuy = true, bool withVouchers = true);
    static bool haveAllMoney(double amount, Tell tell, bool quickBuy = true) {
        return haveMoenyByType(amount, AllMoney, tell, quickBuy);
    }
    static bool haveyb(double amount, Tell tell, bool withVouchers = true) {
        return haveMoenyByType(amount, Yuanbao, tell, true, withVouchers);
    }
    // Ingots without vouchers; offers to buy some.
    static bool haveNeedb(double amount);
    static bool haveBDyb(double amount, Tell tell, bool quickBuy = true);
    // What lists of costs and rewards show; not all currencies have a number there.
    static int64_t haveMoenyNum(int32_t code = AllMoney, bool withVouchers = true);

    // Skins, and the frame of the clip beside a price.
    static std::string getMoneyIcon(int32_t code = AllMoney);
    static std::string showMoneyIcon(int32_t code);
    static int32_t MoneyIconIndex(int32_t code);
    // "50元宝", or the name alone.
    static std::string getMoneyStr(double amount, int32_t code = AllMoney, bool withAmount = true);
    static std::string getMoneyTypeStr(double amount, int32_t code = AllMoney, bool withAmount = true);
    // Large amounts in short: from `threshold` on in ten thousands.
    static std::string getMoneyShowStr(double amount, double threshold = 1000000);

    static bool isOpenCZ();  // whether ingots are sold
    static void chongzhi(int32_t tab = 2);
};
