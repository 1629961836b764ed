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
constexpr size_t stepsPerDot = 3;  // of the dotted line that shows the player's route

// An NPC, a monster or an exit on the map, and the route that leads there.
struct Place {
    std::string name;
    AutoRouteVO route;
    bool isExit = false;
};

// A place in a list that scripts fill. They use the names of the fields.
struct ListedPlace {
    int32_t shuyu, posX, posY;           // `shuyu` is 1 for NPCs and bosses, otherwise the place is an exit
    std::optional<int32_t> srcId, goid;  // the id of the NPC or boss, and the scene behind the exit
    Place place() const {
        bool isExit = shuyu != 1;
        int32_t id = (isExit ? goid : srcId).value_or(0);
        AutoRouteVO route{.sceneId = MapUtil::here(), .thingId = isExit ? 0 : id, .cell = Cell{posX, posY}};
        return {table(isExit ? "scene" : "robot")[id].s("name"), route, isExit};
    }
};

struct MaxVewiListItem : worldmap_listUI {
    Place place;
    MaxVewiListItem() {
        placeButton.scaleEffect = false;
        // The last value says whether the player is taken there at once instead of walking. The one before isn't used.
        click(placeButton, [this] { SendEvent(Events::player_automove, place.route, !place.isExit, place.isExit); });
    }
    void dataSource(const ListedPlace& listed) { dataSource(listed.place()); }
    void dataSource(const Place& shown) {
        place = shown;
        placeButton.label(shown.name);
    }
};

Cell cellOf(const Value& row) { return {row.i("posX"), row.i("posY")}; }

// Whether a boss is in the list beside the map. Some bosses are only marked on the map, because the list would become
// too long.
bool isListed(int32_t monster) {
    constexpr int32_t firstUnlisted = 500500180, lastUnlisted = 500500187, listedKinds[] = {1, 2, 4, 8};
    bool isOnlyOnMap = monster >= firstUnlisted && monster <= lastUnlisted;
    return has(listedKinds, table("robot")[monster].i("boss")) && !isOnlyOnMap;
}

// Whether the map hides this exit: in two scenes it doesn't tell where the bosses of the main tasks are.
bool isHiddenExit(int32_t scene, int32_t exit) {
    if (scene != MAP_CAMP && scene != MAP_THRONE) return false;
    return any(table("loop_boss").fields(), [&](const Value::Field& row) { return row.value.i("enter_id") == exit; });
}

// The ids of monsters begin with 5.
bool isBoss(const Place& place) { return !place.isExit && std::to_string(place.route.thingId).starts_with('5'); }

// The places of a scene for the map and the list beside it: first the NPCs, then the exits, then the bosses.
std::vector<Place> placesOf(int32_t sceneId) {
    constexpr int32_t guide = 800500441;  // stands at the top of the list
    std::vector<Place> places;
    if (sceneId == MAP_LONGCHENG) return places;  // the map of the dragon city has no marks
    const Value& scene = MapUtil::getScene(sceneId);
    auto add = [&](const Value& row, int32_t id) {
        places.push_back({table("robot")[id].s("name"), {.sceneId = sceneId, .thingId = id, .cell = cellOf(row)}});
    };
    for (const Value::Field& npc : scene["npc"].fields()) {
        int32_t id = npc.value.i("srcId");
        bool hasTitle = !table("robot")[id].s("kind").empty();
        if (hasTitle) add(npc.value, id);
    }
    std::ranges::stable_partition(places, [](const Place& npc) { return npc.route.thingId == guide; });
    for (const Value& exit : scene["exits"].items()) {
        int32_t target = exit.i("id");
        bool needsTask = exit.i("show") != 0;  // such an exit only opens during a main task
        if (!needsTask && !isHiddenExit(sceneId, target))
            places.push_back({table("scene")[target].s("name"), {.sceneId = sceneId, .cell = cellOf(exit)}, true});
    }
    for (const Value::Field& monster : scene["monster"].fields())
        if (table("robot")[monster.key.i()].i("boss")) add(monster.value, monster.key.i());
    return places;
}

// Remembers the dead bosses and the chest of the scene. The server reports them only once, and the player may open the
// map much later.
struct MapNews : Owner {
    std::set<int32_t> deadBosses;  // in dungeons. For other scenes the MainControl keeps the states of the bosses
    Cell chest{};                  // the place of the island's chest; {0, 0} when there is none

    // Keeps the dead bosses and the chest until the player enters another scene.
    MapNews() {
        // The player enters a scene.
        addEvent(Events::mapChange, [this](int32_t scene) {
            // After a lost connection the player is in the same scene again.
            if (scene == MapUtil::here()) return;
            deadBosses.clear();
            if (scene != Map_BIRNAL) chest = {};
        });
        // A boss has died or has come back.
        addEvent(Events::updatebossstate, [this](int32_t boss, int32_t isAlive) {
            if (isAlive) deadBosses.erase(boss);
            else deadBosses.insert(boss);
        });
        addEvent(Events::baoxiangpos, [this](int32_t x, int32_t y) { chest = {x, y}; });
    }
};
const Controller<MapNews> news;
const OfferAs deadForScripts("KuaFuDataControl.teamBossId", Told{[] {
                                 const auto& dead = session<MapNews>().deadBosses;
                                 return std::vector(dead.begin(), dead.end());
                             }});

// The first tab: a map of the scene with the player, his route, the NPCs, the exits and the bosses. A tap on the map
// leads the player there.
class MaxmapView : public worldmapUI {
public:
    // Connects the buttons beside the map, which take the player to other places, and keeps the map up to date.
    MaxmapView() {
        prepareMap();
        click(randomScrollButton, [this] { useScroll(randomScroll); });
        click(townScrollButton, [this] { useScroll(townScroll); });
        click(stationsButton,
              [] { UIopenManager::Open({.type = "worldmap", .index = 1, .action = MenuParams::OPEN}); });
        // Each of these four buttons takes the player to a station. The name of the button is the id of its station.
        for (Button* station : {&campButton, &hillButton, &forestButton, &stationButton})
            click(*station, [station] { session<FlyControl>().chuansong(Value(station->name).i()); });
        // The player takes a step, begins a route, or stops.
        addEvent(Events::playersendmaxmap, &MaxmapView::playerMove);
        addEvent(Events::playerstartmove, &MaxmapView::drawRoute);
        addEvent(Events::player_cancemove, &MaxmapView::clearRoute);
        // The scene, its bosses or its chest have changed.
        addEvent(Events::setmaxmapscid, [this](int32_t) { showScene(); });
        addEvent(Events::player_jymonster, &MaxmapView::showBossStates);
        addEvent(Events::baoxiangpos, &MaxmapView::addMarks);
        addEvent(Events::updatebossstate, &MaxmapView::setBossState);
    }
    void addedToStage() override { showScene(); }

private:
    // Clips the map to its place in the layout. The pictures and marks on the map take no taps, so that each tap
    // reaches the map itself.
    void prepareMap() {
        map_.uirect = Rectangle{0, 0, mapPlace.width(), mapPlace.height()};
        map_.scrollRect(*map_.uirect);
        player_.offsetX(.5);
        player_.offsetY(.5);
        player_.rotationAble(true);
        for (UIBase3D* part : {static_cast<UIBase3D*>(&picture_), &marks_, &route_, static_cast<UIBase3D*>(&player_)})
            part->mouseEnabled = part->mouseChildren = false;
        click(map_, &MaxmapView::goThere);
    }
    // Draws the map of the present scene.
    void showScene() {
        scene_ = MapUtil::here();
        showPicture();
        addMarks();
        fillList();
        if (!session<ThingSprite>().player()) return;
        playerMove();
        auto& path = avatar().pendingPath();
        drawRoute({path.begin(), path.end()});
    }
    void fillList() {
        // The scenes whose exits aren't in the list of places beside the map, because they have too many.
        constexpr std::array withoutExits{MAP_CAMP, MAP_STATION, MAP_THRONE};
        std::vector<Place> places = placesOf(scene_);
        drop(places,
             [](const Place& place) { return isBoss(place) && !isListed(static_cast<int32_t>(place.route.thingId)); });
        if (has(withoutExits, scene_)) drop(places, [](const Place& place) { return place.isExit; });
        placeList.visible(!places.empty());
        placeList.array<MaxVewiListItem>(std::move(places));
    }
    // The picture consists of whole tiles, so it is a little larger than the scene. Only the part with the scene is
    // shown.
    void showPicture() {
        constexpr double tileSize = 204.8;
        picture_.load(UrlManager::getMaxmapurl(MapUtil::getEnterid()));
        const Grid& grid = session<MapData>().grid();
        auto usedPart = [](int size) { return size / (std::ceil(size / tileSize) * tileSize); };
        picture_.setUVRect(0, 0, usedPart(grid.width), usedPart(grid.height));
        picture_.setSize(map_.uirect->width, map_.uirect->height);
    }

    using Marked = std::pair<Place, Image*>;  // a place and its mark on the map
    // Marks all places on the map, and writes the names beside the marks.
    void addMarks() {
        marks_.removeAllChild();
        bossMarks_.clear();
        std::vector<Marked> marked;
        addChest(marked);
        std::set<std::string> bossNames;
        for (Place& place : placesOf(scene_)) {
            // In the scene for the boss of the player's main task, bosses with the same name share a mark.
            bool isNameMarked = isBoss(place) && !bossNames.insert(place.name).second;
            if (isNameMarked && MapUtil::iS_Teshu()) continue;
            Image& mark = addMark(skinOf(place), *place.route.cell);
            if (isBoss(place)) bossMarks_[place.route.thingId] = &mark;
            marked.emplace_back(std::move(place), &mark);
        }
        addNames(std::move(marked));
        showBossStates();
    }
    // The chest also gets a name, because otherwise it could be taken for a part of the picture.
    void addChest(std::vector<Marked>& marked) {
        Cell chest = session<MapNews>().chest;
        if (scene_ != Map_BIRNAL || chest == Cell{}) return;
        Image& mark = addMark("png.comp.xiaobaoxiang", chest);
        mark.name = "baoxiang";
        marked.emplace_back(Place{.name = "宝箱"}, &mark);
    }
    static const char* skinOf(const Place& place) {
        if (place.isExit) return "png.comp.chukou";
        return isBoss(place) ? "png.comp.hong" : "png.comp.lv";
    }
    Image& addMark(std::string_view skin, Cell cell) {
        auto& mark = marks_.add<Image>(skin);
        mark.offsetX(.5);
        mark.offsetY(.5);
        MapPoint place = onMap(MapUtil::getRealPosition(cell));
        mark.setPosition(place.x, place.y);
        return mark;
    }
    // Names may not cover marks or other names. The exits get theirs first, because they are the most important.
    void addNames(std::vector<Marked> marked) {
        std::vector<Rectangle> covered;
        for (const auto& [place, mark] : marked)
            covered.push_back(
                {mark->x() - mark->width() / 2, mark->y() - mark->height() / 2, mark->width(), mark->height()});
        std::ranges::stable_partition(marked, [](const Marked& entry) { return entry.first.isExit; });
        for (const auto& [place, mark] : marked) addName(place.name, *mark, covered);
    }
    // Writes the name below the mark, or above it if there is no room below. If there is no room at all, the name only
    // stands in the list beside the map.
    void addName(const std::string& text, const Image& mark, std::vector<Rectangle>& covered) {
        constexpr double labelWidth = 160;
        auto name = make<Label>(text);
        name->size(16);
        name->align("center");
        name->setSize(labelWidth, 22);
        double halfWidth = name->textWidth() / 2, mapWidth = map_.uirect->width;
        // Beside the edge of the map the name moves inwards, so that all of it is on the map.
        double middle = std::max(halfWidth, std::min(mark.x(), mapWidth - halfWidth));
        double below = mark.y() + mark.height() / 2, above = mark.y() - mark.height() / 2 - name->height();
        for (double y : {below, above}) {
            Rectangle area{middle - halfWidth, y, 2 * halfWidth, name->height()};
            if (!isFree(area, covered)) continue;
            name->setPosition(middle - labelWidth / 2, y);
            marks_.addChild(name);
            covered.push_back(area);
            return;
        }
    }
    bool isFree(const Rectangle& area, const std::vector<Rectangle>& covered) const {
        bool isOnMap = area.y >= 0 && area.bottom() <= map_.uirect->height;
        return isOnMap && !any(covered, [&](const Rectangle& other) { return area.intersection(other).width > 0; });
    }
    // Draws the marks of dead bosses in grey.
    void showBossStates() {
        for (const EliteMonster& monster : session<MainControl>().JingYingMoster)
            setBossState(monster.mid, !monster.mstate);
        for (int32_t boss : session<MapNews>().deadBosses) setBossState(boss, false);
    }
    void setBossState(int32_t boss, int32_t isAlive) {
        auto mark = bossMarks_.find(boss);
        if (mark != bossMarks_.end()) mark->second->gray(!isAlive);
    }
    // Leads the player to the place that he has tapped.
    void goThere() {
        const Grid& grid = session<MapData>().grid();
        MapPoint place{map_.mouseX() * grid.width / map_.uirect->width,
                       map_.mouseY() * grid.height / map_.uirect->height};
        Cell cell = MapUtil::getPosition(place);
        if (!session<MapData>().isWalk(cell)) return;
        fight().stophook();
        SendEvent(Events::player_automove, AutoRouteVO{.sceneId = scene_, .cell = cell});
    }
    // Called for each step of the player. Removes the dots that he has passed.
    void playerMove() {
        constexpr int directionOfPicture = 5, degreesPerDirection = 45;
        MapPoint place = onMap({avatar().x(), avatar().y()});
        player_.setPosition(place.x, place.y);
        player_.rotationZ((avatar().Dir() - directionOfPicture) * degreesPerDirection);
        ++stepsSinceDot_;
        if (stepsSinceDot_ < static_cast<int>(stepsPerDot)) return;
        stepsSinceDot_ = 0;
        if (route_.numChildren()) route_.removeChildAt(0);
    }
    // Draws the player's route as a dotted line.
    void drawRoute(const std::vector<Cell>& path) {
        clearRoute();
        for (size_t i = 1; i < path.size(); i += stepsPerDot) {
            auto& dot = route_.add<Image>("png.comp.lan");
            dot.offsetX(.5);
            dot.offsetY(.5);
            dot.scale(.6);
            MapPoint place = onMap(MapUtil::getRealPosition(path[i]));
            dot.setPosition(place.x, place.y);
        }
    }
    void clearRoute() {
        route_.removeAllChild();
        stepsSinceDot_ = 0;
    }
    // Uses a scroll that takes the player elsewhere. If he has none, he can buy one.
    void useScroll(int32_t item) {
        constexpr int32_t noRandomScroll = 170018, noTownScroll = 170019;
        if (auto scroll = session<ItemDataManager>().getBagItemVoByCid(item)) return Hooks::usePros(scroll);
        alertLanguage(item == randomScroll ? noRandomScroll : noTownScroll);
        Merchant::offer(item);
    }
    // Turns a position in the scene into one on the map.
    MapPoint onMap(MapPoint place) const {
        const Grid& grid = session<MapData>().grid();
        return {place.x * map_.uirect->width / std::max(grid.width, 1),
                place.y * map_.uirect->height / std::max(grid.height, 1)};
    }

    UIBase3D& map_ = addOver<UIBase3D>(mapPlace);
    UILoader& picture_ = map_.add<UILoader>();
    UIBase3D& marks_ = map_.add<UIBase3D>();
    UIBase3D& route_ = map_.add<UIBase3D>();
    std::map<int32_t, Image*> bossMarks_;  // by the ids of the bosses
    Image& player_ = map_.add<Image>("png.comp.myjiantou");
    int32_t scene_ = 0;
    int stepsSinceDot_ = 0;  // since the last dot was removed
};

const Registered<MaxmapView> maxmapView;
const OfferRow<MaxVewiListItem, ListedPlace> placeRow;

}  // namespace
