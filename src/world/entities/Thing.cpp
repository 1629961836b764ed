#include "world/entities/Thing.h"

#include "base/lists.h"
#include "script/Offer.h"
#include "script/session.h"
#include "velm/Tween.h"
#include "world/entities/SmallMaps.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/events.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

constexpr double faint = .1;  // opacity at which a thing begins to fade in

// Whether a player has the stealth buff. He is drawn translucent then.
bool isSneaking(const Thing& thing) {
    constexpr int32_t stealth = 35;
    auto* animal = dynamic_cast<const Animal*>(&thing);
    return animal && has(animal->states, stealth);
}

AnKind::Type typeOf(AnKind::Kind kind) {
    if (kind >= AnKind::EXIT) return AnKind::T_EXIT;
    if (kind >= AnKind::EFFECT) return AnKind::T_EFFECT;
    return AnKind::T_THING;
}

// The opacity that a thing has in its cell. Players in stealth are translucent, and so are things behind a building or
// a tree. An exit never is, so that the player finds the way out.
double opacityAt(Cell cell, const Thing& thing) {
    constexpr double sneaking = .5, behindScenery = .6;
    if (isSneaking(thing)) return sneaking;
    bool isHidden = session<MapData>().isAlpha(cell) && thing.data().kind != AnKind::EXIT;
    return isHidden ? behindScenery : 1;
}

}  // namespace

Thing::Thing(std::shared_ptr<ThingData> data)
    : key{typeOf(data->kind), data->id}, data_(std::move(data)), fade_(faint) {}

Thing::~Thing() { body->removeFromLayer(); }

void Thing::start() { setPathPosition({data().px, data().py}); }

void Thing::setPlace(MapPoint place) {
    place_ = place;
    isMoved_ = true;
}

Cell Thing::CurrPoint() const { return MapUtil::getPosition(place_); }

void Thing::setPathPosition(Cell cell) {
    setPlace(MapUtil::getRealPosition(cell));
    enterCell(cell);
}

void Thing::enterCell(Cell cell) {
    pathPosition = cell;
    standAlpha_ = opacityAt(cell, *this);
    showAlpha();
    bool isPlayerHimself = data().kind == AnKind::PLAYER;
    if (isPlayerHimself) {
        session<MapData>().currPoint = cell;
        SendEvent(Events::playersendmaxmap);
    }
    updateInViewState();
    SmallMaps::moved(*this);
}

int Thing::getRemoveDis() const { return ThingSprite::showRange; }

void Thing::updateInViewState() {
    bool isNear = data().kind == AnKind::PLAYER || ThingSprite::isInview(pathPosition, getRemoveDis());
    if (isNear == inView) return;
    auto& scene = session<ThingSprite>();
    bool isInScene = scene.getThing(key) == this;
    if (!isInScene) return;
    inView = isNear;
    if (isNear) {
        scene.addChildThing(*this);
        onEnterView();
    } else scene.removeChildThing(*this);
}

void Thing::added() { fade(1); }

void Thing::removebody() {
    sprite.removeFromLayer();
    body->removeFromLayer();
    fade(faint, {}, 0);  // so that it fades in again when it comes back into view
}

void Thing::fade(double to, Callback done, double seconds) {
    Tween::count(fade_, to, seconds, then(&Thing::setFade), std::move(done));
}

void Thing::setFade(double value) {
    fade_ = value;
    showAlpha();
}

void Thing::showAlpha() {
    body->alpha(fade_ * standAlpha_);
    sprite.alpha(fade_ * standAlpha_);
}

// The effects of NPCs are shown even if the player has switched effects off, because they mark tasks.
bool Thing::showsEffects() const {
    return data().kind == AnKind::NPC || FuzhuDatacontrol::isShown(FuzhuDatacontrol::effects);
}

void Thing::showWanted() {
    body->visible(isSeen());
    body->visEff(showsEffects());
}

void Thing::showname(bool on) {
    if (!ThingUtil::OnlyshowName(data())) sprite.ShowName(on);
}

bool Thing::hoverTest(MapPoint finger) const { return outline.contains(finger.x - x(), finger.y - y()); }

void Thing::clickHandler() {
    if (User* player = session<ThingSprite>().player()) player->clickThing(*this);
}

void Thing::draw() {
    showWanted();
    if (!isMoved_) return;
    isMoved_ = false;
    body->setPosition(place_.x, -2 * place_.y);
    sprite.upDatePos();
}

static const Offer<&Thing::pathPosition, &Thing::outline, &Thing::inView, &Thing::visible, &Thing::getheady,
                   &Thing::getRemoveDis, &Thing::updateInViewState, &Thing::setVisible, &Thing::showname,
                   &Thing::clickHandler>
    thingForScripts;
