#include "combat/Merchant.h"
#include "features/dungeons/events.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Scenes.h"
#include "gamedata/UrlManager.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "session/events.h"
#include "session/MainControl.h"
#include "velm/Label.h"
#include "velm/OfferRow.h"
#include "velm/UILoader.h"
#include "world/events.h"
#include "world/map/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/player/events.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"
#include "world/replication/FlyControl.h"
#include "worldmap_listUI.h"
#include "worldmapUI.h"

#include <map>

namespace {

constexpr int32_t randomScroll = 210200011, townScroll = 210200010;
constexpr size_t stepsADot = 3;
constexpr std::array crossroads{MAP_CAMP, MAP_STATION, MAP_THRONE};  // with more ways out than a list needs
constexpr double slice = 204.8;  // the picture shows whole tiles, and so a little more than the map

// Somebody or something in the list beside the map, and the way there.
struct Place {
    std::string name;
    AutoRouteVO way;
    bool isExit = false;
};

// The same as scripts list it: an NPC or a boss by its row, or the scene behind an exit.
struct ListedPlace {
    int32_t shuyu, posX, posY;
    std::optional<int32_t> srcId, goid;
    Place place() const {
        bool isExit = shuyu != 1;
        int32_t id = (isExit ? goid : srcId).value_or(0);
        AutoRouteVO way{.sceneId = MapUtil::here(), .thingId = isExit ? 0 : id, .cell = Cell{posX, posY}};
        return {table(isExit ? "scene" : "robot")[id].s("name"), way, isExit};
    }
};

struct MaxVewiListItem : worldmap_listUI {
    Place place;
    MaxVewiListItem() {
        combo_wp.scaleEffect = false;
        click(combo_wp, [this] { SendEvent(Events::player_automove, place.way, !place.isExit, place.isExit); });
    }
    void dataSource(const ListedPlace& listed) { dataSource(listed.place()); }
    void dataSource(const Place& shown) {
        place = shown;
        combo_wp.label(shown.name);
    }
};

Cell cellOf(const Value& row) { return {row.i("posX"), row.i("posY")}; }

// Some only stand on the map: on the list they would be too many.
bool isListed(int32_t monster) {
    constexpr int32_t first = 500500180, last = 500500187, kinds[] = {1, 2, 4, 8};
    return has(kinds, table("robot")[monster].i("boss")) && (monster < first || monster > last);
}

// At the crossroads, that the bosses of the main line are behind an exit is a surprise.
bool isSurprise(int32_t here, int32_t exit) {
    return (here == MAP_CAMP || here == MAP_THRONE) &&
           any(table("loop_boss").fields(), [&](const Value::Field& row) { return row.value.i("enter_id") == exit; });
}

bool isBoss(const Place& place) { return !place.isExit && std::to_string(place.way.thingId).starts_with('5'); }

// Where the middle of a word may stand that begins and ends on the map.
double inside(double middle, double half, double width) { return std::max(half, std::min(middle, width - half)); }

// First who talks, then the ways out, then the bosses.
std::vector<Place> places(int32_t here) {
    constexpr int32_t guide = 800500441;
    std::vector<Place> all;
    if (here == MAP_LONGCHENG) return all;
    const Value& scene = MapUtil::getScene(here);
    auto add = [&](const Value& row, int32_t id) {
        all.push_back({table("robot")[id].s("name"), {.sceneId = here, .thingId = id, .cell = cellOf(row)}});
    };
    for (const Value::Field& npc : scene["npc"].fields())
        if (!table("robot")[npc.value.i("srcId")].s("kind").empty()) add(npc.value, npc.value.i("srcId"));
    std::ranges::stable_partition(all, [](const Place& npc) { return npc.way.thingId == guide; });
    for (const Value& exit : scene["exits"].items())
        if (!exit.i("show") && !isSurprise(here, exit.i("id")))
            all.push_back({table("scene")[exit.i("id")].s("name"), {.sceneId = here, .cell = cellOf(exit)}, true});
    for (const Value::Field& monster : scene["monster"].fields())
        if (table("robot")[monster.key.i()].i("boss")) add(monster.value, monster.key.i());
    return all;
}

// The server tells it once, and the map may be opened for the first time much later.
struct MapNews : Owner {
    std::set<int32_t> fallen;  // bosses of a dungeon, which the list of elites doesn't know
    Cell chest{};              // on the island; nowhere when there is none

    MapNews() {
        addEvent(Events::mapChange, [this](int32_t scene) {
            if (scene == MapUtil::here()) return;  // only the link was lost
            fallen.clear();
            if (scene != Map_BIRNAL) chest = {};
        });
        addEvent(Events::updatebossstate, [this](int32_t boss, int32_t lives) {
            if (lives) fallen.erase(boss);
            else fallen.insert(boss);
        });
        addEvent(Events::baoxiangpos, [this](int32_t x, int32_t y) { chest = {x, y}; });
    }
};
const Controller<MapNews> news;
const OfferAs fallenForScripts("KuaFuDataControl.teamBossId", Told{[] {
                                   const auto& fallen = session<MapNews>().fallen;
                                   return std::vector(fallen.begin(), fallen.end());
                               }});

// The scene from above: who and what is where, the player, and the way that he is on. A tap leads him there.
class MaxmapView : public worldmapUI {
public:
    MaxmapView() {
        mapcon_.uirect = Rectangle{0, 0, maskimg.width(), maskimg.height()};
        mapcon_.scrollRect(*mapcon_.uirect);
        player_.offsetX(.5);
        player_.offsetY(.5);
        player_.rotationAble(true);
        for (UIBase3D* part : {static_cast<UIBase3D*>(&mapbit_), &marks_, &way_, static_cast<UIBase3D*>(&player_)})
            part->mouseEnabled = part->mouseChildren = false;
        click(mapcon_, &MaxmapView::mouseClick);
        click(btn_suiji, [this] { useHui(randomScroll); });
        click(but_huicheng, [this] { useHui(townScroll); });
        click(but_sj, [] { UIopenManager::Open({.type = "worldmap", .index = 1, .action = MenuParams::OPEN}); });
        addEvent(Events::playersendmaxmap, &MaxmapView::playerMove);
        addEvent(Events::playerstartmove, &MaxmapView::AddPlayerMoveShap);
        addEvent(Events::player_cancemove, &MaxmapView::PlayerCanelMove);
        addEvent(Events::setmaxmapscid, [this](int32_t) { setBitdata(); });
        addEvent(Events::player_jymonster, &MaxmapView::resechJY);
        addEvent(Events::baoxiangpos, &MaxmapView::addMarks);
        addEvent(Events::updatebossstate, &MaxmapView::setBossState);
        for (Button* station : {&btn_102, &btn_103, &btn_104, &btn_105})
            click(*station, [station] { session<FlyControl>().chuansong(Value(station->name).i()); });
    }
    void addedToStage() override { setBitdata(); }

private:
    void setBitdata() {
        thisScence_ = MapUtil::here();
        showGround();
        addMarks();
        std::vector<Place> listed = places(thisScence_);
        drop(listed,
             [](const Place& place) { return isBoss(place) && !isListed(static_cast<int32_t>(place.way.thingId)); });
        if (has(crossroads, thisScence_)) drop(listed, [](const Place& place) { return place.isExit; });
        list_xz.visible(!listed.empty());
        list_xz.array<MaxVewiListItem>(std::move(listed));
        if (!session<ThingSprite>().player()) return;
        playerMove();
        auto& way = avatar().pendingPath();
        AddPlayerMoveShap({way.begin(), way.end()});
    }
    void showGround() {
        mapbit_.load(UrlManager::getMaxmapurl(MapUtil::getEnterid()));
        const Grid& grid = session<MapData>().grid();
        auto share = [](int size) { return size / (std::ceil(size / slice) * slice); };
        mapbit_.setUVRect(0, 0, share(grid.width), share(grid.height));
        mapbit_.setSize(mapcon_.uirect->width, mapcon_.uirect->height);
    }
    void addMarks() {
        marks_.removeAllChild();
        bosses_.clear();
        std::set<std::string> named;  // where the main line fights a boss, those of one name share a mark
        std::vector<std::pair<Place, Image*>> marked;
        Cell chest = session<MapNews>().chest;
        if (thisScence_ == Map_BIRNAL && chest != Cell{}) {
            Image& made = mark("png.comp.xiaobaoxiang", chest);
            made.name = "baoxiang";
            marked.emplace_back(Place{.name = "宝箱"}, &made);  // by its looks it could be a part of the ground
        }
        for (Place& place : places(thisScence_)) {
            if (isBoss(place) && !named.insert(place.name).second && MapUtil::iS_Teshu()) continue;
            Image& made = mark(place.isExit    ? "png.comp.chukou"
                               : isBoss(place) ? "png.comp.hong"
                                               : "png.comp.lv",
                               *place.way.cell);
            if (isBoss(place)) bosses_[place.way.thingId] = &made;
            marked.emplace_back(std::move(place), &made);
        }
        std::vector<Rectangle> taken;
        for (const auto& [place, at] : marked)
            taken.push_back({at->x() - at->width() / 2, at->y() - at->height() / 2, at->width(), at->height()});
        std::ranges::stable_partition(marked, [](const auto& entry) { return entry.first.isExit; });
        for (const auto& [place, at] : marked) addName(place.name, *at, taken);
        resechJY();
    }
    Image& mark(std::string_view skin, Cell cell) {
        auto& made = marks_.add<Image>(skin);
        made.offsetX(.5);
        made.offsetY(.5);
        MapPoint place = onMap(MapUtil::getRealPosition(cell));
        made.setPosition(place.x, place.y);
        return made;
    }
    // Below the mark, or else above it. Where they crowd, some stand only in the list beside the map.
    void addName(const std::string& text, const Image& mark, std::vector<Rectangle>& taken) {
        constexpr double room = 160;
        auto name = make<Label>(text);
        name->size(16);
        name->align("center");
        name->setSize(room, 22);
        double width = name->textWidth(), middle = inside(mark.x(), width / 2, mapcon_.uirect->width);
        for (double y : {mark.y() + mark.height() / 2, mark.y() - mark.height() / 2 - name->height()}) {
            Rectangle area{middle - width / 2, y, width, name->height()};
            bool isOn = y >= 0 && area.bottom() <= mapcon_.uirect->height;
            if (!isOn || any(taken, [&](const Rectangle& other) { return area.intersection(other).width > 0; }))
                continue;
            name->setPosition(middle - room / 2, y);
            marks_.addChild(name);
            return taken.push_back(area);
        }
    }
    // Whoever has fallen is grey until he is back.
    void resechJY() {
        for (const EliteMonster& monster : session<MainControl>().JingYingMoster)
            setBossState(monster.mid, !monster.mstate);
        for (int32_t boss : session<MapNews>().fallen) setBossState(boss, false);
    }
    void setBossState(int32_t boss, int32_t lives) {
        if (auto known = bosses_.find(boss); known != bosses_.end()) known->second->gray(!lives);
    }
    void mouseClick() {
        const Grid& grid = session<MapData>().grid();
        MapPoint place{mapcon_.mouseX() * grid.width / mapcon_.uirect->width,
                       mapcon_.mouseY() * grid.height / mapcon_.uirect->height};
        Cell cell = MapUtil::getPosition(place);
        if (!session<MapData>().isWalk(cell)) return;
        fight().stophook();
        SendEvent(Events::player_automove, AutoRouteVO{.sceneId = thisScence_, .cell = cell});
    }
    void playerMove() {
        MapPoint place = onMap({avatar().x(), avatar().y()});
        player_.setPosition(place.x, place.y);
        player_.rotationZ((avatar().Dir() - 5) * 45);  // its picture points down
        if (++needShift_ < static_cast<int>(stepsADot)) return;
        needShift_ = 0;
        if (way_.numChildren()) way_.removeChildAt(0);
    }
    void AddPlayerMoveShap(const std::vector<Cell>& path) {
        PlayerCanelMove();
        for (size_t i = 1; i < path.size(); i += stepsADot) {
            auto& dot = way_.add<Image>("png.comp.lan");
            dot.offsetX(.5);
            dot.offsetY(.5);
            dot.scale(.6);
            MapPoint place = onMap(MapUtil::getRealPosition(path[i]));
            dot.setPosition(place.x, place.y);
        }
    }
    void PlayerCanelMove() {
        way_.removeAllChild();
        needShift_ = 0;
    }
    void useHui(int32_t item) {
        if (auto scroll = session<ItemDataManager>().getBagItemVoByCid(item)) return Hooks::usePros(scroll);
        alertLanguage(item == randomScroll ? 170018 : 170019);
        Merchant::offer(item);
    }
    MapPoint onMap(MapPoint place) const {
        const Grid& grid = session<MapData>().grid();
        return {place.x * mapcon_.uirect->width / std::max(grid.width, 1),
                place.y * mapcon_.uirect->height / std::max(grid.height, 1)};
    }

    UIBase3D& mapcon_ = addOver<UIBase3D>(maskimg);
    UILoader& mapbit_ = mapcon_.add<UILoader>();
    UIBase3D& marks_ = mapcon_.add<UIBase3D>();
    UIBase3D& way_ = mapcon_.add<UIBase3D>();
    std::map<int32_t, Image*> bosses_;  // their marks
    Image& player_ = mapcon_.add<Image>("png.comp.myjiantou");
    int32_t thisScence_ = 0;
    int needShift_ = 0;  // steps since the last dot of the way went
};

const Registered<MaxmapView> maxmapView;
const OfferRow<MaxVewiListItem, ListedPlace> placeRow;

}  // namespace
