// Activities in which the player buys items for a limited time, and rewards for players who buy ingots with money.
#include "Bag.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "Lots.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Recharged.h"
#include "screens/texts.h"
#include "Server.h"

namespace offers {

using namespace demo;

using Activity = XinHuoDongGanS;

constexpr int32_t ingot = 1, privilegeTooLow = -3610;

// Packs.

// The table lists one item and its price in `consume_item` and `consume_num`. Without an item it is a price in ingots.
void payPrice(Role& role, int32_t, const Value& row) {
    role.get<Bag>().spend(row["consume_item"][0].i(ingot), row["consume_num"][0].i());
}
// Some packs need a privilege, and some a second class, because they contain equipment for it.
void payForPack(Role& role, int32_t place, const Value& row) {
    if (role.record.tequanLvl < row.i("get_condition1")) throw Refused{privilegeTooLow};
    bool needsSecondClass = row.i("career_limit") != 0;
    if (needsSecondClass && role.record.funArr.size() < 2) throw Refused{Texts::notClaimable};
    OnActivity::payIngots(role, place, row);
}
const OnActivity packs(Activity::tehuiId, OnActivity::always, payForPack),
    morePacks(Activity::tehuiId2, OnActivity::always, payForPack);

bool isSoldToday(const Role& role, int32_t, const Value& row) {
    const Value& days = row["get_condition1"];
    if (days.isNull()) return true;
    int32_t today = role.server.day();
    return days[0].i() <= today && today <= days[1].i();
}
const OnActivity dailyPacks(Activity::MeiRiTehuiId, {.isDue = isSoldToday, .pay = payPrice, .isDaily = true});

// Each week the player gets some boxes for free, and can buy others.
void payForBox(Role& role, int32_t, const Value& row) { role.get<Bag>().spendIngots(row.i("special_condition")); }
const OnActivity freeBoxes(Activity::FuLiLibaoId, {.isDue = OnActivity::always, .isWeekly = true});
const OnActivity soldBoxes(Activity::FuLiLibaoId2, {.isDue = OnActivity::always,
                                                    .pay = payForBox,
                                                    .isWeekly = true,
                                                    .isForSale = OnActivity::onlySold});

// An outfit that each player can buy once. There is a version for each gender.
struct Outfits {
    static constexpr const char* saved = "offers.outfit";
    int32_t bought = 0;
};
XinHuoDong outfitState(Role& role) {
    int32_t state = role.get<Outfits>().bought ? XinHuoDong::Taken : XinHuoDong::NotYet;
    return {Activity::ShiZhuanGouId, {}, {{0, state}}};
}
void buyOutfit(Role& role, int32_t) {
    Value row = activityRow(role, Activity::ShiZhuanGouId);
    if (role.get<Outfits>().bought || !role.get<Bag>().hasRoom()) throw Refused{Texts::notClaimable};
    payPrice(role, 0, row);
    role.get<Bag>().give(row["award_items"][role.record.gender - 1].i(), 1, Came::Reward);
    role.get<Outfits>().bought = 1;
}
const OnActivity outfit(Activity::ShiZhuanGouId, outfitState, buyOutfit);

constexpr int32_t earlierOutfitsId = 2052;
const OnActivity earlierOutfits(earlierOutfitsId,
                                {.isDue = OnActivity::always, .pay = payPrice, .isForSale = OnActivity::onlySold});

// The mystery shop (神秘商店) shows some of its goods, chosen at random. There are others every two hours, or at once
// if the player pays for it. He can buy each of them once.

struct MysteryShop {
    static constexpr const char* saved = "offers.mystery";
    std::vector<int32_t> goods;   // for each place of the shop the index of an offer in the activity's row
    std::vector<int32_t> bought;  // for each place the number of items that the player has bought; 0 for none
    int32_t next = 0;             // the second in which the goods change
};
constexpr int32_t shopPeriod = 2 * 3600;  // seconds

void changeGoods(Role& role, MysteryShop& shop) {
    constexpr size_t places = 8;
    shop.goods = pickSome(activityRow(role, Activity::ShenMiShangId)["award_items"].size(), places);
    shop.bought.assign(shop.goods.size(), 0);
    shop.next = role.server.seconds() + shopPeriod;
    tellActivitiesLater(role, shopPeriod);
}
MysteryShop& shopOf(Role& role) {
    auto& shop = role.get<MysteryShop>();
    int32_t secondsLeft = shop.next - role.server.seconds();
    bool wasClockSetBack = secondsLeft > shopPeriod;
    if (shop.goods.empty() || secondsLeft <= 0 || wasClockSetBack) changeGoods(role, shop);
    return shop;
}

XinHuoDong shopState(Role& role) {
    const MysteryShop& shop = shopOf(role);
    XinHuoDong shown{Activity::ShenMiShangId, {}, {}};
    for (int32_t place = 0; place < std::ssize(shop.goods); ++place) {
        shown.state.push_back({place, shop.goods[place]});
        shown.anum.push_back({place, shop.bought[place]});
    }
    return shown;
}
void buyAt(Role& role, MysteryShop& shop, int32_t place) {
    if (place >= std::ssize(shop.goods) || shop.bought[place] || !role.get<Bag>().hasRoom())
        throw Refused{Texts::notClaimable};
    Value offers = activityRow(role, Activity::ShenMiShangId);
    int32_t offer = shop.goods[place], count = offers["award_num"][offer].i();
    role.get<Bag>().spend(offers["consume_item"][offer].i(), offers["consume_num"][offer].i());
    role.get<Bag>().give(offers["award_items"][offer].i(), count, Came::Reward);
    shop.bought[place] = count;
}
// With a negative place the player pays for other goods.
void buyInShop(Role& role, int32_t place) {
    checkStillThere(role, role.get<MysteryShop>().next);
    MysteryShop& shop = shopOf(role);
    if (place >= 0) {
        buyAt(role, shop, place);
        return;
    }
    role.get<Bag>().spend(ingot, activityRow(role, Activity::ShenMiShangId).i("get_condition1"));
    changeGoods(role, shop);
}
const OnSpecial shopEnd(Activity::MysteryShopEnd, [](Role& role) { return shopOf(role).next; });
const OnActivity mysteryShop(Activity::ShenMiShangId, shopState, buyInShop);

// Exchanges: the player hands in ore, materials or signs, and gets something better.
constexpr int32_t oreExchangeId = 2039, materialExchangeId = 2053;
const OnActivity oreExchange(oreExchangeId, OnActivity::hasItems, OnActivity::handIn),
    materialExchange(materialExchangeId, OnActivity::hasItems, OnActivity::handIn),
    signExchange(Activity::kfJiziDuiId, OnActivity::hasItems, OnActivity::handIn);

// The pages of these activities only show information. Their rewards come from other features.
constexpr int32_t betterTreasuresId = 2051;
const OnActivity treasures(betterTreasuresId, OnActivity::never);
const OnActivity title(Activity::ChengHaoId, OnActivity::never);

// Rewards for buying ingots with money (充值).

// Returns the rewards of today. The table has different ones for each day since the opening of the server, and after
// its merge with other servers for each day since the merge. After the last day of the table its rewards are repeated.
const Value& rowsOfToday(const Role& role) {
    constexpr int32_t beforeMerge = 1, afterMerge = 2;
    static std::map<std::pair<int32_t, int32_t>, Value> rowsByDay;
    int32_t mergeDay = role.server.mergeDay();
    int32_t kind = mergeDay ? afterMerge : beforeMerge;
    const Value& allRows = table("recharge_everyday")[kind];
    int32_t lastDay = allRows[static_cast<int>(allRows.size()) - 1].i("days");
    int32_t day = std::min(mergeDay ? mergeDay : role.server.day(), lastDay);
    Value& rows = rowsByDay[{kind, day}];
    if (rows.isNull())
        for (const Value& row : allRows.items())
            if (row.i("days") == day) rows.push(row);
    return rows;
}
bool hasBoughtToday(const Role& role, int32_t, const Value& row) {
    return role.get<Recharged>().today() >= row.i("recharge_money");
}
const OnActivity today(Activity::dayChongzhiId, {.isDue = hasBoughtToday, .isDaily = true, .rows = rowsOfToday});

// The first reward needs one day with enough bought ingots, the second one two such days, and so on.
bool hasBoughtOnMoreDays(const Role& role, int32_t place, const Value& row) {
    return role.get<Recharged>().daysOf(row.i("get_condition1")) > place;
}
const OnActivity calendar(Activity::ChongZhiQianDaoId, hasBoughtOnMoreDays);

// Rewards for the sum of all ingots that the player has ever bought.
bool hasBoughtInAll(const Role& role, int32_t, const Value& row) {
    return role.get<Recharged>().all() >= row.i("get_condition1");
}
constexpr int32_t moreForSumId = 1023;
const OnActivity sum(Activity::ChongZhiGiftId, hasBoughtInAll), moreForSum(moreForSumId, hasBoughtInAll);

// Rewards for a number of days on which the player has bought enough ingots. The rewards stand in three tracks; a
// higher track asks for more ingots a day.
bool hasBoughtOnDays(const Role& role, int32_t, const Value& row) {
    return role.get<Recharged>().daysOf(row.i("get_condition1")) >= row.i("special_condition");
}
const OnActivity days(Activity::leijiCZId, hasBoughtOnDays), sponsorDays(Activity::leijiCZId2, hasBoughtOnDays);

// The player's days on one track; 0 if the activity doesn't have this track.
int32_t daysOnTrack(Role& role, int32_t activity, int32_t track) {
    for (const auto& [row, index] : rowsOf(role, activity))
        if (row.i("get_condition1_num") == track) return role.get<Recharged>().daysOf(row.i("get_condition1"));
    return 0;
}
// The days on all three tracks in one number, with two decimal digits for each track: 10203 are 3, 2 and 1 days.
template <int32_t activity> int32_t daysOnTracks(Role& role) {
    int32_t packed = 0, factor = 1;
    for (int32_t track = 1; track <= 3; ++track) {
        packed += factor * std::min(99, daysOnTrack(role, activity, track));
        factor *= 100;
    }
    return packed;
}
const OnSpecial tracks(Activity::RechargeDays, daysOnTracks<Activity::leijiCZId>),
    sponsorTracks(Activity::RechargeDays2, daysOnTracks<Activity::leijiCZId2>);

// The first purchase of ingots (首充) brings three packs: one at once, and one on each of the next two days.
struct FirstRecharge {
    static constexpr const char* saved = "firstrecharge";
    std::array<int32_t, 3> taken{};
};
int32_t stateOfPack(Role& role, int32_t pack) {
    if (role.get<FirstRecharge>().taken[pack]) return XinHuoDong::Taken;
    const auto& purchases = role.get<Recharged>().days;
    if (purchases.empty()) return XinHuoDong::NotYet;
    int32_t firstPurchase = purchases.begin()->first;
    return role.server.date() >= firstPurchase + pack ? XinHuoDong::Claimable : XinHuoDong::NotYet;
}
XinHuoDong firstRechargeState(Role& role) {
    XinHuoDong shown{Activity::XinShouChongId, {}, {}};
    for (int32_t pack = 0; pack < 3; ++pack) shown.state.push_back({pack, stateOfPack(role, pack)});
    return shown;
}
// The activity has one row: `award_items` is the first pack, and `consume_item` contains the two others.
void claimFirstRecharge(Role& role, int32_t pack) {
    if (pack < 0 || pack > 2 || stateOfPack(role, pack) != XinHuoDong::Claimable) throw Refused{Texts::notClaimable};
    Value award = activityRow(role, Activity::XinShouChongId);
    if (pack > 0) {
        Value items = award["consume_item"][pack - 1], counts = award["consume_num"][pack - 1];
        award = Value::object({{"award_items", items}, {"award_num", counts}});
    }
    Award own = awardFor(role, award);
    role.get<Bag>().claim(role.get<FirstRecharge>().taken[pack], 1, own.items, own.counts);
}
const OnActivity firstRecharge(Activity::XinShouChongId, firstRechargeState, claimFirstRecharge);

// The investment (投资理财): the player pays once, with the first row. With each of the other rows he gets ingots back
// when he has reached its level.
bool isInvestmentDue(const Role& role, int32_t place, const Value& row) {
    if (place == 0) return role.record.tequanLvl >= row.i("get_condition1_num");
    bool hasInvested = takenOf(role, Activity::CaoZhiLiCai, 0) > 0;
    return hasInvested && hasReached(role, row.i("get_condition1"));
}
void payInvestment(Role& role, int32_t place, const Value& row) {
    if (place == 0) role.get<Bag>().spend(ingot, row["consume_num"][0].i());
}
const OnActivity investment(Activity::CaoZhiLiCai, isInvestmentDue, payInvestment);

// Legendary weapons for rent (神器租赁). The rows are sorted by price.

// The player can't rent a weapon if he already has this one or a better one.
bool canRent(const Role& role, int32_t place, const Value&) {
    for (int32_t better = place; better < std::ssize(rowsOf(role, Activity::shenqiZuLinId)); ++better)
        if (takenOf(role, Activity::shenqiZuLinId, better)) return false;
    return true;
}
// If the player has already rented a weapon, he only pays the difference.
void payRent(Role& role, int32_t place, const Value& row) {
    int32_t alreadyPaid = 0;
    for (int32_t lower = 0; lower < place; ++lower)
        if (takenOf(role, Activity::shenqiZuLinId, lower))
            alreadyPaid = activityRow(role, Activity::shenqiZuLinId, lower).i("get_condition1_num");
    role.get<Bag>().spend(ingot, std::max(0, row.i("get_condition1_num") - alreadyPaid));
}
const OnActivity rental(Activity::shenqiZuLinId, canRent, payRent);

// The attributes of the best weapon that the player has rented.
const OnStrength rentedWeapon([](Role& role) -> const Value& {
    int32_t bestWeapon = 0;
    for (int32_t place = 0; place < std::ssize(rowsOf(role, Activity::shenqiZuLinId)); ++place)
        if (takenOf(role, Activity::shenqiZuLinId, place))
            bestWeapon = activityRow(role, Activity::shenqiZuLinId, place).i("get_condition1");
    return table("item")[bestWeapon]["property"];
});

// Artifacts (神器激活) for the player's heroes. Some are sold. The others are free for players who have bought enough
// ingots with money.
bool isSold(const Value& artifact) { return !artifact.i("get_condition1_num"); }
bool hasBoughtEnough(const Role& role, int32_t, const Value& artifact) {
    return role.get<Recharged>().all() >= artifact.i("get_condition1_num");
}
void payForArtifact(Role& role, int32_t, const Value& artifact) {
    if (!isSold(artifact)) return;
    if (role.record.tequanLvl < artifact.i("special_condition")) throw Refused{privilegeTooLow};
    role.get<Bag>().spend(ingot, artifact["consume_num"][0].i());
}
const OnActivity artifacts(Activity::shenqiZuLing2Id,
                           {.isDue = hasBoughtEnough, .pay = payForArtifact, .isForSale = isSold});

// Some of the artifacts are skills. They always make the player himself stronger.
const OnProperty artifactSkills([](Role& role) {
    Value sum;
    int32_t place = 0;
    for (const auto& [row, index] : rowsOf(role, Activity::shenqiZuLing2Id)) {
        bool isOwned = takenOf(role, Activity::shenqiZuLing2Id, place) > 0;
        if (isOwned) MoreUtil::addPro(sum, table("skill_prop")[row.i("get_condition1")][0]["property"]);
        ++place;
    }
    return sum;
});

}  // namespace offers
