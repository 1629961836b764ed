#include "features/bosses/hub/WorldDataMange.h"

#include "base/lists.h"
#include "config/GlobalConfig.h"
#include "features/bosses/hub/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemConst.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "screens/panels/SystemOpen.h"
#include "screens/Watcher.h"
#include "screens/widgets/Color.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "velm/UILabel.h"
#include "world/replication/FlyControl.h"
#include "world/replication/updates.h"

namespace {

constexpr int32_t conditions = 215380, ringNames = 170033, tabNames = 215262, nextScroll = 215517;

const Value& groups() { return table("scene_boss"); }

// The first of a world speaks for the group there; nothing when there is none.
const Value* headOf(const Value& group, int32_t world) {
    auto rows = group.items();
    return findIn(rows, world, [](const Value& row) { return row.i("type"); });
}

std::string ringName(int32_t amount) {
    int32_t tier = amount / 8;
    return languageList(ringNames, static_cast<size_t>(tier > 0 ? tier - 1 : 0));
}

// How a station's condition is told: a text of the list, and what stands in it.
struct Condition {
    int32_t code;
    size_t text;
    std::string (*value)(int32_t amount);
};
std::string plain(int32_t amount) { return std::to_string(amount); }
constexpr Condition told[] = {
    {MoneyUtil::Yuanbao, 8, [](int32_t amount) { return MoneyUtil::getMoneyStr(amount, MoneyUtil::Yuanbao); }},
    {MoneyUtil::BoundYuanbao, 8,
     [](int32_t amount) { return MoneyUtil::getMoneyStr(amount, MoneyUtil::BoundYuanbao); }},
    {10, 6, plain},
    {114, 2, plain},
    {101, 3, ringName},
    {103, 7, [](int32_t title) { return table("title")["title"][title].s("name"); }},
    {104, 5, [](int32_t level) { return ItemConst::TeQuanName(static_cast<size_t>(std::max(level, 1) - 1)); }},
    {105, 4, plain},
    {107, 9, plain},
};

std::string chuansBoo(int32_t code, int32_t amount) {
    if (code == MoneyUtil::XMJZ) return plain(amount);
    if (ItemConst::isItem(code)) {
        std::string name = table("item")[code].s("name");
        return name.empty() ? "" : fillIn(languageList(conditions, 8), {name + "x" + plain(amount)});
    }
    for (const Condition& condition : told)
        if (condition.code == code) return fillIn(languageList(conditions, condition.text), {condition.value(amount)});
    return "";
}

const OfferAs conditionText("WorldDataMange.chuansBoo", chuansBoo);
const Answer scrolls(MoneyUtil::bossScrolls, [] { return int64_t{session<WorldDataMange>().juanNum()}; });

}  // namespace

WorldDataMange::WorldDataMange() {
    reply(listBossLives, [this](const BossLives& lives) {
        if (lives.kind != BossLives::World) return;
        shijieBossrr = lives.groups;
        scrolls_ = lives.itemnum;
        timenum_ = lives.timenum;
        SendEvent(Events::bossjuanzhou_info);
    });
    // Perhaps the next one begins to be waited for now, or none comes any more.
    addEvent(Events::refreshshijie_boss, [this](std::optional<int32_t> scrolls) {
        scrolls_ = scrolls.value_or(scrolls_);
        SendEvent(Events::bossjuanzhou_info);
        SendEvent(Events::boss_refresh_info, int32_t{BossLives::World});
    });
}

std::vector<WorldDataMange::Group> WorldDataMange::getListBoss(int32_t tab, int32_t world) const {
    std::vector<Group> all;
    for (const Value::Field& group : groups().fields())
        if (const Value* head = headOf(group.value, world); head && head->i("table") == tab)
            all.push_back({group.key.i(), head});
    sortBy(all, [](const Group& group) { return group.stype; });
    return all;
}

std::vector<std::string> WorldDataMange::getTabButton(int32_t world) const {
    std::vector<std::string> names;
    while (!getListBoss(static_cast<int32_t>(names.size()), world).empty())
        names.push_back(languageList(tabNames, names.size()));
    return names;
}

std::vector<WorldDataMange::Place> WorldDataMange::getBossItemArr(int32_t group, int32_t world) const {
    std::vector<Place> all;
    for (const Value& row : groups()[group].items()) {
        if (row.i("type") != world) continue;
        int32_t scene = row.i("scene"), lvl = table("scene")[scene].i("lvl");
        Place place{group, &row, table("scene")[scene].s("name"), zhuanHuan(lvl), lvl, Open, 0};
        std::string path = row.s("path");
        if (auto door = split(path, ','); door.size() == 2) {
            place.station = Value(door[0]).i();
            place.index = Value(door[1]).i();
            std::string price = tiaoStr(place.station, place.index);
            bool isOpen = FlyToMapControl::chuansongBoo(place.station, place.index, Silently);
            if (!price.empty()) place.dece = price;
            place.gobool = !isOpen ? Closed : price.empty() ? Open : OpenForPrice;
        } else if (!reachLvl(lvl, Silently)) {
            place.gobool = TooLow;
        }
        for (const WorldBosses& known : shijieBossrr)
            for (const WorldBosses::Place& one : known.data)
                if (known.type == group && one.scenId == scene) place.num = std::max(one.num, 0);
        all.push_back(std::move(place));
    }
    sortBy(all,
           [world](const Place& place) { return std::pair(place.gobool, world ? place.data->i("scene") : place.lvl); });
    return all;
}

std::string WorldDataMange::tiaoStr(int32_t station, int index) {
    const Value& row = table("post")[station];
    return chuansBoo(row["type1"][index].i(), row["type1_num"][index].i());
}

std::optional<WorldDataMange::Group> WorldDataMange::getTabData(int32_t world) const {
    constexpr int32_t lastGroup = 100;
    if (!qmboss) return {};
    for (const Value::Field& group : groups().fields()) {
        bool isWanted = qmboss < lastGroup ? group.key.i() == qmboss : any(group.value.items(), [&](const Value& row) {
            return row.i("type") == world && isIn(row, qmboss);
        });
        if (const Value* head = headOf(group.value, world); isWanted && head) return Group{group.key.i(), head};
    }
    return {};
}

bool WorldDataMange::isIn(const Value& place, int32_t monster) {
    return any(place["monster"].items(), [&](const Value& one) { return one.i() == monster; });
}

int32_t WorldDataMange::most() { return table("fight_sundry")[21][0].i(); }

void WorldDataMange::setbossnums(UILabel& count) {
    follow(count, [] { return session<WorldDataMange>().juanNum(); }).tell([count = &count](int32_t scrolls) {
        count->text(std::to_string(scrolls) + "/" + std::to_string(most()));
        count->color(scrolls >= most() ? Color::GREEN : Color::RED);
    });
}

void WorldDataMange::setbosstimenums(UILabel& next) {
    follow(next, [] {
        int32_t next = session<WorldDataMange>().timenum_;
        return next < 0 ? 0 : std::max(GlobalConfig::daojishi(next), 0);
    }).tell([next = &next](int32_t left) {
        next->text(left ? language(nextScroll, DateUtil::getPeriodTimes_b(left)) : "");
    });
}

static const OnFight counted(23, [](PlayerData&, int32_t, int32_t, int32_t count) {
    SendEvent(Events::refreshshijie_boss, count);
});
static const Controller<WorldDataMange> registered;
struct Hunted {
    int32_t boss;
};
static const OfferAs worldOnBlackboard[] = {
    {"GlobalVar.qmboss", Told{[]() -> std::optional<Hunted> {
         int32_t boss = session<WorldDataMange>().qmboss;
         return boss ? std::optional(Hunted{boss}) : std::nullopt;
     }}},
    {"GlobalVar.qmboss=",
     [](std::optional<Hunted> wanted) { session<WorldDataMange>().qmboss = wanted ? wanted->boss : 0; }},
    {"GlobalVar.shijieBossrr", &WorldDataMange::shijieBossrr},
    {"GlobalVar.bossdataObj", Told{[] {
         const auto& own = session<WorldDataMange>();
         return Value::object({{"itemnum", own.juanNum()}, {"timenum", own.timenum()}});
     }}},
};
