#pragma once
#include "base/Hook.h"
#include "base/Tell.h"

#include <cstdint>
#include <string>

// Checks whether the player has enough money, and formats prices. The server checks the price again, but the client
// doesn't even send a command that the server would refuse. While the game acts without a tap of the player (see
// SpendsNothing), all functions that check a price behave as if he had no money, and he isn't told.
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
    // Currencies that aren't in the player's record. The feature that knows the amount implements the hook.
    static inline Hook<int64_t()> cityCoins{"cityCoins"};
    static inline Hook<int64_t()> bossScrolls{"bossScrolls"};
    static inline Hook<int64_t()> seasonCoins{"seasonCoins"};
    static inline Hook<int64_t()> honourCoins{"honourCoins"};
    static inline Hook<int64_t()> furnaceMoney{"furnaceMoney"};

    // Whether the player has this amount of a currency. With Aloud he is told when he hasn't, and with `quickBuy` a
    // window also shows where he can get more. `withVouchers` counts vouchers for ingots as ingots. For an unknown
    // currency the result is false.
    static bool haveMoenyByType(double amount, int32_t code, Tell tell, bool quickBuy = true, bool withVouchers = true);
    static bool haveAllMoney(double amount, Tell tell, bool quickBuy = true) {
        return haveMoenyByType(amount, AllMoney, tell, quickBuy);
    }
    static bool haveyb(double amount, Tell tell, bool withVouchers = true) {
        return haveMoenyByType(amount, Yuanbao, tell, true, withVouchers);
    }
    // Whether the player has this number of ingots, without vouchers. If he has too few, he is offered to buy some.
    static bool haveNeedb(double amount);
    // Whether the player has this number of bound ingots. With Aloud he is told when he hasn't, and with `quickBuy` a
    // window also shows where he can get more.
    static bool haveBDyb(double amount, Tell tell, bool quickBuy = true);
    // The player's amount of a currency, for lists of prices and rewards. 0 for currencies that aren't shown there.
    static int64_t haveMoenyNum(int32_t code = AllMoney, bool withVouchers = true);

    // The icon of a currency: as a picture, and as the index of a frame in a clip that contains all icons.
    static std::string getMoneyIcon(int32_t code = AllMoney);
    static std::string showMoneyIcon(int32_t code);
    static int32_t MoneyIconIndex(int32_t code);
    // The amount and the name of the currency, such as "50元宝". Without `withAmount` only the name.
    static std::string getMoneyStr(double amount, int32_t code = AllMoney, bool withAmount = true);
    static std::string getMoneyTypeStr(double amount, int32_t code = AllMoney, bool withAmount = true);
    // An amount as text. From `threshold` on it is shortened to ten thousands: "120万" for 1200000.
    static std::string getMoneyShowStr(double amount, double threshold = 1000000);

    // Whether players can buy ingots for real money at present.
    static bool isOpenCZ();
    // Opens the window for buying ingots.
    static void chongzhi(int32_t tab = 2);
};
