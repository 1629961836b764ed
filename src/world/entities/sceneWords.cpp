// Commands for developers, typed into the chat: they fill a scene with test players and effects, or hide parts of it.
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

// The best equipment of each class.
constexpr int32_t bestWeapons[] = {102101109, 102101209, 102101309};
constexpr int32_t bestClothes[] = {102201118, 102201218, 102201318};
constexpr int32_t bestWings = 103201412;
constexpr int32_t simpleWeapons[] = {101500001, 101400001, 101300001, 101200001, 101200001};

// A random number from 0 to end - 1.
int below(int end) { return static_cast<int>(chance() * static_cast<float>(end)) % end; }

void dressAsMyClass(User& user) {
    auto index = static_cast<size_t>(std::clamp(myself().faction, 1, 3) - 1);
    auto& worn = user.usData().equips;
    worn = {{EqConst::WEAPON, bestWeapons[index]}, {EqConst::CLOTHING, bestClothes[index]}};
    if (!table("item")[bestWings].isNull()) worn[EqConst::WING] = bestWings;
    user.updataequips();
}

// Test players who exist only on this client. From time to time each of them does something at random.
class FakePlayers : public Owner {
public:
    void add(int count) {
        for (const auto& [id, ticks] : ticksLeft_) session<ThingSprite>().delAnimal(id);
        ticksLeft_.clear();
        for (int i = 0; i < count; ++i) {
            auto& user = session<ThingSprite>().addUser(record(i));
            dressAsMyClass(user);
            ticksLeft_[user.data().id] = 40 + below(50);
        }
        doFrameLoop(5, &FakePlayers::step);
    }

private:
    // The data of a random test player, who stands up to four cells away from the player.
    static std::shared_ptr<UsData> record(int number) {
        auto data = std::make_shared<UsData>();
        data->id = 1000 + number;
        data->nickname = "test" + std::to_string(number);
        data->kind = AnKind::USER;
        data->lvl = 3;
        data->gender = number % 2 + 1;
        data->faction = 1 + below(2);
        data->hp = data->maxhp = 100;
        data->equips = {{EqConst::WEAPON, simpleWeapons[below(5)]}, {EqConst::CLOTHING, 100300001 + below(6)}};
        Cell around = avatar().pathPosition;
        data->px = static_cast<int16_t>(around.x + below(9) - 4);
        data->py = static_cast<int16_t>(around.y + below(9) - 4);
        data->dir = static_cast<int8_t>(std::max(1, below(8)));
        return data;
    }
    void step() {
        for (auto& [id, ticksLeft] : ticksLeft_) {
            --ticksLeft;
            if (ticksLeft > 0) continue;
            ticksLeft = 40 + below(100);
            if (auto* user = dynamic_cast<User*>(session<ThingSprite>().getThing({AnKind::T_THING, id}))) act(*user);
        }
    }
    // Lets the player walk a step, run on the spot, turn round or attack.
    static void act(User& user) {
        int dice = below(15);
        user.usData().spd = dice > 8 ? 50 : 250;
        Cell cell = user.pathPosition, next{cell.x + 1, cell.y + 1};
        if (dice > 11) session<ThingSprite>().thingMove(user.data().id, std::array{next}, user.usData().spd);
        else if (dice > 8) user.setAction(AnConst::RUN);
        else if (dice > 5) user.Dir(below(8));
        else user.setAction(AnConst::ATTACK, true, user.then([user = &user] { user->setAction(AnConst::STAND); }));
    }

    std::map<int64_t, int> ticksLeft_;  // until the player with this id does the next thing
};
const GMWord adduser("adduser", [](const Value& words) {
    constexpr int usualCount = 50;
    session<FakePlayers>().add(words[0].i(usualCount));
});

// Hides all names and health bars, or shows them again.
void switchNames() {
    auto& things = session<ThingSprite>();
    things.thingSpvis = !things.thingSpvis;
    things.eachThing([&](Thing& thing) { thing.sprite.setVisible(things.thingSpvis); });
}
const GMWord skilleff("skilleff", [](const Value&) { switchNames(); });
const GMWord max("max", [](const Value&) {
    dressAsMyClass(avatar());
    switchNames();
});

const GMWord vis2d("vis2d", [](const Value&) {
    Text& names = session<ThingSprite>().textLayer();
    names.visible(!names.visible());
});

// Hides the main screen and all windows until the player presses Escape, for pictures of the scene.
const GMWord vis("vis", [](const Value&) { showIf(false, App::getBottom(), *App::dialog); });

// Draws the cells of the map on which nobody can walk.
struct ClosedCells : Owner {
    std::shared_ptr<UIBase3D> canvas;  // null while they aren't shown
    // Hides the marks if they are shown. Otherwise shows them, and draws them again every half second.
    void switchOnOrOff() {
        constexpr int drawPause = 500;  // milliseconds
        clearTimer(&ClosedCells::draw);
        MapMove& map = session<MapSprite>().mapMove;
        if (canvas) {
            canvas->removeSelf();
            map.takeOff(canvas);
            canvas.reset();
            return;
        }
        canvas = make<UIBase3D>();
        App::addChild(canvas, true);
        map.lay(canvas);
        doLoop(drawPause, &ClosedCells::draw);
        draw();
    }
    void draw() { session<MapData>().drawrect(*canvas); }
};
const GMWord mapdata("mapdata", [](const Value&) { session<ClosedCells>().switchOnOrOff(); });

// A stress test for changes of the scene: the player is taken from one scene to another all the time, until the command
// is typed once more.
struct RestlessTravel : Owner {
    bool isOn = false;
    void switchOnOrOff() {
        clearTimer(&RestlessTravel::fly);
        clearTimer(&RestlessTravel::ride);
        isOn = !isOn;
        if (isOn) {
            doLoop(500, &RestlessTravel::fly);
            doLoop(1000, &RestlessTravel::ride);
        }
    }
    void fly() { session<FlyControl>().Fly({.sceneId = MAP_THRONE, .cell = Cell{110, 80}}); }
    void ride() {
        constexpr int32_t station = 121;
        session<FlyControl>().chuansong(station);
    }
};
const GMWord chuansong("chuansong", [](const Value&) { session<RestlessTravel>().switchOnOrOff(); });

// Tells how much of the screen the notch (刘海) of this device covers.
const GMWord liuhai("liuhai", [](const Value&) {
    Alert("刘海高度:" + std::to_string(DeviceUtils::getBangHeight()) +
          "游戏像素:" + std::to_string(UILayout::getOff()));
});

// Shows many random effects of skills around the player for some seconds, to see how fast they are drawn.
struct ManyEffects : Owner {
    std::vector<std::shared_ptr<Effect>> effects;
    // Shows so many random effects, and closes the chat, in which the command was typed.
    void add(int count) {
        std::vector<std::string> names;
        for (const auto& [name, parts] : EffectUtil::effdata()) {
            bool isOfSkill = name.starts_with("ZS_") || name.starts_with("FS_") || name.starts_with("DS_");
            if (isOfSkill) names.push_back(name);
        }
        for (int i = 0; i < count && !names.empty(); ++i) {
            double x = avatar().x() + below(801) - 400, y = avatar().y() + below(401) - 200;
            const std::string& name = names[static_cast<size_t>(below(static_cast<int>(names.size())))];
            if (auto effect = EffectUtil::addEffect(BasicEngine3D::current->root3d, name, x, -2 * y))
                effects.push_back(effect);
        }
        constexpr int shownFrames = 600;
        doFrameOnce(shownFrames, &ManyEffects::end);
        UIopenManager::closeDialog("mobileChat");
    }
    void end() {
        for (const auto& effect : effects) effect->removeFromLayer();
        effects.clear();
    }
};
const GMWord addeff("addeff", [](const Value& words) {
    constexpr int usualCount = 100;
    int count = words[0].i();
    session<ManyEffects>().add(count > 0 ? count : usualCount);
});

}  // namespace
