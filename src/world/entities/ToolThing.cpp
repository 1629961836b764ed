#include "world/entities/ToolThing.h"

#include "engine/effects/EffectUtil.h"
#include "engine/sprites/Image3D.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Definitions.h"
#include "gamedata/UrlManager.h"
#include "velm/Tween.h"

namespace {

// The movements of a falling item in pixels. Negative ones go up.
constexpr double bounces[] = {-30, 30, -15, 15, -5, 5};
constexpr double bounceTime = .15;  // seconds for each movement

}  // namespace

ToolThing::ToolThing(std::shared_ptr<ThingData> record) : Thing(std::move(record)), img_(make<Image3D>()) {
    outline = {-20, -20, 40, 40};
    const Value& row = table("item")[data().cid];
    int32_t quality = row.i("color");
    if (quality && row.i("level_num"))  // a beam of light in the colour of the item's quality
        body->addeffect(EffectUtil::getEffect("l_" + std::to_string(quality)), true);
    body->addChild(img_);
}

void ToolThing::onEnterView() {
    img_->loadImage(UrlManager::getToolImg(AnCategory::getjid(data().cid)));
    sprite.added();
}

void ToolThing::fall() {
    bounces_ = 0;
    bounce();
}

void ToolThing::bounce() {
    if (bounces_ == std::size(bounces)) return;
    double movement = bounces[bounces_];
    ++bounces_;
    Tween::count(y(), y() + movement, bounceTime, then(&ToolThing::rise), then(&ToolThing::bounce));
}
