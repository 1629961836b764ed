#include "world/entities/SceneEffect.h"

#include "base/lists.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/Scenes.h"
#include "script/session.h"
#include "world/entities/EffectPlacing.h"
#include "world/entities/ThingSprite.h"
#include "world/map/MapUtil.h"

namespace {

// They lie on the ground.
constexpr std::string_view downArr[] = {
    "qmlx_jt1",    "qmlx_jt2",   "qmlx_jt3",   "qmlx_jt4",   "qmlx_jt5",   "qmlx_jt6",
    "qmlx_jt7",    "qmlx_jt8",   "sswc_jt",    "fazhen",     "teskelshui", "teskelshui2",
    "teskelshui3", "yangjiang1", "yangjiang2", "yangjiang3", "yangjiang4", "yangjiang5",
};
// These are clips, not particles.
constexpr std::string_view datArr[] = {"anquanqu", "FS_huoqiang", "gaobeidian_1", "gaobeidian_2", "sswc_m"};

constexpr int effectRange = 15, frameTime = 200;

}  // namespace

SceneEffect::SceneEffect(std::shared_ptr<ThingData> record) : Thing(std::move(record)) {
    outline = {-80, -80, 160, 160};
    const std::string& name = data().model;
    bool lies = data().actiontype == 1;
    body->down = lies || has(downArr, name);
    if (lies || has(datArr, name)) {
        // Several beside each other, such as flames, don't move in step.
        body->addEffdat(name, false, false, -1, frameTime).gotoAndPlay(static_cast<int>(data().id & 7));
    } else body->addeffect(EffectUtil::getEffect(name), true);
}

void SceneEffect::start() {
    if (data().kind != AnKind::EFFECT) return Thing::start();
    setPlace({double(data().px), double(data().py)});
    pathPosition = CurrPoint();
    updateInViewState();
}

void SceneEffect::clickHandler() { session<EffectPlacing>().setMoveEff(*this); }

int SceneEffect::getRemoveDis() const { return data().kind == AnKind::HUOQIANG ? Thing::getRemoveDis() : effectRange; }

bool SceneEffect::isWanted() const {
    return data().kind != AnKind::EFFECT || data().id >= firstMark || session<ThingSprite>().isShowScene;
}

SceneExit::SceneExit(std::shared_ptr<ThingData> data) : SceneEffect(std::move(data)) { outline = {-44, -25, 88, 50}; }

bool SceneExit::isMaze() { return MapUtil::isMofang() && MapUtil::here() < MAP_MOFANGSHI; }

int32_t SceneExit::target() const { return key.id == CastleGate ? MAP_TOLVEK : static_cast<int32_t>(key.id); }

void SceneExit::setVisible(bool on) {
    SceneEffect::setVisible(on);
    sprite.setVisible(on);
}
