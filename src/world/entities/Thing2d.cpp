#include "world/entities/Thing2d.h"

#include "engine/io/UrlManager.h"
#include "session/session.h"
#include "world/entities/AnConst.h"
#include "world/entities/Thing.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"

namespace {

constexpr int32_t campBattle = 30700;

}  // namespace

void Thing2d::added() {
    if (isPngName()) return showPicture();
    const ThingData& data = thing_.data();
    bool isShown = session<ThingSprite>().thingSpvis && (data.kind != AnKind::NPC || MapUtil::here() != campBattle);
    if (isShown && ThingUtil::OnlyshowName(data)) nameText_.showName(true);
}

// The names of the first NPCs are painted.
bool Thing2d::isPngName() const {
    return thing_.data().kind == AnKind::NPC && static_cast<const AnData&>(thing_.data()).lvl == 1;
}

void Thing2d::showPicture() {
    if (picture_ || AnKind::notName(static_cast<const AnData&>(thing_.data()).npcType)) return;
    picture_ = make<GameClip3D>(false, true);
    picture_->scaleX(.8), picture_->scaleY(.8);
    picture_->centerPoint.y = thing_.outline.height + 10;
    picture_->setSourcedata(UrlManager::getNPCnameImg(), thing_.data().cid);
    picture_->SetAction(AnConst::PICTURE);
    thing_.body->addclipeff(picture_);
}

void Thing2d::ShowName(bool on) {
    if (!isPngName()) nameText_.showName(on);
}

void Thing2d::upDateName() { nameText_.upDateName(); }

int Thing2d::getNameheight() const { return isPngName() ? 90 : nameText_.getHeight(); }
