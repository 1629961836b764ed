#include "base/random.h"
#include "engine/core/Engine3D.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/Scenes.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"

namespace {

constexpr double tilt = 60;                     // degrees
constexpr int besidePlayer = 600, along = 400;  // pixels of the map around the player

int within(int range) { return static_cast<int>((chance() * 2 - 1) * static_cast<float>(range)); }

// Thunderstorms: rain on the whole screen, lightning now and then, and splashes on the ground.
class MapEffectControl : public Owner {
public:
    MapEffectControl() {
        addEvent(Events::mapChange, &MapEffectControl::removeSelf);
        addEvent(Events::changemapmoster, &MapEffectControl::show);
    }

private:
    void show() {
        constexpr int32_t stormy[] = {MAP_KELUMEN, MAP_BENZHEN};
        if (std::ranges::count(stormy, MapUtil::here()) == 0) return;
        removeSelf(0);
        strike();
        doFrameLoop(1, &MapEffectControl::splash);
        rain_ = addUI("xiayu", 900, -500);
    }
    void removeSelf(int32_t) {
        clearTimer(&MapEffectControl::strike);
        clearTimer(&MapEffectControl::splash);
        if (rain_) {
            rain_->removeFromLayer();
            rain_.reset();
        }
    }
    void strike() {
        if (addUI("dalei", 0, 0)) doOnce(5000 + static_cast<int>(chance() * 5) * 1000, &MapEffectControl::strike);
    }
    void splash() {
        EffectUtil::addEffect(BasicEngine3D::current->eff3d, "shui",
                              static_cast<int>(avatar().x()) + within(besidePlayer),
                              -2 * (static_cast<int>(avatar().y()) + within(along)));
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
