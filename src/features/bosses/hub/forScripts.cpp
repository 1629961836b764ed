// For scripts: the bosses of the open world and the world bosses. Scripts name a set of bosses by a word, and expect
// the bosses as records with their ids.
#include "base/lists.h"
#include "config/GlobalConfig.h"
#include "features/bosses/hub/BossTiaoZhanMangeS.h"
#include "features/bosses/hub/WorldDataMange.h"
#include "gamedata/Definitions.h"
#include "gamedata/rowIds.h"
#include "screens/panels/rules.h"
#include "script/Offer.h"
#include "velm/UILabel.h"

namespace {

using Bosses = BossTiaoZhanMangeS;

// This list is searched both ways: getShowDic() goes from the word to the set, BossBiaoQian() from
// the set to the word. The second compares the set's number with "type" in the table, so the
// numbers of the sets must agree with the table.
constexpr std::pair<std::string_view, Bosses::Set> sets[] = {
    {"xiyou", Bosses::ForLevels}, {"jingdian", Bosses::Classic}, {"kuafu", Bosses::Island}};

struct Page {
    int32_t yeqian;
    std::string yeqianname;
};
// bossesOf() fills this by position. Numbers stand side by side here, so two of them changed in
// order would still compile and give scripts wrong values.
struct ListedBoss {
    int32_t id;
    Value data;
    std::string type;
    int32_t sort, yeqian;
    std::string yeqianname;
    int32_t st;    // 1 alive, 2 killed
    int32_t sele;  // 1 if the player wants to be reminded of the boss
};
std::vector<Page> getTabrr(Bosses::Set set) {
    std::vector<Page> pages;
    for (const auto& [number, name] : session<Bosses>().getTabrr(set)) pages.push_back({number, name});
    return pages;
}
std::vector<ListedBoss> bossesOf(Bosses::Set set, const Page& page) {
    constexpr int32_t alive = 1, killed = 2;
    std::vector<ListedBoss> bosses;
    for (const Bosses::Entry& boss : session<Bosses>().allOf(set, page.yeqian)) {
        Value row = *boss.row;
        // The id goes into the row itself, so that a script that gets nothing but the rows, as
        // from getDatarr(), can still tell the bosses apart.
        row.set("id", boss.id);
        bosses.push_back({boss.id, row, "boss_liebiao", row.i("sort"), page.yeqian, page.yeqianname,
                          boss.isKilled ? killed : alive, session<Bosses>().wantsToHear(boss.id)});
    }
    return bosses;
}
// Puts the bosses of all pages into one list, page after page. A boss that stands on two pages
// comes twice.
std::vector<Value> getDatarr(Bosses::Set set) {
    std::vector<Value> rows;
    for (const Page& page : getTabrr(set))
        for (const ListedBoss& boss : bossesOf(set, page)) rows.push_back(boss.data);
    return rows;
}
// The bosses of a set by the numbers of their pages, or null for an unknown name.
ScriptValue getShowDic(const std::string& name) {
    for (auto [known, set] : sets) {
        if (known != name) continue;
        // The keys are texts: the bosses of page 3 stand under "3". A page without bosses keeps
        // its key, with an empty list.
        auto pages = std::make_shared<ScriptMap>();
        for (const Page& page : getTabrr(set)) pages->set(std::to_string(page.yeqian), toScript(bossesOf(set, page)));
        return pages;
    }
    return nullptr;
}
// The name of the set to which a boss belongs, or an empty text.
std::string BossBiaoQian(int32_t boss) {
    // A boss without a row in this table belongs to no set. The test for a null row stands before
    // its type is read.
    const Value& row = table("scene_elite")[boss];
    for (auto [name, set] : sets)
        if (!row.isNull() && row.i("type") == set) return std::string(name);
    return "";
}

// The scenes of a boss, and when it comes back to each of them.
struct Lives {
    int32_t id, mapNum;
    std::vector<BossLife::Place> arr;
};
// Finds a boss in one of the server's lists: 0 for the open world, 1 for other servers, 2 for the island.
std::optional<Lives> ishaveMoster(int32_t list, int32_t boss) {
    auto lists = session<Bosses>().allBossrrd();
    // The cast turns a negative number into a very large one, so this one test refuses both -1 and
    // a number past the last list.
    if (static_cast<size_t>(list) >= lists.size()) return {};
    const BossLife* known = findIn(lists[static_cast<size_t>(list)], boss, &BossLife::id);
    if (!known) return {};
    // The scenes are copied into the answer, because the found boss belongs to the local lists.
    return Lives{boss, static_cast<int32_t>(known->arr.size()), known->arr};
}
// Looks at the first scene alone, and doesn't compare its time with the present. Times of 0 and
// 500 give false, 500 and 0 give true. A boss that isn't in the list, or has no scenes, gives
// false.
bool isMosterJihuo(int32_t list, int32_t boss) {
    auto lives = ishaveMoster(list, boss);
    return lives && !lives->arr.empty() && lives->arr[0].lasttime > 0;
}

const Offer<&Bosses::gotoIndex> known;
const OfferProperty goal("gotoIndex", &Bosses::gotoIndex);
// The texts are the names for scripts. getDieTimeNum gives a time back unchanged while daojishi()
// is above 0 for it, and otherwise 0.
const OfferAs lists[] = {
    {"BossTiaoZhanMangeS.SysTem", Told{[] {
         std::vector<int32_t> all;
         for (const auto& set : sets) all.push_back(set.second);
         return all;
     }}},
    {"BossTiaoZhanMangeS.bossXingObj", Told{[] { return session<Bosses>().bossXingObj(); }}},
    {"BossTiaoZhanMangeS.gotoIndex=", [](int32_t boss) { session<Bosses>().gotoIndex = boss; }},
    {"BossTiaoZhanMangeS.getTabrr", getTabrr},
    {"BossTiaoZhanMangeS.getDatarr", getDatarr},
    {"BossTiaoZhanMangeS.getShowDic", getShowDic},
    {"BossTiaoZhanMangeS.BossBiaoQian", BossBiaoQian},
    {"BossTiaoZhanMangeS.getDieTimeNum",
     [](int32_t second) { return GlobalConfig::daojishi(second) > 0 ? second : 0; }},
    {"BossTiaoZhanMangeS.ishaveMoster", ishaveMoster},
    {"BossTiaoZhanMangeS.isMosterJihuo", isMosterJihuo},
    {"BossTishiGan.getBossVo",
     [](int32_t boss, std::string set) {
         // Every word except "kuafu" leads to the open world, even an unknown one. List 1 can't be
         // reached this way.
         constexpr int32_t openWorld = 0, island = 2;
         return ishaveMoster(set == "kuafu" ? island : openWorld, boss);
     }},
    {"BossTishiGan.getIndexs", &Bosses::getIndexs},
    {"BossTishiGan.showTishi", [] { return RedDot::isOn("bossshuaxin"); }},
};

using World = WorldDataMange;

struct WorldTab {
    int32_t tbtype;
    std::string bname;
};
// Here ptype and tabtype repeat the world and the tab that the script asked for, while stype is
// the group's own number.
struct WorldGroup {
    int32_t stype;
    std::string name;
    int32_t ptype, tabtype;
    Value item_show, kaifuday;
};
struct WorldPlace {
    int32_t type;
    Value data;
    int32_t ptype, scenId, lvl;
    std::string scename, dece;
    int32_t gobool;  // 1 open, 2 open for a price, 3 the player's level is too low, 4 closed
};
struct WorldCount {
    int32_t scenId, num;
};

std::vector<WorldPlace> placesOf(int32_t group, int32_t world) {
    std::vector<WorldPlace> all;
    // World::Place counts gobool from 0 and scripts count from 1, so an open place goes from 0 to
    // 1 and a closed one from 3 to 4.
    for (const World::Place& place : session<World>().getBossItemArr(group, world))
        all.push_back({group, *place.data, world, place.data->i("scene"), place.lvl, place.scename, place.dece,
                       place.gobool + 1});
    return all;
}
// Gives the first place of the group where the monster is found, or nothing. The world comes last
// here, but second in placesOf().
std::optional<WorldPlace> getSinlType(int32_t group, int32_t monster, int32_t world) {
    for (const WorldPlace& place : placesOf(group, world))
        if (World::isIn(place.data, monster)) return place;
    return {};
}
// The ids of this table are the numbers of the groups, so they can be passed on as `group`.
std::vector<int32_t> dataAll() { return rowIds(table("scene_boss")); }
const OfferAs worldBosses[] = {
    {"WorldDataMange.dataAll", dataAll},
    {"WorldDataMange.getSinleData", [](int32_t group) { return table("scene_boss")[group]; }},
    {"WorldDataMange.getTabButton",
     [](int32_t world) {
         std::vector<WorldTab> tabs;
         // The size is read before the new tab is added, so the tabs are numbered from 0: two
         // names get 0 and 1.
         for (const std::string& name : session<World>().getTabButton(world))
             tabs.push_back({static_cast<int32_t>(tabs.size()), name});
         return tabs;
     }},
    {"WorldDataMange.getListBoss",
     [](int32_t world, int32_t tab) {
         std::vector<WorldGroup> all;
         // Scripts give the world first, but WorldDataMange takes the tab first. Both are plain
         // numbers, so a mix-up would not be noticed by the compiler.
         for (const auto& [stype, row] : session<World>().getListBoss(tab, world))
             all.push_back({stype, row->s("name"), world, tab, (*row)["show"], (*row)["kaifuday"]});
         return all;
     }},
    {"WorldDataMange.getBossItemArr", placesOf},
    {"WorldDataMange.getSinlType", getSinlType},
    {"WorldDataMange.getTabData",
     [](int32_t monster, int32_t world) {
         std::optional<WorldPlace> found;
         // After the first hit the other groups are passed over, so the earliest group in
         // dataAll() wins.
         for (int32_t group : dataAll())
             if (!found) found = getSinlType(group, monster, world);
         return found;
     }},
    {"WorldDataMange.singleBoo",
     [](int32_t group, int32_t scene) {
         std::optional<WorldCount> count;
         // The script names no world, so all three are searched. A later hit replaces an earlier
         // one: with 2 bosses for the scene in world 0 and 5 in world 2, the answer is 5. It stays
         // empty if the group doesn't have the scene.
         for (int32_t world : {0, 1, 2})
             for (const World::Place& place : session<World>().getBossItemArr(group, world))
                 if (place.data->i("scene") == scene) count = {scene, place.num};
         return count;
     }},
    {"WorldDataMange.bossCanlvl",
     [](int32_t low, int32_t high) {
         // Scripts pass the two bounds separately, while the function takes them as one list with
         // the lower bound first.
         return Bosses::bossCanlvl(std::vector<Value>{low, high});
     }},
    {"WorldDataMange.bossReachLvl",
     [](int32_t low, int32_t high) {
         return Bosses::bossReachLvl(std::vector<Value>{low, high});
     }},
    {"WorldDataMange.isTeshuTask", &Bosses::isTeshuTask},
    {"WorldDataMange.setbossnums",
     [](UILabel* count) {
         // A script may pass no label, and a null pointer must not be turned into the reference
         // that setbossnums() takes.
         if (count) World::setbossnums(*count);
     }},
    {"WorldDataMange.setbosstimenums",
     [](UILabel* next) {
         if (next) World::setbosstimenums(*next);
     }},
};
const Offer<&World::juanNum, &World::tiaoStr> prices;

}  // namespace
