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

int32_t tierOf(int part) {
    auto worn = wornAt(part);
    return worn ? worn->jielvl : 0;
}

// Of the tenth best piece of the divine set.
int32_t tierOfSet() {
    std::vector<int32_t> tiers;
    for (int part = 20; part <= 30; ++part) tiers.push_back(tierOf(part));
    std::ranges::sort(tiers, std::greater());
    return tiers[9];
}

int32_t fashion() { return valueIn(myself().equips, 13); }

struct Condition {
    int32_t code;
    int64_t (*have)();
    int32_t refusal;  // the text that says what he lacks
};
constexpr Condition conditions[] = {
    {7, [] { return int64_t{-1}; }, 0},
    {9, [] { return int64_t{myself().chenghao}; }, 215417},
    {10, [] { return int64_t{myself().weiMingLvl}; }, 215416},
    {18, [] { return MoneyUtil::bossScrolls(); }, Texts::mayNotGo},
    {101, [] { return int64_t{session<GameStatic>().tejieLvl}; }, 215418},
    {104, [] { return int64_t{myself().tequanLvl}; }, 21450},
    {105, [] { return int64_t{session<UserData>().vipNum()}; }, -3603},
    {107, [] { return int64_t{tierOfSet()}; }, Texts::mayNotGo},
    {112, [] { return int64_t{tierOf(12)}; }, 0},
    {114, [] { return int64_t{tierOf(EqConst::WING)}; }, -3604},
    {116, [] { return int64_t{tierOf(16)}; }, 0},
    {118, [] { return int64_t{tierOf(18)}; }, 0},
    {152, [] { return int64_t{tierOf(EqConst::MOUNT)}; }, -3607},
};

bool refuse(int32_t text, Tell tell) {
    if (tell && text) AlertCode(text);
    return false;
}

// From one level to another, as tables write levels.
bool isInWindow(const Value& window) {
    if (window.size() < 2) return true;
    const PlayerData& player = myself();
    int32_t from = window[0].i(), to = window[1].i();
    int32_t level = from > 10000 ? player.lunlvl + 10000 : from > 1000 ? player.trangeLvl + 1000 : player.lvl;
    return from <= level && level <= to;
}

// Money or things: the other codes of a station ask for what one has achieved.
bool isPaid(int32_t code) {
    return ItemConst::isItem(code) || (code > 0 && code <= MoneyUtil::JIFEN) || code == MoneyUtil::XMJZ;
}

}  // namespace

std::string FlyToMapControl::tollOf(int32_t station, int index) {
    const Value& row = table("post")[station];
    int32_t code = row["type1"][index].i(), amount = row["type1_num"][index].i();
    if (!isPaid(code) && !chuansBoo(code, amount, Silently)) {
        code = row["type2"][index].i();
        amount = row["type2_num"][index].i();
    }
    if (amount <= 0 || !isPaid(code)) return "";
    bool isItem = ItemConst::isItem(code);
    return std::to_string(amount) +
           (isItem                    ? "个"
            : code == MoneyUtil::XMJZ ? "次"
                                      : "") +
           (isItem ? table("item")[code].s("name") : MoneyUtil::getMoneyTypeStr(amount, code, false));
}

bool FlyToMapControl::chuansBoo(int32_t code, int32_t amount, Tell tell) {
    if (code == MoneyUtil::Yuanbao) return MoneyUtil::haveyb(amount, Silently) || refuse(-1407, tell);
    if (code == MoneyUtil::BoundYuanbao) return MoneyUtil::haveBDyb(amount, tell);
    if (code == 102) return fashion() == amount;
    if (code == 103) return session<OwnTitles>().has(amount) || refuse(215419, tell);
    if (ItemConst::isItem(code)) return heldOf(code) >= amount || refuse(Texts::itemIsMissing, tell);
    for (const Condition& condition : conditions)
        if (condition.code == code) return condition.have() >= amount || refuse(condition.refusal, tell);
    return true;
}

bool FlyToMapControl::chuansongBoo(int32_t station, int index, Tell tell) {
    const Value& row = table("post")[station];
    if (row.isNull()) return false;
    constexpr int32_t privileges[] = {104, 105, 152};  // nothing else makes up for them
    int32_t code = row["type1"][index].i();
    if (chuansBoo(code, row["type1_num"][index].i(), tell)) return true;
    if (has(privileges, code)) return false;
    return row["type2"].size() && chuansBoo(row["type2"][index].i(), row["type2_num"][index].i(), tell);
}

bool FlyToMapControl::isOpen(int32_t station, int index, Tell tell) {
    const Value& row = table("post")[station];
    int32_t scene = row["scene"][index].i(), firstDay = row.i("kaifu_zhihou");
    const Value& window = table("zsjinru")[scene]["lvl"];
    if (!isInWindow(window)) return reachLvl(window[0].i(), tell) && refuse(Texts::mayNotGo, tell);
    if (!reachLvl(table("scene")[scene].i("lvl"), tell)) return false;
    if (firstDay > 0 && !DateUtil::isHeOrOpen() && DateUtil::openday() + 1 < firstDay) {
        if (tell) Alert(language(200779, firstDay));
        return false;
    }
    return myself().zhandou >= neededPower(row, DateUtil::openday(), DateUtil::isHeOrOpen()) || refuse(180181, tell);
}

// For scripts: the conditions by their codes, and each under its own name.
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
    {"FlyToMapControl.wabaoNum", meets<7>, true},
    {"FlyToMapControl.guanjiLvl", meets<9>, true},
    {"FlyToMapControl.shengwangLvl", meets<10>, true},
    {"FlyToMapControl.XianMojuan", meets<18>, true},
    {"FlyToMapControl.jihuotejie", meets<101>, true},
    {"FlyToMapControl.jihuoshizhuan", meets<102>, true},
    {"FlyToMapControl.jihuoChenghao", meets<103>, true},
    {"FlyToMapControl.tequanLvl", meets<104>, true},
    {"FlyToMapControl.VIPLvl", meets<105>, true},
    {"FlyToMapControl.shengzhuangAll", meets<107>, true},
    {"FlyToMapControl.LongwenLvl", meets<112>, true},
    {"FlyToMapControl.chibangLvl", meets<114>, true},
    {"FlyToMapControl.LongdanLvl", meets<116>, true},
    {"FlyToMapControl.LongjingLvl", meets<118>, true},
    {"FlyToMapControl.zuojiLvl", meets<152>, true},
};
