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

constexpr int32_t conditionTexts = 215380, ringNames = 170033, tabNames = 215262, nextScrollText = 215517;

const Value& groups() { return table("scene_boss"); }

// Returns the first row of a group for this world, which stands for the whole group. Null if the group has no bosses
// there.
const Value* headOf(const Value& group, int32_t world) {
    auto rows = group.items();
    return findIn(rows, world, [](const Value& row) { return row.i("type"); });
}

std::string ringName(int32_t amount) {
    constexpr int32_t amountPerTier = 8;
    int32_t tier = amount / amountPerTier;
    return languageList(ringNames, static_cast<size_t>(tier > 0 ? tier - 1 : 0));
}

// How a condition of a station is written: `text` is its place in the list of texts, and `value` returns what is filled
// in.
struct Condition {
    int32_t code;
    size_t text;
    std::string (*value)(int32_t amount);
};
std::string plain(int32_t amount) { return std::to_string(amount); }
constexpr Condition conditions[] = {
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

// Writes a condition of a station as text. `code` is a kind of money, an item, or another number of the table above. An
// unknown code gives an empty text.
std::string chuansBoo(int32_t code, int32_t amount) {
    constexpr size_t priceText = 8;
    if (code == MoneyUtil::XMJZ) return plain(amount);
    if (ItemConst::isItem(code)) {
        std::string name = table("item")[code].s("name");
        return name.empty() ? "" : fillIn(languageList(conditionTexts, priceText), {name + "x" + plain(amount)});
    }
    const Condition* condition = findIn(conditions, code, &Condition::code);
    return condition ? fillIn(languageList(conditionTexts, condition->text), {condition->value(amount)}) : "";
}

const OfferAs conditionText("WorldDataMange.chuansBoo", chuansBoo);
const Answer scrolls(MoneyUtil::bossScrolls, [] { return int64_t{session<WorldDataMange>().juanNum()}; });

}  // namespace

// Keeps the server's answers about world bosses and scrolls.
WorldDataMange::WorldDataMange() {
    reply(listBossLives, [this](const BossLives& lives) {
        if (lives.kind != BossLives::World) return;
        shijieBossrr = lives.groups;
        scrolls_ = lives.itemnum;
        timenum_ = lives.timenum;
        SendEvent(Events::bossjuanzhou_info);
    });
    // The number of scrolls has changed. The server is asked again, because the time of the next scroll changes with
    // it.
    addEvent(Events::refreshshijie_boss, [this](std::optional<int32_t> scrolls) {
        scrolls_ = scrolls.value_or(scrolls_);
        SendEvent(Events::bossjuanzhou_info);
        SendEvent(Events::boss_refresh_info, int32_t{BossLives::World});
    });
}

std::vector<WorldDataMange::Group> WorldDataMange::getListBoss(int32_t tab, int32_t world) const {
    std::vector<Group> groupsOfTab;
    for (const Value::Field& group : groups().fields()) {
        const Value* head = headOf(group.value, world);
        if (head && head->i("table") == tab) groupsOfTab.push_back({group.key.i(), head});
    }
    sortBy(groupsOfTab, [](const Group& group) { return group.stype; });
    return groupsOfTab;
}

std::vector<std::string> WorldDataMange::getTabButton(int32_t world) const {
    std::vector<std::string> names;
    while (!getListBoss(static_cast<int32_t>(names.size()), world).empty())
        names.push_back(languageList(tabNames, names.size()));
    return names;
}

// Sets in `place` how the player gets there, and what he needs for it. The column "path" has a station and the number
// of the scene in its list, as "12,0". Without a station only the player's level counts.
static void setWay(WorldDataMange::Place& place) {
    std::string path = place.data->s("path");
    auto door = split(path, ',');
    bool hasStation = door.size() == 2;
    if (!hasStation) {
        place.gobool = reachLvl(place.lvl, Silently) ? WorldDataMange::Open : WorldDataMange::TooLow;
        return;
    }
    place.station = Value(door[0]).i();
    place.index = Value(door[1]).i();
    std::string price = WorldDataMange::tiaoStr(place.station, place.index);
    if (!price.empty()) place.dece = price;
    bool isOpen = FlyToMapControl::chuansongBoo(place.station, place.index, Silently);
    if (!isOpen) place.gobool = WorldDataMange::Closed;
    else place.gobool = price.empty() ? WorldDataMange::Open : WorldDataMange::OpenForPrice;
}

// Returns the scenes in which a group of bosses lives. Those that the player can enter stand first. Scenes with the
// same condition are sorted by their levels, and in the worlds that only scripts use by their numbers.
std::vector<WorldDataMange::Place> WorldDataMange::getBossItemArr(int32_t group, int32_t world) const {
    std::vector<Place> places;
    for (const Value& row : groups()[group].items()) {
        if (row.i("type") != world) continue;
        int32_t scene = row.i("scene"), level = table("scene")[scene].i("lvl");
        Place place{group, &row, table("scene")[scene].s("name"), zhuanHuan(level), level, Open, 0};
        setWay(place);
        // The server has sent how many bosses are alive there.
        for (const WorldBosses& bosses : shijieBossrr)
            for (const WorldBosses::Place& known : bosses.data)
                if (bosses.type == group && known.scenId == scene) place.num = std::max(known.num, 0);
        places.push_back(std::move(place));
    }
    sortBy(places, [world](const Place& place) {
        int32_t order = world ? place.data->i("scene") : place.lvl;
        return std::pair(place.gobool, order);
    });
    return places;
}

std::string WorldDataMange::tiaoStr(int32_t station, int index) {
    const Value& row = table("post")[station];
    return chuansBoo(row["type1"][index].i(), row["type1_num"][index].i());
}

// Returns the group of the monster to which a task or a link sends the player, or nothing. `qmboss` is the monster's
// number. Below 100 it is the number of the group itself.
std::optional<WorldDataMange::Group> WorldDataMange::getTabData(int32_t world) const {
    constexpr int32_t firstMonster = 100;
    if (!qmboss) return {};
    bool isGroupNumber = qmboss < firstMonster;
    auto hasMonster = [&](const Value& place) { return place.i("type") == world && isIn(place, qmboss); };
    for (const Value::Field& group : groups().fields()) {
        bool isWanted = isGroupNumber ? group.key.i() == qmboss : any(group.value.items(), hasMonster);
        if (!isWanted) continue;
        if (const Value* head = headOf(group.value, world)) return Group{group.key.i(), head};
    }
    return {};
}

bool WorldDataMange::isIn(const Value& place, int32_t monster) {
    return any(place["monster"].items(), [&](const Value& boss) { return boss.i() == monster; });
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
        int32_t nextScroll = session<WorldDataMange>().timenum_;
        return nextScroll < 0 ? 0 : std::max(GlobalConfig::daojishi(nextScroll), 0);
    }).tell([label = &next](int32_t seconds) {
        label->text(seconds ? language(nextScrollText, DateUtil::getPeriodTimes_b(seconds)) : "");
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
