#include "base/random.h"
#include "engine/core/Engine3D.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/Scenes.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"

namespace {

constexpr double tilt = 60;  // the angle in degrees at which the camera looks down on the scene
// The area around the player in which raindrops splash, in pixels of the map to each side.
constexpr int splashWidth = 600, splashHeight = 400;

// A random number between -range and range.
int within(int range) { return static_cast<int>((chance() * 2 - 1) * static_cast<float>(range)); }

// The thunderstorm in some scenes: rain on the whole screen, lightning every few seconds, and splashes on the ground.
class MapEffectControl : public Owner {
public:
    MapEffectControl() {
        addEvent(Events::mapChange, &MapEffectControl::removeSelf);
        addEvent(Events::changemapmoster, &MapEffectControl::show);
    }

private:
    // Starts the thunderstorm if the new scene has one.
    void show() {
        constexpr int32_t stormy[] = {MAP_KELUMEN, MAP_BENZHEN};
        if (std::ranges::count(stormy, MapUtil::here()) == 0) return;
        removeSelf(0);
        flash();
        doFrameLoop(1, &MapEffectControl::splash);
        rain_ = addUI("xiayu", 900, -500);
    }
    void removeSelf(int32_t) {
        clearTimer(&MapEffectControl::flash);
        clearTimer(&MapEffectControl::splash);
        if (rain_) {
            rain_->removeFromLayer();
            rain_.reset();
        }
    }
    // Shows lightning now and again after 5 to 9 seconds.
    void flash() {
        int pause = 5000 + static_cast<int>(chance() * 5) * 1000;
        if (addUI("dalei", 0, 0)) doOnce(pause, &MapEffectControl::flash);
    }
    void splash() {
        int x = static_cast<int>(avatar().x()) + within(splashWidth);
        int y = static_cast<int>(avatar().y()) + within(splashHeight);
        EffectUtil::addEffect(BasicEngine3D::current->eff3d, "shui", x, -2 * y);
    }
    static std::shared_ptr<Effect> addUI(const std::string& name, double x, double y) {
        auto effect = EffectUtil::addEffect(BasicEngine3D::current->ui, name, x, y);
        if (effect) effect->rotationX(tilt);
        return effect;
    }

    std::shared_ptr<Effect> rain_;
};

const Controller<MapEffectControl> weather;

}  // namespace
