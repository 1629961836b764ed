// What is sold for some days, and what those get who recharge.
#include "Bag.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "Lots.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Recharged.h"
#include "Server.h"

namespace offers {

using namespace demo;

using All = XinHuoDongGanS;

constexpr int32_t ingot = 1, notYet = -3703, privilegeTooLow = -3610;

bool isWithin(const Value& days, int32_t day) { return days.isNull() || (days[0].i() <= day && day <= days[1].i()); }

void payPrice(Role& role, int32_t, const Value& row) {
    role.get<Bag>().spend(row["consume_item"][0].i(ingot), row["consume_num"][0].i());
}
void payForPrivileged(Role& role, int32_t place, const Value& row) {
    if (role.record.tequanLvl < row.i("get_condition1")) throw Refused{privilegeTooLow};
    if (row.i("career_limit") && role.record.funArr.size() < 2) throw Refused{notYet};
    OnActivity::payIngots(role, place, row);
}

const OnActivity packs(All::tehuiId, OnActivity::always, payForPrivileged),
    morePacks(All::tehuiId2, OnActivity::always, payForPrivileged);
const OnActivity dailyPacks(All::MeiRiTehuiId, {
                                                   .isDue =
                                                       [](const Role& role, int32_t, const Value& row) {
                                                           return isWithin(row["get_condition1"], role.server.day());
                                                       },
                                                   .pay = payPrice,
                                                   .isDaily = true,
                                               });
const OnActivity boxes(All::FuLiLibaoId, {.isDue = OnActivity::always, .isWeekly = true});
const OnActivity soldBoxes(All::FuLiLibaoId2,
                           {
                               .isDue = OnActivity::always,
                               .pay = [](Role& role, int32_t,
                                         const Value& row) { role.get<Bag>().spendIngots(row.i("special_condition")); },
                               .isWeekly = true,
                               .isForSale = OnActivity::onlySold,
                           });

// An outfit for men or for women; whoever has bought it can't do so again.
struct Outfits {
    static constexpr const char* saved = "offers.outfit";
    int32_t bought = 0;
};
const OnActivity outfit(
    All::ShiZhuanGouId,
    [](Role& role) {
        return XinHuoDong{
            All::ShiZhuanGouId, {}, {{0, role.get<Outfits>().bought ? XinHuoDong::Taken : XinHuoDong::NotYet}}};
    },
    [](Role& role, int32_t) {
        Value row = activityRow(role, All::ShiZhuanGouId);
        if (role.get<Outfits>().bought || !role.get<Bag>().hasRoom()) throw Refused{notYet};
        payPrice(role, 0, row);
        role.get<Bag>().give(row["award_items"][role.record.gender - 1].i(), 1, Came::Reward);
        role.get<Outfits>().bought = 1;
    });

// Some of the goods lie in the shop, each at a place of its own.
struct MysteryShop {
    static constexpr const char* saved = "offers.mystery";
    std::vector<int32_t> goods, bought;
    int32_t next = 0;  // second at which there are others
};
constexpr int32_t everySeconds = 2 * 3600;
void layOut(Role& role, MysteryShop& shop) {
    constexpr size_t places = 8;
    shop.goods = pickSome(activityRow(role, All::ShenMiShangId)["award_items"].size(), places);
    shop.bought.assign(shop.goods.size(), 0);
    shop.next = role.server.seconds() + everySeconds;
    tellActivitiesLater(role, everySeconds);
}
MysteryShop& shopOf(Role& role) {
    auto& shop = role.get<MysteryShop>();
    int32_t left = shop.next - role.server.seconds();  // more than there can be when the clock was ahead
    if (shop.goods.empty() || left <= 0 || left > everySeconds) layOut(role, shop);
    return shop;
}
void buyAt(Role& role, MysteryShop& shop, int32_t place) {
    if (place >= std::ssize(shop.goods) || shop.bought[place] || !role.get<Bag>().hasRoom()) throw Refused{notYet};
    Value all = activityRow(role, All::ShenMiShangId);
    int32_t offer = shop.goods[place], count = all["award_num"][offer].i();
    role.get<Bag>().spend(all["consume_item"][offer].i(), all["consume_num"][offer].i());
    role.get<Bag>().give(all["award_items"][offer].i(), count, Came::Reward);
    shop.bought[place] = count;
}
const OnSpecial renewal(All::MysteryShopEnd, [](Role& role) { return shopOf(role).next; });
const OnActivity mysteryShop(
    All::ShenMiShangId,
    [](Role& role) {
        const MysteryShop& shop = shopOf(role);
        XinHuoDong shown{All::ShenMiShangId, {}, {}};
        for (int32_t place = 0; place < std::ssize(shop.goods); ++place) {
            shown.state.push_back({place, shop.goods[place]});
            shown.anum.push_back({place, shop.bought[place]});
        }
        return shown;
    },
    [](Role& role, int32_t place) {
        checkStillThere(role, role.get<MysteryShop>().next);
        MysteryShop& shop = shopOf(role);
        if (place >= 0) return buyAt(role, shop, place);
        role.get<Bag>().spend(ingot, activityRow(role, All::ShenMiShangId).i("get_condition1"));
        layOut(role, shop);
    });

// An older one, which is a row like any other.
constexpr int32_t oldOutfit = 2052;
const OnActivity oldOutfits(oldOutfit,
                            {.isDue = OnActivity::always, .pay = payPrice, .isForSale = OnActivity::onlySold});

// What miners dig up, and other things, for something better; and better treasures, of which only the page tells.
constexpr int32_t ores = 2039, materials = 2053;
const OnActivity exchange(ores, OnActivity::hasItems, OnActivity::handIn),
    moreExchange(materials, OnActivity::hasItems, OnActivity::handIn),
    words(All::kfJiziDuiId, OnActivity::hasItems, OnActivity::handIn);
constexpr int32_t betterTreasures = 2051;
const OnActivity treasures(betterTreasures, OnActivity::never);
// A title comes with what one does, and its page only tells of it.
const OnActivity title(All::ChengHaoId, OnActivity::never);

// Rewards for recharging. Each day has its own, before the merge (1) and after it (2), and those of the last one stay.
const Value& rowsOfToday(const Role& role) {
    static std::map<std::pair<int32_t, int32_t>, Value> byDay;
    int32_t merged = role.server.mergeDay(), kind = merged ? 2 : 1;
    const Value& all = table("recharge_everyday")[kind];
    int32_t day = std::min(merged ? merged : role.server.day(), all[static_cast<int>(all.size()) - 1].i("days"));
    Value& rows = byDay[{kind, day}];
    if (rows.isNull())
        for (const Value& row : all.items())
            if (row.i("days") == day) rows.push(row);
    return rows;
}
bool isRecharged(const Role& role, int32_t, const Value& row) {
    return role.get<Recharged>().today() >= row.i("recharge_money");
}
const OnActivity today(All::dayChongzhiId, {.isDue = isRecharged, .isDaily = true, .rows = rowsOfToday});
const OnActivity calendar(All::ChongZhiQianDaoId, [](const Role& role, int32_t place, const Value& row) {
    return role.get<Recharged>().daysOf(row.i("get_condition1")) > place;
});
bool hasInAll(const Role& role, int32_t, const Value& row) {
    return role.get<Recharged>().all() >= row.i("get_condition1");
}
constexpr int32_t moreForAll = 1023;
const OnActivity sum(All::ChongZhiGiftId, hasInAll), moreSum(moreForAll, hasInAll);

bool hasDays(const Role& role, int32_t, const Value& row) {
    return role.get<Recharged>().daysOf(row.i("get_condition1")) >= row.i("special_condition");
}
template <int32_t id> int32_t daysOnTracks(Role& role) {
    int32_t packed = 0, factor = 1;
    for (int32_t track = 1; track <= 3; ++track, factor *= 100)
        for (const auto& [row, index] : rowsOf(role, id))
            if (row.i("get_condition1_num") == track) {
                packed += factor * std::min(99, role.get<Recharged>().daysOf(row.i("get_condition1")));
                break;
            }
    return packed;
}
const OnActivity days(All::leijiCZId, hasDays), sponsorDays(All::leijiCZId2, hasDays);
const OnSpecial tracks(All::RechargeDays, daysOnTracks<All::leijiCZId>),
    sponsorTracks(All::RechargeDays2, daysOnTracks<All::leijiCZId2>);

// The first recharge has a pack at once, and one on each of the two days behind it.
struct FirstRecharge {
    static constexpr const char* saved = "firstrecharge";
    std::array<int32_t, 3> taken{};
};
int32_t stateOfPack(Role& role, int32_t pack) {
    const auto& days = role.get<Recharged>().days;
    if (role.get<FirstRecharge>().taken[pack]) return XinHuoDong::Taken;
    int32_t date = role.server.date();
    return !days.empty() && date >= days.begin()->first + pack ? XinHuoDong::Claimable : XinHuoDong::NotYet;
}
const OnActivity first(
    All::XinShouChongId,
    [](Role& role) {
        XinHuoDong shown{All::XinShouChongId, {}, {}};
        for (int32_t pack = 0; pack < 3; ++pack) shown.state.push_back({pack, stateOfPack(role, pack)});
        return shown;
    },
    [](Role& role, int32_t pack) {
        if (pack < 0 || pack > 2 || stateOfPack(role, pack) != XinHuoDong::Claimable) throw Refused{notYet};
        Value row = activityRow(role, All::XinShouChongId);
        Value award = row;
        if (pack)
            award = Value::object(
                {{"award_items", row["consume_item"][pack - 1]}, {"award_num", row["consume_num"][pack - 1]}});
        Award own = awardFor(role, award);
        role.get<Bag>().claim(role.get<FirstRecharge>().taken[pack], 1, own.items, own.counts);
    });

// Ingots that come back with the levels.
const OnActivity invest(
    All::CaoZhiLiCai,
    [](const Role& role, int32_t place, const Value& row) {
        if (!place) return role.record.tequanLvl >= row.i("get_condition1_num");
        return takenOf(role, All::CaoZhiLiCai, 0) && hasReached(role, row.i("get_condition1"));
    },
    [](Role& role, int32_t place, const Value& row) {
        if (!place) role.get<Bag>().spend(ingot, row["consume_num"][0].i());
    });

// Weapons of legend. Who has rented one pays for a better one only what it costs more.
const OnActivity rental(
    All::shenqiZuLinId,
    [](const Role& role, int32_t place, const Value&) {
        for (int32_t better = place; better < std::ssize(rowsOf(role, All::shenqiZuLinId)); ++better)
            if (takenOf(role, All::shenqiZuLinId, better)) return false;
        return true;
    },
    [](Role& role, int32_t place, const Value& row) {
        int32_t price = row.i("get_condition1_num"), paid = 0;
        for (int32_t lower = 0; lower < place; ++lower)
            if (takenOf(role, All::shenqiZuLinId, lower))
                paid = activityRow(role, All::shenqiZuLinId, lower).i("get_condition1_num");
        role.get<Bag>().spend(ingot, std::max(0, price - paid));
    });
// The best one that he has makes him stronger.
const OnStrength rented([](Role& role) -> const Value& {
    int32_t best = 0;
    for (int32_t place = 0; place < std::ssize(rowsOf(role, All::shenqiZuLinId)); ++place)
        if (takenOf(role, All::shenqiZuLinId, place))
            best = activityRow(role, All::shenqiZuLinId, place).i("get_condition1");
    return table("item")[best]["property"];
});
bool isSold(const Value& artifact) { return !artifact.i("get_condition1_num"); }
bool isReached(const Role& role, int32_t, const Value& artifact) {
    return role.get<Recharged>().all() >= artifact.i("get_condition1_num");
}
void payForArtifact(Role& role, int32_t, const Value& artifact) {
    if (!isSold(artifact)) return;
    if (role.record.tequanLvl < artifact.i("special_condition")) throw Refused{privilegeTooLow};
    role.get<Bag>().spend(ingot, artifact["consume_num"][0].i());
}
const OnActivity artifacts(All::shenqiZuLing2Id, {.isDue = isReached, .pay = payForArtifact, .isForSale = isSold});
// Some of them are no things but skills, which work by themselves.
const OnProperty artifactSkills([](Role& role) {
    Value sum;
    int32_t place = 0;
    for (const auto& [row, index] : rowsOf(role, All::shenqiZuLing2Id))
        if (takenOf(role, All::shenqiZuLing2Id, place++))
            MoreUtil::addPro(sum, table("skill_prop")[row.i("get_condition1")][0]["property"]);
    return sum;
});

}  // namespace offers
