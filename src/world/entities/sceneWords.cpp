// How developers fill a scene, and take parts of it away.
#include "animations/AnConst.h"
#include "base/random.h"
#include "engine/core/Engine3D.h"
#include "engine/effects/EffectUtil.h"
#include "engine/text/Text.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "platform/DeviceUtils.h"
#include "screens/alerts/alerts.h"
#include "screens/GMControl.h"
#include "screens/panels/UIopenManager.h"
#include "velm/App.h"
#include "velm/DialogManager.h"
#include "velm/UILayout.h"
#include "world/map/MapSprite.h"
#include "world/player/Player.h"
#include "world/replication/FlyControl.h"

namespace {

// The best that each class wears.
constexpr int32_t wuqiarr[] = {102101109, 102101209, 102101309}, yifuarr[] = {102201118, 102201218, 102201318};
constexpr int32_t wings = 103201412;
constexpr int32_t weapons[] = {101500001, 101400001, 101300001, 101200001, 101200001};

// From 0 up to below it.
int below(int end) { return static_cast<int>(chance() * static_cast<float>(end)) % end; }

void dressAsMyClass(User& user) {
    auto index = static_cast<size_t>(std::clamp(myself().faction, 1, 3) - 1);
    auto& worn = user.usData().equips;
    worn = {{EqConst::WEAPON, wuqiarr[index]}, {EqConst::CLOTHING, yifuarr[index]}};
    if (!table("item")[wings].isNull()) worn[EqConst::WING] = wings;
    user.updataequips();
}

// Players that nobody plays, who do something from time to time.
class FakePlayers : public Owner {
public:
    void add(int count) {
        for (const auto& [id, ticks] : ticks_) session<ThingSprite>().delAnimal(id);
        ticks_.clear();
        for (int i = 0; i < count; ++i) {
            auto& user = session<ThingSprite>().addUser(record(i));
            dressAsMyClass(user);
            ticks_[user.data().id] = 40 + below(50);
        }
        doFrameLoop(5, &FakePlayers::step);
    }

private:
    static std::shared_ptr<UsData> record(int number) {
        auto data = std::make_shared<UsData>();
        data->id = 1000 + number;
        data->nickname = "test" + std::to_string(number);
        data->kind = AnKind::USER;
        data->lvl = 3;
        data->gender = number % 2 + 1;
        data->faction = 1 + below(2);
        data->hp = data->maxhp = 100;
        data->equips = {{EqConst::WEAPON, weapons[below(5)]}, {EqConst::CLOTHING, 100300001 + below(6)}};
        Cell around = avatar().pathPosition;
        data->px = static_cast<int16_t>(around.x + below(9) - 4);
        data->py = static_cast<int16_t>(around.y + below(9) - 4);
        data->dir = static_cast<int8_t>(std::max(1, below(8)));
        return data;
    }
    void step() {
        for (auto& [id, ticks] : ticks_) {
            if (--ticks > 0) continue;
            ticks = 40 + below(100);
            if (auto* user = dynamic_cast<User*>(session<ThingSprite>().getThing({AnKind::T_THING, id}))) act(*user);
        }
    }
    static void act(User& user) {
        int what = below(15);
        user.usData().spd = what > 8 ? 50 : 250;
        Cell at = user.pathPosition;
        if (what > 11)
            session<ThingSprite>().thingMove(user.data().id, std::array{Cell{at.x + 1, at.y + 1}}, user.usData().spd);
        else if (what > 8) user.setAction(AnConst::RUN);
        else if (what > 5) user.Dir(below(8));
        else user.setAction(AnConst::ATTACK, true, user.then([user = &user] { user->setAction(AnConst::STAND); }));
    }

    std::map<int64_t, int> ticks_;
};
const GMWord adduser("adduser", [](const Value& rest) { session<FakePlayers>().add(rest[0].i(50)); });

void turnHeads() {
    auto& things = session<ThingSprite>();
    things.thingSpvis = !things.thingSpvis;
    things.eachThing([&](Thing& thing) { thing.sprite.setVisible(things.thingSpvis); });
}
const GMWord skilleff("skilleff", [](const Value&) { turnHeads(); });
const GMWord max("max", [](const Value&) {
    dressAsMyClass(avatar());
    turnHeads();
});

const GMWord vis2d("vis2d", [](const Value&) {
    Text& names = session<ThingSprite>().textLayer();
    names.visible(!names.visible());
});

// Nothing but the scene itself, until Escape.
const GMWord vis("vis", [](const Value&) { showIf(false, App::getBottom(), *App::dialog); });

struct ClosedCells : Owner {
    std::shared_ptr<UIBase3D> canvas;
    void turn() {
        clearTimer(&ClosedCells::draw);
        MapMove& map = session<MapSprite>().mapMove;
        if (canvas) {
            canvas->removeSelf();
            map.takeOff(canvas);
            return canvas.reset();
        }
        canvas = make<UIBase3D>();
        App::addChild(canvas, true);
        map.lay(canvas);
        doLoop(500, &ClosedCells::draw);
        draw();
    }
    void draw() { session<MapData>().drawrect(*canvas); }
};
const GMWord mapdata("mapdata", [](const Value&) { session<ClosedCells>().turn(); });

// Flies and goes by a station again and again, until the word comes once more.
struct RestlessTravel : Owner {
    bool isOn = false;
    void turn() {
        clearTimer(&RestlessTravel::fly);
        clearTimer(&RestlessTravel::ride);
        isOn = !isOn;
        if (isOn) {
            doLoop(500, &RestlessTravel::fly);
            doLoop(1000, &RestlessTravel::ride);
        }
    }
    void fly() { session<FlyControl>().Fly({.sceneId = MAP_THRONE, .cell = Cell{110, 80}}); }
    void ride() { session<FlyControl>().chuansong(121); }
};
const GMWord chuansong("chuansong", [](const Value&) { session<RestlessTravel>().turn(); });

const GMWord liuhai("liuhai", [](const Value&) {
    Alert("刘海高度:" + std::to_string(DeviceUtils::getBangHeight()) +
          "游戏像素:" + std::to_string(UILayout::getOff()));
});

struct ManyEffects : Owner {
    std::vector<std::shared_ptr<Effect>> all;
    void add(int count) {
        std::vector<std::string> names;
        for (const auto& [name, parts] : EffectUtil::effdata())
            if (name.starts_with("ZS_") || name.starts_with("FS_") || name.starts_with("DS_")) names.push_back(name);
        for (int i = 0; i < count && !names.empty(); ++i) {
            double x = avatar().x() + below(801) - 400, y = avatar().y() + below(401) - 200;
            const std::string& name = names[static_cast<size_t>(below(static_cast<int>(names.size())))];
            if (auto effect = EffectUtil::addEffect(BasicEngine3D::current->root3d, name, x, -2 * y))
                all.push_back(effect);
        }
        doFrameOnce(600, &ManyEffects::end);
        UIopenManager::closeDialog("mobileChat");
    }
    void end() {
        for (const auto& effect : all) effect->removeFromLayer();
        all.clear();
    }
};
const GMWord addeff("addeff", [](const Value& rest) {
    int count = rest[0].i();
    session<ManyEffects>().add(count > 0 ? count : 100);
});

}  // namespace
