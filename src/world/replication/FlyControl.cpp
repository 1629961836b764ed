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

constexpr int32_t privilegeLevel = 104;                     // a condition of stations, see stations.cpp
constexpr int32_t tooFewScrolls = -1370;                    // an error
constexpr int32_t firstOfBosses = 300, lastOfBosses = 312;  // stations that lead to bosses

bool isBossStation(int32_t station) { return station >= firstOfBosses && station <= lastOfBosses; }

// Whether the player could still pay for the fight against a boss, after he has paid so many scrolls for the way. If
// not, he is told. `boss` is the row of the boss; 0 for none.
bool canPayForFight(int32_t boss, int64_t scrollsForWay) {
    int64_t scrollsLeft = std::max<int64_t>(MoneyUtil::bossScrolls() - scrollsForWay, 0);
    bool hasEnough = AnKind::xianmoCan(boss, static_cast<int32_t>(scrollsLeft));
    if (!hasEnough) AlertCode(tooFewScrolls);
    return hasEnough;
}

// Whether the player may use the station. If he lacks an item that it costs, the shop for it is opened, and if he lacks
// a privilege, the window of the privileges. `goal` is the row of the boss to whom he wants to go; 0 for none.
bool checkStation(int32_t station, int index, int32_t goal = 0) {
    const Value& row = table("post")[station];
    if (row.isNull() || !FlyToMapControl::isOpen(station, index, Aloud)) return false;
    // The requirement is a kind of money, an item or an achievement, and `amount` is how much of it the player needs.
    int32_t requirement = row["type1"][index].i(), amount = row["type1_num"][index].i();
    if (requirement == MoneyUtil::Yuanbao) return MoneyUtil::haveyb(amount, Aloud);
    if (requirement == MoneyUtil::BoundYuanbao) return MoneyUtil::haveBDyb(amount, Aloud);

    bool lacksItem = ItemConst::isItem(requirement) && !isBossStation(station) && heldOf(requirement) < amount;
    if (auto offer = lacksItem ? Hooks::getShopVo(requirement) : nullptr) {
        Hooks::buy(*offer);
        return false;
    }
    bool meetsConditions = FlyToMapControl::chuansongBoo(station, index, Aloud);
    if (!meetsConditions) {
        if (requirement == privilegeLevel) UIopenManager::Open({"quanli", 0, MenuParams::OPEN});
        return false;
    }
    return canPayForFight(goal, requirement == MoneyUtil::XMJZ ? amount : 0);
}

// A scene to which a station leads. Players who fly there have to meet the conditions of the station as well.
struct Stop {
    int32_t station;
    int index;  // of the scene among those of the station

    // The first station that leads to the scene; empty if there is none.
    static std::optional<Stop> at(int32_t scene) {
        for (const Value::Field& station : table("post").fields())
            for (int i = 0; i < static_cast<int>(station.value["scene"].size()); ++i)
                if (station.value["scene"][i].i() == scene) return Stop{station.key.i(), i};
        return {};
    }
    // Carries out the order that takes the player to this scene. If the way costs ingots, he is asked first. With
    // `isLed` he is also asked if it costs anything else.
    void goBy(const Order& way, bool isLed = false) const {
        int id = Asker::current.expired() ? 0 : Again::Travel;  // after a tap of his own he can tick "don't ask again"
        MessageAlert({question, station, index, way, isLed}, {.cancel = true, .id = id});
    }
    // The question whether the player wants to pay for the way. Its text is empty if there is nothing to ask.
    static Asking question(int32_t station, int index, const Order& way, bool isLed) {
        constexpr int32_t costsIngots = 15001;
        const Value& row = table("post")[station];
        bool isPaidInIngots = row["type1"][index].i() == MoneyUtil::Yuanbao;
        if (isPaidInIngots)
            return paying({MoneyUtil::Yuanbao, row["type1_num"][index].i()}, language(costsIngots), way);
        std::string price = isLed ? FlyToMapControl::tollOf(station, index) : "";
        if (price.empty()) return {"", way};
        std::string scene = table("scene")[row["scene"][index].i()].s("name");
        return {"前往" + scene + "需要" + price + "，确定吗？", way};
    }
};

// The goal to which the player walks from the place where he lands. It is a struct of plain numbers, because an order
// can only store such values.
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
    bool hasCell = place.cell.value_or(Cell{}) != Cell{};
    session<FlyControl>().Fly(place, hasCell ? FlyControl::OnWay : FlyControl::Freely, {}, true);
});
const Answer rides(Prompts::chuansong,
                   [](int32_t station, int32_t place) { session<FlyControl>().chuansong(station, place); });

}  // namespace

// Handles the answers of the server when it has taken the player to the other scene. He walks on to his goal from
// there.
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

// Lets the player fly to the scene of the goal. First checks whether he may, and asks him if the way has a price. From
// where he lands he walks to `onward`, or to the goal itself.
void FlyControl::Fly(const AutoRouteVO& goal, How how, const std::optional<AutoRouteVO>& onward, bool isLed) {
    constexpr int32_t cannotFlyWithCart = -3804;
    int32_t here = MapUtil::here();
    // The station that leads to the scene, whose conditions and price count. Within a scene flying costs nothing.
    auto stop = goal.sceneId == here ? std::nullopt : Stop::at(goal.sceneId);
    if (stop && !checkStation(stop->station, stop->index, onward.value_or(goal).thingId)) return;
    if (session<PlayerRoute>().isDartMove) return AlertCode(cannotFlyWithCart);
    if (!session<MapData>().sceneReady || !MapUtil::canEnterScence(goal.sceneId, Aloud)) return;
    bool isInMine = here == MAP_VIPWAKUANG || here == MAP_WAKUANG;
    if (isInMine && here == goal.sceneId) return Alert("您已在当前地图");

    // A player who wants to hunt lands on the given cell, or without a cell at the usual place.
    Cell cell = goal.cell.value_or(Cell{});
    if (goal.thingId == AutoRouteVO::anyMonster) how = cell != Cell{} ? OnWay : Freely;
    auto send = [](int32_t scene, Cell cell, How how, const Onward& onward) {
        session<FlyControl>().con.Send(flyToPlace, scene, static_cast<int16_t>(cell.x), static_cast<int16_t>(cell.y),
                                       int32_t{how}, Aside{onward});
    };
    Order flight{send, goal.sceneId, cell, how, Onward::to(onward.value_or(goal))};
    if (stop) stop->goBy(flight, isLed);
    else flight();
}

bool FlyControl::asks(int32_t scene) {
    auto stop = scene == MapUtil::here() ? std::nullopt : Stop::at(scene);
    bool hasPrice = stop && !FlyToMapControl::tollOf(stop->station, stop->index).empty();
    bool canWalk = MapUtil::findMapPath(MapUtil::here(), scene).has_value();
    bool losesSomething = !mayBeLedTo(scene) && !lossHere().empty();
    return (hasPrice && !canWalk) || losesSomething;
}

bool FlyControl::chuansong(int32_t station, int index, int32_t item, std::optional<AutoRouteVO> route) {
    if (!checkStation(station, index, route ? route->thingId : 0)) return false;
    auto send = [](int32_t station, int index, int32_t item, const std::optional<AutoRouteVO>& route) {
        session<FlyControl>().sendCs(station, index, item, route);
    };
    Stop{station, index}.goBy({send, station, index, item, std::move(route)});
    return true;
}

void FlyControl::sendCs(int32_t station, int index, int32_t item, const std::optional<AutoRouteVO>& route) {
    con.Send(flyToStation, station, index, item, Aside{Onward::to(route)});
}

// The functions for scripts. They pass a cell as two numbers, and with `onlyAsks` they only want to know whether the
// player may go.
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
