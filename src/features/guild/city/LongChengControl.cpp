#include "features/guild/city/LongChengControl.h"

#include "base/HtmlUtil.h"
#include "base/lists.h"
#include "config/GlobalConfig.h"
#include "features/guild/city/events.h"
#include "gamedata/Battlefield.h"
#include "gamedata/DateUtil.h"
#include "gamedata/daysUntil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/FriendVO.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "script/Offer.h"
#include "session/NewHeroZhaoHuan.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/player/Player.h"

LongChengControl::LongChengControl() {
    addEvent(Events::minmapChangeid, &LongChengControl::entered);
    listenForCity();
    listenForWork();
}

// Pay, wares and bricks are there again each day.
void LongChengControl::start() {
    if (MapUtil::here() == MAP_LONGCHENG) entered(MAP_LONGCHENG);
}

void LongChengControl::entered(int32_t scene) {
    if (scene != MAP_LONGCHENG) return avatar().body->addeffBuyName("zhuan", "");
    s_shop();
    s_data();
    s_laiangcang();
    s_zhuanInfo();
    s_chengzhu();
}

void LongChengControl::listenForCity() {
    reply(raiseCity, [this](int32_t level, int32_t funds) {
        constexpr int32_t levelReached = 215288;
        if (!dataObj) dataObj.emplace();
        dataObj->lvl = level;
        dataObj->money = funds;
        alertLanguage(levelReached);
        SendEvent(Events::longchenginfo);
    });
    reply(appointInCity, [this] {
        Alert("操作成功");
        s_data();
    });
    reply(askCityShop, [this](const CityShop& shop) {
        shopObj = shop;
        chengzhuobj.chenzhuid = shop.chenzhuid;
        SendEvent(Events::longchengshop);
    });
    refused(askCityShop, [this](int32_t) { shopObj = {}; });
    reply(askCity, [this](const CityData& city) {
        dataObj = city;
        SendEvent(Events::longchenginfo);
    });
    reply(buyInCity, [this] { s_shop(); });
    reply(claimCitySalary, [this] {
        shopObj.money = 0;
        SendEvent(Events::longchengshop);
        s_shop();  // he has more coins
    });
    reply(askCityMaster, [this](const CityMaster& master) {
        chengzhuobj = master;
        SendEvent(Events::lcchengzhuinfo);
    });
    addEvent({Events::longchengzhanchenginfo, Events::changemapmoster}, &LongChengControl::showHolder);
}

void LongChengControl::listenForWork() {
    reply(askCityBricks, [this](const CityBricks& bricks) {
        zhuanInfo = bricks;
        showBrick();
        SendEvent(Events::lczhuaninfo);
    });
    reply({fetchBrick, deliverBrick}, [this] { s_zhuanInfo(); });
    reply(askGranary, [this](const CityGranary& granary) {
        liangcang = granary;
        SendEvent(Events::longchengliangcang);
    });
    reply(publishCityTask, [this] {
        Alert("发布成功");
        s_laiangcang();
    });
}

void LongChengControl::showBrick() const {
    std::string brick = zhuanInfo.lvl ? "zhuan" + std::to_string(zhuanInfo.lvl) : "";
    avatar().body->addeffBuyName("zhuan", brick, false, -50, 90);
}

void LongChengControl::showHolder() {
    int32_t side = session<Battlefield>().phase.zhanling;
    session<ThingSprite>().eachThing([&](Thing& thing) {
        if (thing.data().cid == LongZhuId)
            thing.body->addeffBuyName("zhenying", side ? "wenzi_" + std::to_string(side) : "", false, 0, 170);
    });
}

void LongChengControl::s_renming(Appointment what, int64_t id, const std::string& name) {
    auto appointing = [](int32_t what, int64_t id, const std::string& name) -> Asking {
        constexpr int32_t handOver = 215498, appoint = 215508;
        Order send{[](int32_t what, int64_t id) { Send(appointInCity, what, id); }, what, id};
        if (what == Dismiss) return {.yes = send};
        return {language(what == HandOver ? handOver : appoint, Html(name).markup), send};
    };
    MyAlert({appointing, int32_t{what}, id, name});
}

LongChengControl::Post LongChengControl::canExe(int64_t role) const {
    if (!dataObj || !role) return None;
    if (role == dataObj->lord.id) return Lord;
    return any(dataObj->item, [&](const CityOfficer& vice) { return vice.id == role; }) ? ViceLord : None;
}

bool LongChengControl::IsMyZhenYing() const {
    int64_t master = chengzhuobj.chenzhuid;
    return master && sideOf(master) == myself().getLongChengIndex();
}

bool LongChengControl::canFaBu() const {
    if (!liangcang.fabuid) return true;
    bool isRunning = showTaskTime() > 0 && liangcang.jishanum < granaryRow().i("kill_num");
    return !isRunning && !DateUtil::isOneDay(GlobalConfig::serverTime(), int64_t{liangcang.fabuTime} * 1000);
}

int32_t LongChengControl::showTaskTime() const {
    if (!liangcang.fabuid || !liangcang.fabuTime) return 0;
    return GlobalConfig::daojishi(int64_t{liangcang.fabuTime} + granaryRow().i("task_time"));
}
const Value& LongChengControl::granaryRow() const { return table("guojia_liangcang")[liangcang.fabuid]; }

std::string LongChengControl::openingText() {
    constexpr int32_t war = 58;
    const Value& row = table("activity")[war];
    int32_t first = row["kaifu_day"][0].i() - 1 - DateUtil::openday();
    bool isOver = DateUtil::activityIsEnd(row["open_time"][0].i(), row["open_time"][1].i()) == DateUtil::Over;
    int32_t days = first >= isOver ? first : daysUntil(row["open_week"], isOver);
    std::string time = DateUtil::getShijianTime(row["open_time"][0].i());
    if (days == 0) return "今天" + time;
    return (days == 1 ? "明天" : std::to_string(days) + "天后") + time;
}

const CityData* LongChengControl::getData() {
    if (dataObj) return &*dataObj;
    s_data();
    return nullptr;
}

namespace {

const Refusal cityWork(ByCode, {raiseCity, appointInCity, buyInCity, claimCitySalary, fetchBrick, deliverBrick,
                                askGranary, publishCityTask, occupyCity});
const Refusal cityState(ByCode | Silent, {askCityShop, askCity, askCityBricks, askCityMaster});

constexpr int32_t pillarType = 398;

// Whoever has reached the pillar takes it for his side, if nobody drives him away. His own one only talks, and the
// dragon comes first.
void occupy(int32_t npc) {
    constexpr int32_t flagState = 10, pillarGuarded = -2651;
    const Battlefield::Phase& battle = session<Battlefield>().phase;
    bool isOurs = battle.zhanling == myself().getLongChengIndex();
    if (isOurs && !table("npc_show")[npc].isNull())
        UIopenManager::Open({"renwu", pillarType, MenuParams::OPEN, NpcTag{pillarType, npc}});
    if (isOurs) return;
    if (battle.type || !session<Battlefield>().left()) return AlertCode(Texts::notBegun);
    if (!battle.boosdied) return AlertCode(pillarGuarded);
    auto& work = session<NewHeroZhaoHuan>();
    if (!work.showView([] { session<LongChengControl>().s_zhanLing(); }, NewHeroZhaoHuan::Occupy)) return;
    work.needSend = true;
    SendEvent(Events::longcheng_zhanling, flagState, 1);
}

const Controller<LongChengControl> control;
const NpcService pillar(pillarType, occupy, Map_LCZC);
const Answer coins(MoneyUtil::cityCoins, [] { return int64_t{session<LongChengControl>().shopObj.longbi}; });
const Answer posts(Hooks::appoint, [](int32_t what, const FriendVO& other) {
    session<LongChengControl>().s_renming(static_cast<LongChengControl::Appointment>(what), other.id, other.name);
});

// For scripts.
const Offer<&LongChengControl::s_lvlup, &LongChengControl::s_renming, &LongChengControl::s_shop,
            &LongChengControl::s_data, &LongChengControl::s_buy, &LongChengControl::s_award,
            &LongChengControl::s_zhuanInfo, &LongChengControl::s_chengZhuan, &LongChengControl::s_completeZhuan,
            &LongChengControl::s_laiangcang, &LongChengControl::s_fabu, &LongChengControl::s_chengzhu,
            &LongChengControl::s_zhanLing, &LongChengControl::canExe, &LongChengControl::IsMyZhenYing,
            &LongChengControl::canFaBu, &LongChengControl::showTaskTime>
    forScripts;

struct ShownMember {
    int64_t id;
    std::string name;
    int32_t type;  // his post
};
struct ShownCity {
    int32_t lvl, money;
    int64_t id;  // the lord's, as all up to his sex
    std::string name;
    int32_t fun, sex;
    std::vector<CityOfficer> item;
    std::vector<ShownMember> list;
};
std::optional<ShownCity> shownCity() {
    const auto& data = city().dataObj;
    if (!data) return {};
    const CityOfficer& lord = data->lord;
    ShownCity shown{data->lvl, data->money, lord.id, lord.name, lord.fun, lord.sex, data->item, {}};
    for (const CityMember& member : data->list)
        shown.list.push_back({member.id, member.name, city().canExe(member.id)});
    return shown;
}
struct ShownShop {
    int32_t longbi, money, lvl, num;
    std::map<int32_t, int32_t> dic;  // bought, by the place of a row
};
ShownShop shownShop() {
    const CityShop& shop = city().shopObj;
    ShownShop shown{shop.longbi, shop.money, shop.lvl, static_cast<int32_t>(shop.bought.size()), {}};
    for (const CityBought& ware : shop.bought) shown.dic[ware.index] = ware.count;
    return shown;
}
struct ShownMaster {
    int64_t chenzhuid;
    std::string chengzhuname;
    int32_t chengzhufun, chengzhusex;
    std::shared_ptr<UsData> data;  // what he looks like
};
ShownMaster shownMaster() {
    const CityMaster& master = city().chengzhuobj;
    auto player = std::make_shared<UsData>(playerOf(master.chengzhusex, master.chengzhufun, master.worn));
    return {master.chenzhuid, master.chengzhuname, master.chengzhufun, master.chengzhusex, std::move(player)};
}
const Offer<&LongChengControl::zhuanInfo, &LongChengControl::LongZhuId> kept;
const OfferAs keptOfCity[] = {
    {"LongChengControl.chengzhuobj", Told{shownMaster}},
    {"LongChengControl.dataObj", Told{shownCity}},
    {"LongChengControl.getData",
     [] {
         city().getData();
         return shownCity();
     }},
    {"LongChengControl.shopObj", Told{shownShop}},
    {"LongChengControl.fabuid", Told{[] { return city().liangcang.fabuid; }}},
    {"LongChengControl.fabuTime", Told{[] { return city().liangcang.fabuTime; }}},
    {"LongChengControl.jishanum", Told{[] { return city().liangcang.jishanum; }}},
    {"LongChengControl.fabuTaskID", Told{[] { return city().fabuTaskID(); }}},
    {"LongChengControl.maxnum", Told{[] { return city().maxnum(); }}},
};

}  // namespace
