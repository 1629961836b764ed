/*
 * Gives a gatherable thing its glow at construction, loads its picture when it comes into view and
 * swaps its name on demand.
 */
#include "world/entities/Produce.h"

#include "engine/effects/EffectUtil.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Definitions.h"

Produce::Produce(std::shared_ptr<ThingData> record) : Thing(std::move(record)) {
    outline = {-35, -40, 70, 45};
    body->setDir(1);
    auto shine = EffectUtil::getEffect("wakuang");
    if (shine) shine->y(200);
    body->addeffect(shine);
}

void Produce::onEnterView() {
    body->addClip3D(MulitBody::BODY).setSourcedata(AnCategory::NPC, data().look(), true);
    sprite.added();
    sprite.ShowName(true);
}

void Produce::tellOf(const std::string& gatherer) {
    // The nickname is overwritten here, so the own name has to come from the table again.
    data().nickname = gatherer.empty() ? table("grass")[data().cid].s("name") : gatherer;
    sprite.upDateName();
}
