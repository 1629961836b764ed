#include "base/lists.h"
#include "base/maps.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/neededPower.h"
#include "gamedata/OwnTitles.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/SystemOpen.h"
#include "screens/texts.h"
#include "script/Offer.h"
#include "world/replication/FlyControl.h"

namespace {

// The kinds of requirements, other than money and items, that a station can have. The numbers are those of the columns
// "type1" and "type2" in the table "post".
enum Requirement : int32_t {
    TreasureDigs = 7,
    OfficialRank = 9,
    PrestigeLevel,
    BossScrolls = 18,
    RingLevel = 101,
    Fashion,
    Title,
    PrivilegeLevel,
    VipLevel,
    DivineSetTier = 107,
    DragonRuneTier = 112,
    WingsTier = 114,
    DragonHeartTier = 116,
    DragonCrystalTier = 118,
    MountTier = 152
};

// The tier of the equipment that the player wears on this part; 0 for none.
int32_t tierOf(int part) {
    auto worn = wornAt(part);
    return worn ? worn->jielvl : 0;
}

// The tier of the divine set, which is the highest one that at least ten pieces have reached.
int32_t tierOfSet() {
    constexpr int firstPart = 20, lastPart = 30;
    constexpr size_t pieces = 10;
    std::vector<int32_t> tiers;
    for (int part = firstPart; part <= lastPart; ++part) tiers.push_back(tierOf(part));
    std::ranges::sort(tiers, std::greater());
    return tiers[pieces - 1];
}

int32_t fashion() { return valueIn(myself().equips, int32_t{EqConst::SHIZ}); }

struct Condition {
    int32_t code;       // a Requirement
    int64_t (*have)();  // what the player has reached
    int32_t refusal;    // the text that tells him what is missing; 0 for none
};
constexpr Condition conditions[] = {
    {TreasureDigs, [] { return int64_t{-1}; }, 0},
    {OfficialRank, [] { return int64_t{myself().chenghao}; }, 215417},
    {PrestigeLevel, [] { return int64_t{myself().weiMingLvl}; }, 215416},
    {BossScrolls, [] { return MoneyUtil::bossScrolls(); }, Texts::mayNotGo},
    {RingLevel, [] { return int64_t{session<GameStatic>().tejieLvl}; }, 215418},
    {PrivilegeLevel, [] { return int64_t{myself().tequanLvl}; }, 21450},
    {VipLevel, [] { return int64_t{session<UserData>().vipNum()}; }, -3603},
    {DivineSetTier, [] { return int64_t{tierOfSet()}; }, Texts::mayNotGo},
    {DragonRuneTier, [] { return int64_t{tierOf(12)}; }, 0},
    {WingsTier, [] { return int64_t{tierOf(EqConst::WING)}; }, -3604},
    {DragonHeartTier, [] { return int64_t{tierOf(16)}; }, 0},
    {DragonCrystalTier, [] { return int64_t{tierOf(18)}; }, 0},
    {MountTier, [] { return int64_t{tierOf(EqConst::MOUNT)}; }, -3607},
};

// Tells the player why he may not go, if he is to be told, and returns false.
bool refuse(int32_t text, Tell tell) {
    if (tell && text) AlertCode(text);
    return false;
}

// Whether the player's level is between the two levels of this list. Levels above 1000 mean rebirths, and those above
// 10000 reincarnations.
bool isBetween(const Value& levels) {
    constexpr int32_t rebirths = 1000, reincarnations = 10000;
    if (levels.size() < 2) return true;
    const PlayerData& player = myself();
    int32_t from = levels[0].i(), to = levels[1].i(), level = player.lvl;
    if (from > rebirths) level = player.trangeLvl + rebirths;
    if (from > reincarnations) level = player.lunlvl + reincarnations;
    return from <= level && level <= to;
}

// Whether the code stands for money or items that the player pays. All other codes stand for achievements, which he
// keeps.
bool isPaid(int32_t code) {
    bool isMoney = (code > 0 && code <= MoneyUtil::JIFEN) || code == MoneyUtil::XMJZ;
    return isMoney || ItemConst::isItem(code);
}

}  // namespace

// Returns the price that the player would pay for the journey from this station to its scene number `index`, as a text;
// empty if he would pay nothing. The table has two requirements for each scene. The second one counts if the first one
// is an achievement that the player lacks. `code` is the kind of money, item or achievement, and `amount` the number.
std::string FlyToMapControl::tollOf(int32_t station, int index) {
    const Value& row = table("post")[station];
    int32_t code = row["type1"][index].i(), amount = row["type1_num"][index].i();
    bool lacksAchievement = !isPaid(code) && !chuansBoo(code, amount, Silently);
    if (lacksAchievement) {  // he can pay the second price instead
        code = row["type2"][index].i();
        amount = row["type2_num"][index].i();
    }
    if (amount <= 0 || !isPaid(code)) return "";
    std::string number = std::to_string(amount);
    if (ItemConst::isItem(code)) return number + "个" + table("item")[code].s("name");
    std::string money = MoneyUtil::getMoneyTypeStr(amount, code, false);
    return code == MoneyUtil::XMJZ ? number + "次" + money : number + money;
}

// Whether the player has enough of what the code stands for: money, an item or an achievement. With `tell` he is told
// what is missing.
bool FlyToMapControl::chuansBoo(int32_t code, int32_t amount, Tell tell) {
    constexpr int32_t needsTitle = 215419;
    if (code == MoneyUtil::Yuanbao) return MoneyUtil::haveyb(amount, Silently) || refuse(Texts::tooPoor, tell);
    if (code == MoneyUtil::BoundYuanbao) return MoneyUtil::haveBDyb(amount, tell);
    if (code == Fashion) return fashion() == amount;
    if (code == Title) return session<OwnTitles>().has(amount) || refuse(needsTitle, tell);
    if (ItemConst::isItem(code)) return heldOf(code) >= amount || refuse(Texts::itemIsMissing, tell);
    for (const Condition& condition : conditions)
        if (condition.code == code) return condition.have() >= amount || refuse(condition.refusal, tell);
    return true;
}

// Whether the player meets the first requirement of the station, or the second one in its place. Some requirements
// can't be replaced.
bool FlyToMapControl::chuansongBoo(int32_t station, int index, Tell tell) {
    const Value& row = table("post")[station];
    if (row.isNull()) return false;
    int32_t code = row["type1"][index].i();
    if (chuansBoo(code, row["type1_num"][index].i(), tell)) return true;
    constexpr int32_t indispensable[] = {PrivilegeLevel, VipLevel, MountTier};
    bool hasSecondRequirement = row["type2"].size();
    if (has(indispensable, code) || !hasSecondRequirement) return false;
    return chuansBoo(row["type2"][index].i(), row["type2_num"][index].i(), tell);
}

// Checks the level, the day and the combat power that the station requires.
bool FlyToMapControl::isOpen(int32_t station, int index, Tell tell) {
    constexpr int32_t opensOnDay = 200779, tooWeak = 180181;  // texts
    const Value& row = table("post")[station];
    int32_t scene = row["scene"][index].i(), firstDay = row.i("kaifu_zhihou");
    const Value& levels = table("zsjinru")[scene]["lvl"];  // the lowest and the highest level for the scene
    if (!isBetween(levels)) {
        bool isTooHigh = reachLvl(levels[0].i(), tell);  // a player whose level is too low is told here
        if (isTooHigh) refuse(Texts::mayNotGo, tell);
        return false;
    }
    if (!reachLvl(table("scene")[scene].i("lvl"), tell)) return false;

    // The day counts from the opening of the server. After a merge of servers the station is always open.
    bool isTooEarly = firstDay > 0 && !DateUtil::isHeOrOpen() && DateUtil::openday() + 1 < firstDay;
    if (isTooEarly) {
        if (tell) Alert(language(opensOnDay, firstDay));
        return false;
    }
    int32_t power = neededPower(row, DateUtil::openday(), DateUtil::isHeOrOpen());
    return myself().zhandou >= power || refuse(tooWeak, tell);
}

// The functions for scripts: the checks above, and one function for each requirement.
static const OfferAs stations[] = {
    {"FlyToMapControl.chuansongBoo",
     [](int32_t station, int index, int32_t, Tell tell) { return FlyToMapControl::chuansongBoo(station, index, tell); },
     0, 0, false},
    {"FlyToMapControl.chuansBoo", &FlyToMapControl::chuansBoo, false},
};
template <int32_t code> static bool meets(int32_t amount, Tell tell) {
    return FlyToMapControl::chuansBoo(code, amount, tell);
}
static const OfferAs conditionsByName[] = {
    {"FlyToMapControl.xiaoYb", meets<MoneyUtil::Yuanbao>, true},
    {"FlyToMapControl.xiaoBDYb", meets<MoneyUtil::BoundYuanbao>, true},
    {"FlyToMapControl.wabaoNum", meets<TreasureDigs>, true},
    {"FlyToMapControl.guanjiLvl", meets<OfficialRank>, true},
    {"FlyToMapControl.shengwangLvl", meets<PrestigeLevel>, true},
    {"FlyToMapControl.XianMojuan", meets<BossScrolls>, true},
    {"FlyToMapControl.jihuotejie", meets<RingLevel>, true},
    {"FlyToMapControl.jihuoshizhuan", meets<Fashion>, true},
    {"FlyToMapControl.jihuoChenghao", meets<Title>, true},
    {"FlyToMapControl.tequanLvl", meets<PrivilegeLevel>, true},
    {"FlyToMapControl.VIPLvl", meets<VipLevel>, true},
    {"FlyToMapControl.shengzhuangAll", meets<DivineSetTier>, true},
    {"FlyToMapControl.LongwenLvl", meets<DragonRuneTier>, true},
    {"FlyToMapControl.chibangLvl", meets<WingsTier>, true},
    {"FlyToMapControl.LongdanLvl", meets<DragonHeartTier>, true},
    {"FlyToMapControl.LongjingLvl", meets<DragonCrystalTier>, true},
    {"FlyToMapControl.zuojiLvl", meets<MountTier>, true},
};
