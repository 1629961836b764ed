#include "world/replication/FlyControl.h"

#include "gamedata/AnKind.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/Scenes.h"
#include "screens/Deal.h"
#include "screens/hooks.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "velm/App.h"
#include "velm/Asker.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "world/leaving.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"
#include "world/player/PlayerRoute.h"
#include "world/replication/messages.h"

namespace {

constexpr int32_t tequan = 104, tooFewScrolls = -1370;
constexpr int32_t firstOfBosses = 300, lastOfBosses = 312;  // stations that the server lets take items

bool isBossStation(int32_t station) { return station >= firstOfBosses && station <= lastOfBosses; }

// Who lacks what it takes is led to where it's sold, or where one earns it. Nobody pays for the way to somebody whom he
// may not strike then.
bool checkStation(int32_t station, int index, int32_t goal = 0) {
    const Value& row = table("post")[station];
    if (row.isNull() || !FlyToMapControl::isOpen(station, index, Aloud)) return false;
    int32_t code = row["type1"][index].i(), amount = row["type1_num"][index].i();
    if (code == MoneyUtil::Yuanbao) return MoneyUtil::haveyb(amount, Aloud);
    if (code == MoneyUtil::BoundYuanbao) return MoneyUtil::haveBDyb(amount, Aloud);
    if (ItemConst::isItem(code) && !isBossStation(station) && heldOf(code) < amount)
        if (auto sold = Hooks::getShopVo(code)) {
            Hooks::buy(*sold);
            return false;
        }
    if (!FlyToMapControl::chuansongBoo(station, index, Aloud)) {
        if (code == tequan) UIopenManager::Open({"quanli", 0, MenuParams::OPEN});
        return false;
    }
    int64_t left = std::max<int64_t>(MoneyUtil::bossScrolls() - (code == MoneyUtil::XMJZ ? amount : 0), 0);
    if (AnKind::xianmoCan(goal, static_cast<int32_t>(left))) return true;
    AlertCode(tooFewScrolls);
    return false;
}

// Where a station leads to, its conditions hold also for those who fly.
struct Stop {
    int32_t station;
    int index;

    static std::optional<Stop> at(int32_t scene) {
        for (const Value::Field& station : table("post").fields())
            for (int i = 0; i < static_cast<int>(station.value["scene"].size()); ++i)
                if (station.value["scene"][i].i() == scene) return Stop{station.key.i(), i};
        return {};
    }
    // Nobody pays ingots without having been asked.
    void goBy(const Order& way, bool isLed = false) const {
        auto travelling = [](int32_t station, int index, const Order& way, bool isLed) -> Asking {
            constexpr int32_t costs = 15001;
            const Value& row = table("post")[station];
            if (row["type1"][index].i() == MoneyUtil::Yuanbao)
                return paying({MoneyUtil::Yuanbao, row["type1_num"][index].i()}, language(costs), way);
            std::string toll = isLed ? FlyToMapControl::tollOf(station, index) : "",
                        scene = table("scene")[row["scene"][index].i()].s("name");
            return {toll.empty() ? "" : "前往" + scene + "需要" + toll + "，确定吗？", way};
        };
        int id = Asker::current.expired() ? 0 : Again::Travel;  // he has tapped for it
        MessageAlert({travelling, station, index, way, isLed}, {.cancel = true, .id = id});
    }
};

// Where he walks to from where he lands, as the question keeps it. Who only wants to be there stays.
struct Onward {
    static Onward to(const std::optional<AutoRouteVO>& goal) {
        return goal ? Onward{goal->sceneId, goal->thingId, goal->cell.value_or(Cell{}), goal->task} : Onward{};
    }
    void walk(int32_t landed) const {
        AutoRouteVO goal{.sceneId = scene, .thingId = thing};
        if (cell != Cell{}) goal.cell = cell;
        goal.task = task;
        session<PlayerRoute>().flown(goal, landed);
    }

    int32_t scene = 0, thing = 0;
    Cell cell;
    int32_t task = 0;
};

const Answer flies(Prompts::Fly, [](const AutoRouteVO& place) {
    bool isNowhere = place.cell.value_or(Cell{}) == Cell{};
    session<FlyControl>().Fly(place, isNowhere ? FlyControl::Freely : FlyControl::OnWay, {}, true);
});
const Answer rides(Prompts::chuansong,
                   [](int32_t station, int32_t place) { session<FlyControl>().chuansong(station, place); });

}  // namespace

FlyControl::FlyControl() {
    reply(flyToPlace, [](Asked<int32_t> scene, Asked<int16_t>, Asked<int16_t>, Asked<int32_t>, Asked<Onward> onward) {
        App::dialog->closeAll();
        avatar().halt();
        onward->walk(scene);
        NewSoundControl::getInstance().playAudio("fly");
    });
    reply(flyToStation, [](Asked<int32_t> station, Asked<int> index, Asked<int32_t>, Asked<Onward> onward) {
        App::dialog->closeAll();
        avatar().halt();
        avatar().clearWalkSteps();
        NewSoundControl::getInstance().playAudio("chuansong");
        onward->walk(table("post")[station]["scene"][index].i());
    });
}

void FlyControl::Fly(const AutoRouteVO& goal, How how, const std::optional<AutoRouteVO>& onward, bool isLed) {
    constexpr int32_t escorts = -3804;
    int32_t here = MapUtil::here();
    auto stop = goal.sceneId == here ? std::nullopt : Stop::at(goal.sceneId);  // who is there has passed its door
    if (stop && !checkStation(stop->station, stop->index, onward.value_or(goal).thingId)) return;
    if (session<PlayerRoute>().isDartMove) return AlertCode(escorts);
    if (!session<MapData>().sceneReady || !MapUtil::canEnterScence(goal.sceneId, Aloud)) return;
    if (here == goal.sceneId && (here == MAP_VIPWAKUANG || here == MAP_WAKUANG)) return Alert("您已在当前地图");
    Cell cell = goal.cell.value_or(Cell{});
    if (goal.thingId == AutoRouteVO::anyMonster) how = cell != Cell{} ? OnWay : Freely;
    Order flight{[](int32_t scene, Cell cell, How how, const Onward& onward) {
                     session<FlyControl>().con.Send(flyToPlace, scene, static_cast<int16_t>(cell.x),
                                                    static_cast<int16_t>(cell.y), int32_t{how}, Aside{onward});
                 },
                 goal.sceneId, cell, how, Onward::to(onward.value_or(goal))};
    stop ? stop->goBy(flight, isLed) : flight();
}

bool FlyControl::asks(int32_t scene) {
    auto stop = scene == MapUtil::here() ? std::nullopt : Stop::at(scene);
    bool hasToll = stop && !FlyToMapControl::tollOf(stop->station, stop->index).empty();
    return (hasToll && !MapUtil::findMapPath(MapUtil::here(), scene)) || (!mayBeLedTo(scene) && !lossHere().empty());
}

bool FlyControl::chuansong(int32_t station, int index, int32_t item, std::optional<AutoRouteVO> route) {
    if (!checkStation(station, index, route ? route->thingId : 0)) return false;
    Stop{station, index}.goBy({[](int32_t station, int index, int32_t item, const std::optional<AutoRouteVO>& route) {
                                   session<FlyControl>().sendCs(station, index, item, route);
                               },
                               station, index, item, std::move(route)});
    return true;
}

void FlyControl::sendCs(int32_t station, int index, int32_t item, const std::optional<AutoRouteVO>& route) {
    con.Send(flyToStation, station, index, item, Aside{Onward::to(route)});
}

// For scripts. They name a place as the server does, and who only asks isn't taken there.
static const OfferAs flights[] = {
    {"FlyControl.Fly",
     [](int32_t scene, int32_t x, int32_t y, int32_t thing, FlyControl::How how, bool,
        const std::optional<AutoRouteVO>& onward) {
         AutoRouteVO goal{.sceneId = scene, .thingId = thing};
         if (x || y) goal.cell = Cell{x, y};
         session<FlyControl>().Fly(goal, how, onward);
     },
     0, FlyControl::Freely, true, nullptr},
    {"FlyControl.chuansong",
     [](int32_t station, int index, int32_t item, bool onlyAsks, const std::optional<AutoRouteVO>& route) {
         return onlyAsks ? checkStation(station, index) : session<FlyControl>().chuansong(station, index, item, route);
     },
     0, 0, false, nullptr},
    {"FlyControl.sendCs",
     [](int32_t station, int index, int32_t item) { session<FlyControl>().sendCs(station, index, item); }, 0, 0},
    {"FlyControl.isCanGoShenwei", isBossStation},
    {"FlyControl.ClearlastMoveAuto", [] { session<PlayerRoute>().forget(); }},
};
