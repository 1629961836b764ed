#include "world/entities/ThingGouhuo.h"

#include "gamedata/AnCategory.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "script/session.h"
#include "world/entities/ThingSprite.h"

namespace {

constexpr const char* window = "gouhuo";

// The bonfire that the player has tapped last. The script of the window asks for it.
struct TappedFire : Owner {
    ThingKey key;
};
const OfferAs tapped("GlobalVar.isgouhuo", Told{[]() -> const ThingData* {
                         const Thing* fire = session<ThingSprite>().getThing(session<TappedFire>().key);
                         return fire ? &fire->data() : nullptr;
                     }});

}  // namespace

ThingGouhuo::ThingGouhuo(std::shared_ptr<ThingData> data) : Thing(std::move(data)) {
    body->addEffdat("bonfire", false, false, 1);
    auto& clip = ring_->add<GameClip3D>(false, true);
    clip.scaleY(2);
    clip.setSourcedata(AnCategory::USER, "bonfire_r", true);
}

// The window of a bonfire comes from downloaded scripts. If they are missing, the bonfire can't be tapped, and a tap on
// it counts as a tap on the ground.
bool ThingGouhuo::hoverTest(MapPoint finger) const {
    if (!Thing::hoverTest(finger)) return false;
    return Script::getDef("ScriptApp").get("uicladic").get(window).truthy();
}

void ThingGouhuo::clickHandler() {
    session<TappedFire>().key = key;
    UIopenManager::Open({.type = window});
}

void ThingGouhuo::onEnterView() {
    ring_->setPosition(x(), -2 * y());
    session<ThingSprite>().addeff(ring_, false);
}

void ThingGouhuo::removebody() {
    Thing::removebody();
    ring_->removeFromLayer();
}
