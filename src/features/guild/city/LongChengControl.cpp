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
    addEvent(Events::minmapChangeid, &LongChengControl::requestIfInCity);
    listenForCity();
    listenForWork();
}

// This is also called at the beginning of a day, when the salary, the shop and the bricks begin anew.
void LongChengControl::start() {
    if (MapUtil::here() == MAP_LONGCHENG) requestIfInCity(MAP_LONGCHENG);
}

// Requests all data when the player enters the dragon city. In other scenes his character carries no brick.
void LongChengControl::requestIfInCity(int32_t scene) {
    if (scene != MAP_LONGCHENG) return avatar().body->addeffBuyName("zhuan", "");
    s_shop();
    s_data();
    s_laiangcang();
    s_zhuanInfo();
    s_chengzhu();
}

// The data of the city, its shop and its ruler.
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
        s_shop();  // for the new number of the player's coins
    });
    reply(askCityMaster, [this](const CityMaster& master) {
        chengzhuobj = master;
        SendEvent(Events::lcchengzhuinfo);
    });
    addEvent({Events::longchengzhanchenginfo, Events::changemapmoster}, &LongChengControl::markPillar);
}

// The work for the city: bricks for its wall, and the task for its granary. Each event tells the windows that the data
// has changed.
void LongChengControl::listenForWork() {
    reply(askCityBricks, [this](const CityBricks& bricks) {
        zhuanInfo = bricks;
        showCarriedBrick();
        SendEvent(Events::lczhuaninfo);
    });
    reply({fetchBrick, deliverBrick}, [this] { s_zhuanInfo(); });  // requests the bricks again
    reply(askGranary, [this](const CityGranary& granary) {
        liangcang = granary;
        SendEvent(Events::longchengliangcang);
    });
    reply(publishCityTask, [this] {
        Alert("发布成功");
        s_laiangcang();  // requests the granary again
    });
}

void LongChengControl::showCarriedBrick() const {
    std::string brick = zhuanInfo.lvl ? "zhuan" + std::to_string(zhuanInfo.lvl) : "";
    avatar().body->addeffBuyName("zhuan", brick, false, -50, 90);
}

// Shows above the dragon pillar which side holds it.
void LongChengControl::markPillar() {
    int32_t side = session<Battlefield>().phase.zhanling;
    std::string nameOfSide = side ? "wenzi_" + std::to_string(side) : "";
    session<ThingSprite>().eachThing([&](Thing& thing) {
        if (thing.data().cid == LongZhuId) thing.body->addeffBuyName("zhenying", nameOfSide, false, 0, 170);
    });
}

static Asking askToAppoint(int32_t what, int64_t id, const std::string& name) {
    constexpr int32_t askToHandOver = 215498, askToMakeVice = 215508;
    Order send{[](int32_t what, int64_t id) { Send(appointInCity, what, id); }, what, id};
    if (what == LongChengControl::Dismiss) return {.yes = send};
    int32_t question = what == LongChengControl::HandOver ? askToHandOver : askToMakeVice;
    return {language(question, Html(name).markup), send};
}

void LongChengControl::s_renming(Appointment what, int64_t id, const std::string& name) {
    MyAlert({askToAppoint, int32_t{what}, id, name});
}

LongChengControl::Post LongChengControl::canExe(int64_t role) const {
    if (!dataObj || !role) return None;
    if (role == dataObj->lord.id) return Lord;
    bool isVice = any(dataObj->item, [&](const CityOfficer& vice) { return vice.id == role; });
    return isVice ? ViceLord : None;
}

bool LongChengControl::IsMyZhenYing() const {
    int64_t master = chengzhuobj.chenzhuid;
    return master && sideOf(master) == myself().getLongChengIndex();
}

bool LongChengControl::canFaBu() const {
    if (!liangcang.fabuid) return true;
    bool isRunning = showTaskTime() > 0 && liangcang.jishanum < granaryRow().i("kill_num");
    bool wasPublishedToday = DateUtil::isOneDay(GlobalConfig::serverTime(), int64_t{liangcang.fabuTime} * 1000);
    return !isRunning && !wasPublishedToday;
}

int32_t LongChengControl::showTaskTime() const {
    if (!liangcang.fabuid || !liangcang.fabuTime) return 0;
    return GlobalConfig::daojishi(int64_t{liangcang.fabuTime} + granaryRow().i("task_time"));
}
const Value& LongChengControl::granaryRow() const { return table("guojia_liangcang")[liangcang.fabuid]; }

std::string LongChengControl::openingText() {
    constexpr int32_t warForCity = 58;
    const Value& row = table("activity")[warForCity];
    int32_t start = row["open_time"][0].i(), end = row["open_time"][1].i();
    bool isOverToday = DateUtil::activityIsEnd(start, end) == DateUtil::Over;
    // The first war takes place on a fixed day after the opening of the server, all others on fixed week days.
    int32_t daysToFirstWar = row["kaifu_day"][0].i() - 1 - DateUtil::openday();
    bool isFirstWarAhead = daysToFirstWar >= (isOverToday ? 1 : 0);
    int32_t days = isFirstWarAhead ? daysToFirstWar : daysUntil(row["open_week"], isOverToday);

    std::string time = DateUtil::getShijianTime(start);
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

void talkToPillar(int32_t npc) {
    bool hasText = !table("npc_show")[npc].isNull();
    if (hasText) UIopenManager::Open({"renwu", pillarType, MenuParams::OPEN, NpcTag{pillarType, npc}});
}

// Shows a bar that fills. When it is full, the pillar belongs to the player's side.
void beginToOccupy() {
    constexpr int32_t occupyingState = 10;
    auto& progressBar = session<NewHeroZhaoHuan>();
    bool hasBegun = progressBar.showView([] { session<LongChengControl>().s_zhanLing(); }, NewHeroZhaoHuan::Occupy);
    if (!hasBegun) return;
    progressBar.needSend = true;  // the server is told if the player moves away
    SendEvent(Events::longcheng_zhanling, occupyingState, 1);
}

// The player taps the dragon pillar. If it belongs to another side, he begins to take it for his own side. That needs a
// moment without moving, and the dragon that guards the pillar has to be dead. A pillar of his own side only talks to
// him.
void tapPillar(int32_t npc) {
    constexpr int32_t pillarIsGuarded = -2651;
    const Battlefield::Phase& battle = session<Battlefield>().phase;
    int32_t holder = battle.zhanling, ownSide = myself().getLongChengIndex();
    bool isFought = !battle.type && session<Battlefield>().left(), isDragonDead = battle.boosdied;
    if (holder == ownSide) talkToPillar(npc);
    else if (!isFought) AlertCode(Texts::notBegun);
    else if (!isDragonDead) AlertCode(pillarIsGuarded);
    else beginToOccupy();
}

const Controller<LongChengControl> control;
const NpcService pillar(pillarType, tapPillar, Map_LCZC);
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

// The records below have the fields that scripts know, while the game's own records follow the messages.

struct ShownMember {
    int64_t id;
    std::string name;
    int32_t type;  // the member's post: a LongChengControl::Post
};
struct ShownCity {
    int32_t lvl, money;
    int64_t id;  // the id, name, class and gender belong to the lord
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
    std::map<int32_t, int32_t> dic;  // how often each item was bought, by its index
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
    std::shared_ptr<UsData> data;  // his appearance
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
