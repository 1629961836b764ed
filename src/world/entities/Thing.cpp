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

constexpr double faint = .1, hidden = .6, sneaking = .5;

// A state of players.
bool isSneaking(const Thing& thing) {
    constexpr int32_t stealth = 35;
    auto* animal = dynamic_cast<const Animal*>(&thing);
    return animal && has(animal->states, stealth);
}

AnKind::Type typeOf(AnKind::Kind kind) {
    return kind >= AnKind::EXIT ? AnKind::T_EXIT : kind >= AnKind::EFFECT ? AnKind::T_EFFECT : AnKind::T_THING;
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
    bool isHidden = session<MapData>().isAlpha(cell) && data().kind != AnKind::EXIT;  // the way out is seen everywhere
    standAlpha_ = isSneaking(*this) ? sneaking : isHidden ? hidden : 1;
    showAlpha();
    if (data().kind == AnKind::PLAYER) {
        session<MapData>().currPoint = cell;
        SendEvent(Events::playersendmaxmap);
    }
    updateInViewState();
    SmallMaps::moved(*this);
}

int Thing::getRemoveDis() const { return ThingSprite::showRange; }

void Thing::updateInViewState() {
    auto& scene = session<ThingSprite>();
    bool isSeen = data().kind == AnKind::PLAYER || ThingSprite::isInview(pathPosition, getRemoveDis());
    if (isSeen == inView || scene.getThing(key) != this) return;
    inView = isSeen;
    if (isSeen) {
        scene.addChildThing(*this);
        onEnterView();
    } else scene.removeChildThing(*this);
}

void Thing::added() { fade(1); }

void Thing::removebody() {
    sprite.removeFromLayer();
    body->removeFromLayer();
    fade(faint, {}, 0);  // it comes back as softly as it came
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

// What an NPC wears above its head is no decoration.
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
    if (!std::exchange(isMoved_, false)) return;
    body->setPosition(place_.x, -2 * place_.y);
    sprite.upDatePos();
}

static const Offer<&Thing::pathPosition, &Thing::outline, &Thing::inView, &Thing::visible, &Thing::getheady,
                   &Thing::getRemoveDis, &Thing::updateInViewState, &Thing::setVisible, &Thing::showname,
                   &Thing::clickHandler>
    thingForScripts;
