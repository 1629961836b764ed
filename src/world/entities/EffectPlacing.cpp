/*
 * Lets a designer arrange a scene's effects by typed words and by dragging. One word puts a new
 * effect where the avatar stands, and setMoveEff then makes an effect the selected one, which
 * follows the pointer until release. Deleting acts on that selection, while saving gathers the
 * effects from ThingSprite. The selection is held as a key and looked up at each use, so an effect
 * that has gone is simply skipped.
 */
#include "world/entities/EffectPlacing.h"

#include "base/random.h"
#include "engine/effects/EffectUtil.h"
#include "platform/DeviceUtils.h"
#include "screens/alerts/alerts.h"
#include "screens/GMControl.h"
#include "velm/App.h"
#include "velm/StageObj.h"
#include "world/entities/SceneEffect.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"

namespace {

constexpr int mostIds = 1000000;

void placeEffect(const Value& rest) {
    SceneEffect::isSeteff = true;
    session<EffectPlacing>();
    std::string name;
    // The words are joined without spaces: "ab" and "cd" look up "abcd".
    for (const Value& word : rest.items()) name += word.view();
    if (!EffectUtil::effdata().count(name)) return;
    auto data = std::make_shared<ThingData>();
    data->kind = AnKind::EFFECT, data->id = static_cast<int64_t>(chance() * mostIds);
    data->model = data->nickname = name;
    data->px = static_cast<int16_t>(avatar().x()), data->py = static_cast<int16_t>(avatar().y());
    session<ThingSprite>().addThing(make<SceneEffect>(data));
}
const GMWord addeffect("addeffect", placeEffect), add("add", placeEffect);
const GMWord remove("delete", [](const Value&) { session<EffectPlacing>().removeMoveEff(); });
const GMWord save("save", [](const Value&) { EffectPlacing::save(); });

}  // namespace

EffectPlacing::EffectPlacing() {
    App::addStageEvent(Input::Move, then(&EffectPlacing::move));
    // Only the dragging ends here; moveeff_ stays, so the effect can still be deleted after
    // release.
    App::addStageEvent(Input::Release, then([this] { isHeld_ = false; }));
}

void EffectPlacing::setMoveEff(SceneEffect& effect) {
    // Deselecting comes first: if the same effect is taken again, the reverse order would leave it
    // unselected.
    if (Thing* before = session<ThingSprite>().getThing(moveeff_)) before->selecte(false);
    effect.selecte(true);
    moveeff_ = effect.key, isHeld_ = true;
}

void EffectPlacing::removeMoveEff() {
    if (Thing* effect = session<ThingSprite>().getThing(moveeff_)) session<ThingSprite>().removeThing(*effect);
    moveeff_ = {};
}

void EffectPlacing::move(const Input& input) {
    Thing* effect = isHeld_ ? session<ThingSprite>().getThing(moveeff_) : nullptr;
    if (effect) effect->setPlace(session<MapSprite>().getClickPoint({input.x, input.y}));
}

void EffectPlacing::save() {
    Value all = Value::list();
    session<ThingSprite>().eachThing([&](Thing& thing) {
        if (thing.data().kind == AnKind::EFFECT && thing.data().model != "anquanqu")
            all.push(Value::object({{"px", thing.x()}, {"py", thing.y()}, {"cid", thing.data().model}}));
    });
    // The scene id is both in the file name and the key: scene 12 gives scene_effect12.json with
    // {"12": [...]}, the list being empty if no effect qualifies.
    std::string scene = std::to_string(MapUtil::here());
    Alert(DeviceUtils::saveFile("scene_effect" + scene + ".json", toJson(Value::object({{scene, all}}))));
}
