#include "world/entities/SceneEffect.h"

#include "base/lists.h"
#include "base/random.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/Scenes.h"
#include "platform/DeviceUtils.h"
#include "screens/alerts/alerts.h"
#include "screens/GMControl.h"
#include "script/Offer.h"
#include "script/session.h"
#include "velm/App.h"
#include "velm/StageObj.h"
#include "world/entities/ThingSprite.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"

namespace {

constexpr int mostIds = 1000000;  // effects that designers add get a random id below this number

// A tool for the designers of scenes: they tap an effect, drag it to another place, and save the places of all effects.
class EffectPlacing : public Owner {
public:
    EffectPlacing() {
        App::addStageEvent(Input::Move, then(&EffectPlacing::move));
        App::addStageEvent(Input::Release, then([this] { isDragged_ = false; }));
    }

    void select(SceneEffect& effect) {
        if (Thing* before = selected()) before->selecte(false);
        effect.selecte(true);
        selected_ = effect.key;
        isDragged_ = true;
    }
    // The effect that was tapped last; null without one.
    Thing* selected() const { return session<ThingSprite>().getThing(selected_); }
    void removeSelected() {
        if (Thing* effect = selected()) session<ThingSprite>().removeThing(*effect);
        selected_ = {};
    }
    // Writes the effects of the current scene into a file, in the form of the table "scene_effect".
    static void save() {
        Value effects = Value::list();
        session<ThingSprite>().eachThing([&](Thing& thing) {
            bool isSafetyMark = thing.data().model == "anquanqu";  // the client adds these by itself
            if (thing.data().kind == AnKind::EFFECT && !isSafetyMark)
                effects.push(Value::object({{"px", thing.x()}, {"py", thing.y()}, {"cid", thing.data().model}}));
        });
        std::string scene = std::to_string(MapUtil::here());
        Alert(DeviceUtils::saveFile("scene_effect" + scene + ".json", toJson(Value::object({{scene, effects}}))));
    }

private:
    void move(const Input& input) {
        Thing* effect = isDragged_ ? selected() : nullptr;
        if (effect) effect->setPlace(session<MapSprite>().getClickPoint({input.x, input.y}));
    }

    ThingKey selected_;
    bool isDragged_ = false;
};

// The developer's command "addeffect NAME": adds an effect at the player's place, and lets taps select effects from
// then on.
void placeEffect(const Value& words) {
    SceneEffect::isSeteff = true;
    session<EffectPlacing>();
    std::string name;
    for (const Value& word : words.items()) name += word.view();
    if (!EffectUtil::effdata().count(name)) return;
    auto data = std::make_shared<ThingData>();
    data->kind = AnKind::EFFECT;
    data->id = static_cast<int64_t>(chance() * mostIds);
    data->model = data->nickname = name;
    data->px = static_cast<int16_t>(avatar().x());
    data->py = static_cast<int16_t>(avatar().y());
    session<ThingSprite>().addThing(make<SceneEffect>(data));
}
const GMWord addeffect("addeffect", placeEffect), add("add", placeEffect);
const GMWord remove("delete", [](const Value&) { session<EffectPlacing>().removeSelected(); });
const OfferAs placing[] = {
    {"MapSprite.moveeff", Told{[] { return session<EffectPlacing>().selected(); }}},
    {"MapSprite.setMoveEff",
     [](Thing* thing) {
         auto* effect = dynamic_cast<SceneEffect*>(thing);
         if (effect && effect->data().kind == AnKind::EFFECT) session<EffectPlacing>().select(*effect);
     }},
};
const GMWord save("save", [](const Value&) { EffectPlacing::save(); });

// Effects that lie flat on the ground, so that characters are drawn over them.
constexpr std::string_view flatEffects[] = {
    "qmlx_jt1",    "qmlx_jt2",   "qmlx_jt3",   "qmlx_jt4",   "qmlx_jt5",   "qmlx_jt6",
    "qmlx_jt7",    "qmlx_jt8",   "sswc_jt",    "fazhen",     "teskelshui", "teskelshui2",
    "teskelshui3", "yangjiang1", "yangjiang2", "yangjiang3", "yangjiang4", "yangjiang5",
};
// Effects that are animated pictures. All others consist of particles.
constexpr std::string_view pictureEffects[] = {"anquanqu", "FS_huoqiang", "gaobeidian_1", "gaobeidian_2", "sswc_m"};

constexpr int effectRange = 15;  // distance to the player in cells up to which effects are drawn
constexpr int frameTime = 200;   // milliseconds

}  // namespace

SceneEffect::SceneEffect(std::shared_ptr<ThingData> record) : Thing(std::move(record)) {
    outline = {-80, -80, 160, 160};
    const std::string& name = data().model;
    bool isPictureOnGround = data().actiontype == 1;  // see ThingSprite::addMapeff
    body->down = isPictureOnGround || has(flatEffects, name);
    if (isPictureOnGround || has(pictureEffects, name)) {
        // Each animation starts with another one of the first eight frames, so that neighbouring flames don't move in
        // step.
        int firstFrame = static_cast<int>(data().id & 7);
        body->addEffdat(name, false, false, -1, frameTime).gotoAndPlay(firstFrame);
    } else body->addeffect(EffectUtil::getEffect(name), true);
}

void SceneEffect::start() {
    if (data().kind != AnKind::EFFECT) return Thing::start();
    setPlace({double(data().px), double(data().py)});
    pathPosition = CurrPoint();
    updateInViewState();
}

void SceneEffect::clickHandler() { session<EffectPlacing>().select(*this); }

int SceneEffect::getRemoveDis() const { return data().kind == AnKind::HUOQIANG ? Thing::getRemoveDis() : effectRange; }

// A setting hides the decorations of the scene, but not the effects that mark something, such as an exit or a safe
// zone.
bool SceneEffect::isWanted() const {
    bool isExitMark = data().model == "cq_csm";
    bool isDecoration = data().kind == AnKind::EFFECT && data().id < firstMark && !isExitMark;
    return !isDecoration || session<ThingSprite>().isShowScene;
}

SceneExit::SceneExit(std::shared_ptr<ThingData> data) : SceneEffect(std::move(data)) { outline = {-44, -25, 88, 50}; }

bool SceneExit::isMaze() { return MapUtil::isMofang() && MapUtil::here() < MAP_MOFANGSHI; }

int32_t SceneExit::target() const { return key.id == CastleGate ? MAP_TOLVEK : static_cast<int32_t>(key.id); }

void SceneExit::setVisible(bool on) {
    SceneEffect::setVisible(on);
    sprite.setVisible(on);
}
