#include "world/entities/ThingGouhuo.h"

#include "gamedata/AnCategory.h"
#include "script/session.h"
#include "world/entities/ThingSprite.h"

ThingGouhuo::ThingGouhuo(std::shared_ptr<ThingData> data) : Thing(std::move(data)) {
    body->addEffdat("bonfire", false, false, 1);
    auto& clip = ring_->add<GameClip3D>(false, true);
    clip.scaleY(2);
    clip.setSourcedata(AnCategory::USER, "bonfire_r", true);
}

void ThingGouhuo::onEnterView() {
    ring_->setPosition(x(), -2 * y());
    session<ThingSprite>().addeff(ring_, false);
}

void ThingGouhuo::removebody() {
    Thing::removebody();
    ring_->removeFromLayer();
}
