#include "world/entities/Pet.h"

#include "animations/AnConst.h"
#include "animations/AnmationdataManger.h"
#include "base/maps.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/AnCategory.h"
#include "gamedata/EqConst.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/map/MapUtil.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

using Fuzhu = FuzhuDatacontrol;

constexpr int creatureFrame = 100;  // milliseconds for which each frame of a summoned creature is shown
constexpr int levelUpDelay = 50;    // milliseconds

}  // namespace

Pet::Pet(std::shared_ptr<PetData> data) : Animal(std::move(data)) {
    body->getPart(MulitBody::BODY)->loadBaseType = petData().gender;
    if (!isHero()) body->setFarmeSpeed(creatureFrame);
    else if (isOwn()) body->addeffect(EffectUtil::getEffect("yidaoguang"));
}

User* Pet::owner() const { return dynamic_cast<User*>(ThingUtil::getThingById(petData().ownerId)); }
bool Pet::isOwn() const { return petData().ownerId == myself().id; }

// Shows the looks of a hero: his fashion, or else clothes and a weapon that suit his wings.
void Pet::LoadBody() {
    if (!isHero() || !changeId.empty()) return Animal::LoadBody();
    const PetData& data = petData();
    auto worn = [&](EqConst::Part part) { return valueIn(data.equips, part); };  // an id; 0 if he wears nothing there
    // Shows the model on this part of the body. An empty name clears the part, if there is one.
    auto show = [&](MulitBody::Slot slot, const std::string& model) {
        if (!model.empty() || body->getPart(slot)) body->addClip3D(slot).setSourcedata(AnCategory::USER, model, true);
    };
    if (int32_t fashion = worn(EqConst::SHIZ)) {
        show(MulitBody::WUQI, "");  // fashion is shown without a weapon
        show(MulitBody::BODY, AnCategory::getUserShiZhuang(fashion));
    } else {
        Look look = pethudun(worn(EqConst::WING), data.gender, data.faction);
        show(MulitBody::BODY, AnCategory::getUserEQ(look.yifu));
        show(MulitBody::WUQI, AnCategory::getUserEQ(look.wuqi, data.gender));
    }
    setAction(restAction());
}

// Pets have no names in battles, because the scene is crowded there.
void Pet::showname(bool) { sprite.ShowName(!MapUtil::isZhanChangIn()); }

bool Pet::isWanted() const { return Fuzhu::isShown(Fuzhu::companions) && Fuzhu::isShown(Fuzhu::monsters); }

void Pet::showWanted() {
    if (body->visible() != isSeen()) sprite.setVisible(isSeen());
    Animal::showWanted();
}

void Pet::onEnterView() {
    Animal::onEnterView();
    showname(true);
}

// On fast devices heroes run with the smoother animation that players have.
int Pet::shownAction(int action) const {
    bool runsSmoothly = isHero() && AnmationdataManger::run_16;
    return runsSmoothly && action == AnConst::RUN ? AnConst::RUN_M : action;
}

void Pet::herolvlup() {
    doOnce(levelUpDelay, [this] { body->addeffect(EffectUtil::getEffect("sj")); });
}

static const Offer<&Pet::herolvlup> petForScripts;
