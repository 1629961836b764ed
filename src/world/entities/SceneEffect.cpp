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

constexpr int mostIds = 1000000;

// Designers place the effects of a scene: a finger takes one along until it lets go.
class EffectPlacing : public Owner {
public:
    EffectPlacing() {
        App::addStageEvent(Input::Move, then(&EffectPlacing::move));
        App::addStageEvent(Input::Release, then([this] { isHeld_ = false; }));
    }

    void setMoveEff(SceneEffect& effect) {
        if (Thing* before = moveeff()) before->selecte(false);
        effect.selecte(true);
        moveeff_ = effect.key;
        isHeld_ = true;
    }
    // The one that was taken last.
    Thing* moveeff() const { return session<ThingSprite>().getThing(moveeff_); }
    void removeMoveEff() {
        if (Thing* effect = moveeff()) session<ThingSprite>().removeThing(*effect);
        moveeff_ = {};
    }
    // Those of the scene that is played, as the tables want them.
    static void save() {
        Value all = Value::list();
        session<ThingSprite>().eachThing([&](Thing& thing) {
            if (thing.data().kind == AnKind::EFFECT && thing.data().model != "anquanqu")
                all.push(Value::object({{"px", thing.x()}, {"py", thing.y()}, {"cid", thing.data().model}}));
        });
        std::string scene = std::to_string(MapUtil::here());
        Alert(DeviceUtils::saveFile("scene_effect" + scene + ".json", toJson(Value::object({{scene, all}}))));
    }

private:
    void move(const Input& input) {
        Thing* effect = isHeld_ ? moveeff() : nullptr;
        if (effect) effect->setPlace(session<MapSprite>().getClickPoint({input.x, input.y}));
    }

    ThingKey moveeff_;
    bool isHeld_ = false;
};

void placeEffect(const Value& rest) {
    SceneEffect::isSeteff = true;
    session<EffectPlacing>();
    std::string name;
    for (const Value& word : rest.items()) name += word.view();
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
const GMWord remove("delete", [](const Value&) { session<EffectPlacing>().removeMoveEff(); });
const OfferAs placing[] = {
    {"MapSprite.moveeff", Told{[] { return session<EffectPlacing>().moveeff(); }}},
    {"MapSprite.setMoveEff",
     [](Thing* thing) {
         if (auto* effect = dynamic_cast<SceneEffect*>(thing); effect && effect->data().kind == AnKind::EFFECT)
             session<EffectPlacing>().setMoveEff(*effect);
     }},
};
const GMWord save("save", [](const Value&) { EffectPlacing::save(); });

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

// What shows the way is no decoration.
bool SceneEffect::isWanted() const {
    bool isMark = data().kind != AnKind::EFFECT || data().id >= firstMark || data().model == "cq_csm";
    return isMark || session<ThingSprite>().isShowScene;
}

SceneExit::SceneExit(std::shared_ptr<ThingData> data) : SceneEffect(std::move(data)) { outline = {-44, -25, 88, 50}; }

bool SceneExit::isMaze() { return MapUtil::isMofang() && MapUtil::here() < MAP_MOFANGSHI; }

int32_t SceneExit::target() const { return key.id == CastleGate ? MAP_TOLVEK : static_cast<int32_t>(key.id); }

void SceneExit::setVisible(bool on) {
    SceneEffect::setVisible(on);
    sprite.setVisible(on);
}
