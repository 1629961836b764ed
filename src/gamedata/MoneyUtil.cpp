/*
 * Compares prices with what the player owns, and turns amounts and currency codes into text and
 * icons. haveMoenyByType() finds the currency in `prices`, reads its balance there, and takes the
 * message and the window for a player with too little from the same entry. haveNeedb() and
 * haveBDyb() read their balance directly, but share covers() and the silence while SpendsNothing
 * holds. The setting of the operators decides whether the player is offered ingots or only gets a
 * message.
 */
#include "gamedata/MoneyUtil.h"

#include "base/number.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "script/SpendsNothing.h"

namespace {

// A currency that a price can have.
struct Price {
    int32_t code;
    int64_t (*balance)();   // the player's amount
    std::string (*lack)();  // the message for a player who has too little
    const char* more = "";  // the key of the window that shows where he can get more; "" for none
};

// Whether `balance` is enough for a price. While SpendsNothing holds, only a price of 0 can be paid.
bool covers(int64_t balance, double price) {
    int64_t spendable = SpendsNothing::all ? 0 : balance;
    // The comparison uses doubles, so a fraction in the price counts: 10 coins don't cover 10.5.
    return static_cast<double>(spendable) >= price;
}

int64_t coins() { return myself().gift; }
// Each voucher that the player holds counts as one ingot.
int64_t vouchers() { return heldOf(ItemConst::YBjuan); }
// Makes a plain function out of a text id, so that `prices` can store it. The text is looked up
// when the message is shown, not when the table is built at the start of the program.
template <int32_t id> std::string text() { return language(id); }
template <int32_t id> std::string lackOf() { return language(id) + "不足"; }

// A currency that isn't listed here can't be paid through haveMoenyByType(). AllMoney and Money
// have the same balance and message, but only AllMoney has a window to offer. The hooks are called
// inside lambdas, so each check asks for the present amount.
const Price prices[] = {
    {MoneyUtil::AllMoney, coins, text<-1410>, "yuanbao"},
    {MoneyUtil::Money, coins, text<-1410>},
    {MoneyUtil::Yuanbao, [] { return myself().yb; }, text<-1407>},
    {MoneyUtil::JIFEN, [] { return int64_t{myself().ChoujiangJifen}; }, text<10137>},
    {MoneyUtil::Gongxian, [] { return int64_t{session<UserData>().hcData.gongxian}; }, text<-2638>},
    {MoneyUtil::EqJiFen, [] { return int64_t{myself().eqJifen}; }, text<-2221>},
    {MoneyUtil::LCjifen, [] { return MoneyUtil::cityCoins(); }, lackOf<215261>},
    {MoneyUtil::SAIJIBI, [] { return MoneyUtil::seasonCoins(); }, text<-3518>},
    {MoneyUtil::RONGYAOBI, [] { return MoneyUtil::honourCoins(); }, lackOf<15337>},
    {MoneyUtil::RONGLIANBI, [] { return MoneyUtil::furnaceMoney(); }, text<180000>},
};

const Price* priceIn(int32_t code) {
    auto found = std::ranges::find(prices, code, &Price::code);
    return found == std::end(prices) ? nullptr : found;
}

// Returns the name of a currency in the language of the game.
std::string currencyName(int32_t code) {
    // A code for coins that the enum Currency doesn't contain.
    constexpr int32_t alsoCoins = 3;
    switch (code) {
        case MoneyUtil::AllMoney:
        case alsoCoins:
        case MoneyUtil::Money: return language(10048);
        case MoneyUtil::Yuanbao: return language(10049);
        case MoneyUtil::BoundYuanbao: return language(100525);
        case MoneyUtil::JIFEN: return "寻宝积分";
        case MoneyUtil::HanghuiMoney: return language(10132);
        case MoneyUtil::Gongxian: return language(10131);
        case MoneyUtil::EqJiFen: return language(21129);
        case MoneyUtil::LCjifen: return language(215261);
        case MoneyUtil::SAIJIBI: return "赛季币";
        case MoneyUtil::RONGYAOBI: return language(15337);
        case MoneyUtil::RONGLIANBI: return language(180205);
        // A negative code would become a huge index in the conversion to size_t, so it is raised
        // to 0 first.
        default: return languageList(10170, static_cast<size_t>(std::max(code, 0)));
    }
}

}  // namespace

bool MoneyUtil::haveMoenyByType(double amount, int32_t code, Tell tell, bool quickBuy, bool withVouchers) {
    const Price* price = priceIn(code);
    if (!price) return false;
    // With 80 ingots and 30 vouchers the player can pay 100, but not if `withVouchers` is false.
    // Other currencies ignore vouchers.
    int64_t balance = price->balance() + (code == Yuanbao && withVouchers ? vouchers() : 0);
    if (covers(balance, amount)) return true;
    // This comes before the messages, so that even with Aloud nothing pops up while the game acts
    // by itself.
    if (!tell || SpendsNothing::all) return false;
    Prompts::alert(price->lack());
    if (quickBuy && *price->more) Prompts::showKuaiJie(price->more);
    return false;
}

bool MoneyUtil::haveNeedb(double amount) {
    if (covers(myself().yb, amount)) return true;
    if (SpendsNothing::all) return false;
    if (isOpenCZ()) Prompts::recharge(static_cast<int64_t>(amount));
    else Prompts::alert(language(-1407));
    // The result is false even when the player has just been offered ingots, so the caller must
    // not go on with the purchase.
    return false;
}

bool MoneyUtil::haveBDyb(double amount, Tell tell, bool quickBuy) {
    if (covers(myself().bdyuanbao, amount)) return true;
    if (!tell || SpendsNothing::all) return false;
    Prompts::alert(language(102689, amount));
    if (quickBuy) Prompts::showKuaiJie("rongyaobi");
    return false;
}

// Returns the real balance even while SpendsNothing holds, because it doesn't go through covers().
int64_t MoneyUtil::haveMoenyNum(int32_t code, bool withVouchers) {
    switch (code) {
        case Yuanbao: return myself().yb + (withVouchers ? vouchers() : 0);
        case XMJZ: return bossScrolls();
        case Money:
        case Gongxian:
        case EqJiFen:
        case LCjifen:
        // The result of priceIn() isn't checked for null, so a currency may only be added to these
        // cases if `prices` has an entry for it.
        case RONGLIANBI: return priceIn(code)->balance();
        default: return 0;
    }
}

std::string MoneyUtil::getMoneyIcon(int32_t code) { return code ? "png.comp.yuanbao" : "png.comp.jinbi"; }
std::string MoneyUtil::showMoneyIcon(int32_t code) {
    switch (code) {
        case Money: return "png.comp.bangdingqianbi";
        case EqJiFen: return "png.comp.jifen";
        default: return "png.comp.yuanbao";
    }
}
int32_t MoneyUtil::MoneyIconIndex(int32_t code) { return code == Money ? 2 : code == EqJiFen ? 5 : 0; }

std::string MoneyUtil::getMoneyStr(double amount, int32_t code, bool withAmount) {
    return (withAmount ? numberText(amount) : "") + currencyName(code);
}
std::string MoneyUtil::getMoneyTypeStr(double amount, int32_t code, bool withAmount) {
    // Takes the name straight from the list, without the special cases of currencyName(), so the
    // two functions can give different names for one code.
    return (withAmount ? numberText(amount) : "") + languageList(10170, code);
}

std::string MoneyUtil::getMoneyShowStr(double amount, double threshold) {
    constexpr double tenThousand = 10'000, million = 1'000'000, hundredMillion = 100'000'000;
    if (amount >= hundredMillion) {
        bool isRound = std::fmod(amount, hundredMillion) == 0;
        // Rounding down before the division keeps snprintf from rounding up: 199999999 gives 199
        // millions and so "1.99亿", not "2.00亿". An exact 200000000 is shown as "2亿".
        double hundredMillions = std::floor(amount / million) / 100;  // rounded down to two decimals
        char text[32];
        std::snprintf(text, sizeof text, isRound ? "%.0f亿" : "%.2f亿", hundredMillions);
        return text;
    }
    // A threshold below ten thousand is raised to it, as 5000 would otherwise be shortened to 0.
    // With the usual threshold 999999 is written in full, and 1259999 becomes 125 ten thousands.
    if (amount < std::max(threshold, tenThousand)) return numberText(amount);
    return numberText(std::floor(amount / tenThousand)) + language("万");
}

// The operators can close the sale of ingots. The table contains this setting in the row with the smallest id.
bool MoneyUtil::isOpenCZ() {
    const Value::Field* first = nullptr;
    // Keys are compared as numbers, and the result doesn't depend on the order of the rows.
    for (const Value::Field& row : table("backstage_recharge").fields())
        if (!first || row.key.i() < first->key.i()) first = &row;
    // A "recharge_open" of 0 means that the sale is open. An empty table means that it is closed.
    return first && first->value.i("recharge_open") < 1;
}

void MoneyUtil::chongzhi(int32_t tab) {
    if (isOpenCZ()) Prompts::openPanel("quanli", tab < 0 ? 2 : tab);
    else Prompts::alert("暂未开放充值");
}
