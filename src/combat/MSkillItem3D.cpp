#include "combat/MSkillItem3D.h"

#include "base/clock.h"
#include "combat/events.h"
#include "combat/FightControl.h"
#include "engine/effects/EffectUtil.h"
#include "engine/sprites/Arc.h"
#include "gamedata/CoolManager.h"
#include "gamedata/DragVO.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/SkillConst.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "velm/App.h"
#include "velm/Image.h"
#include "velm/UIMouseMgr.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"

namespace {

// Comes up under the finger that holds the charge, and turns it to where the finger goes. When the finger is lifted it
// tells by "skill_yeman" where to charge: 1 to 8.
class AimPad : public UIBase3D {
public:
    AimPad() : ground_(add<Image>("png.comp.btn.shifa2")), knob_(add<Image>("png.comp.btn.shifa1")) {
        for (Image* part : {&ground_, &knob_}) {
            part->offsetX(.5);
            part->offsetY(.5);
            part->mouseEnabled = false;
        }
        UIMouseMgr::stage.add(UIEvent::mouseMove, then(&AimPad::move));
        UIMouseMgr::stage.add(UIEvent::mouseUp, then(&AimPad::release));
    }
    void bengin(const UIMouseEvent& event) {
        UIPoint place = StageObj::toUI(event.place);
        finger_ = event.touchPointID;
        pressedAt_ = CacheTimer::time;
        setPosition(place.x, place.y);
        knob_.setPosition();
        App::getBottom().addChild(self());
        if (!fangxiang_) fangxiang_ = EffectUtil::getEffect("ZS_ymcs_fx");
        if (fangxiang_) avatar().body->addChild(fangxiang_);
        turn(avatar().Dir());
        takeOver();
    }

private:
    void move(const UIMouseEvent& event) {
        constexpr double reach = 70;
        if (event.touchPointID != finger_) return;
        UIPoint place = StageObj::toUI(event.place);
        double dx = place.x - x(), dy = place.y - y(), away = std::hypot(dx, dy);
        if (place.x < StageObj::startWidth / 2 || away < 1) return;
        UIMouseMgr::cancelClick(finger_);  // it may end over another skill
        double share = std::min(away, reach) / away;
        knob_.setPosition(dx * share, dy * share);
        turn(MapUtil::getDirByPixel({0, 0}, {dx, dy}));
    }
    void release(const UIMouseEvent& event) {
        constexpr double tap = 100;  // milliseconds: whoever only taps charges ahead
        if (event.touchPointID != finger_) return;
        finger_ = -1;
        removeSelf();
        if (fangxiang_) fangxiang_->removeSelf();
        SendEvent(Events::skill_yeman, CacheTimer::time - pressedAt_ < tap ? avatar().Dir() : isdir_);
    }
    void turn(int direction) {
        isdir_ = direction;
        if (fangxiang_) fangxiang_->rotationZ((9 - direction) * 45);
    }

    Image &ground_, &knob_;
    std::shared_ptr<Effect> fangxiang_;  // the arrow at the player's feet
    int finger_ = -1, isdir_ = 1;
    double pressedAt_ = 0;
};

constexpr int32_t passive = -1376;
constexpr uint32_t shade = 0xB2000000;

}  // namespace

MSkillItem3D::MSkillItem3D() {
    changeSkillvo(nullptr);
    listen(item, UIEvent::mouseDown, &MSkillItem3D::press);
    listen(item, UIEvent::mouseUp, [this](const UIMouseEvent& event) {
        if (UIMouseMgr::isTap(event.touchPointID)) useOnce();  // also when it has slid here
    });
    click(item, &MSkillItem3D::useOnce);  // and a key
    addEvent(Events::skill_yeman, &MSkillItem3D::aimed);
    click(jia1, [this] {
        if (propsVo_) return useOnce();  // an item that a package has laid there has no icon
        UIopenManager::Open({.type = "jineng", .action = MenuParams::OPEN, .tag = std::string("set")});
    });
    addEvent(Events::Start3DCool, [this](int32_t skill, std::optional<int32_t> more) {
        startCool(skill, session<CoolManager>().isCool(skill) ? more : more.value_or(0));
    });
}

void MSkillItem3D::changeSkillvo(std::shared_ptr<DragVO> content) {
    propsVo_ = std::move(content);
    bool isShown = propsVo_ && propsVo_->id;
    if (isShown) item.skin("png.skill." + std::to_string(propsVo_->id));
    showIf(isShown, item);
    showIf(!isShown, bg_img, jia1);
    if (isSkill()) startCool(getSkillid(), {});
}

int32_t MSkillItem3D::getSkillid() const { return propsVo_ ? propsVo_->cid : -1; }
bool MSkillItem3D::isSkill() const { return propsVo_ && ItemConst::isType(propsVo_->cid, ItemConst::SKILL); }

void MSkillItem3D::showLock(bool on) {
    if (!mark_ && !on) return;
    if (!mark_) {
        mark_ = make<Image>("png.mobile.jn_xz");
        mark_->setPosition(-12, -12);
        mark_->mouseEnabled = false;
    }
    if (on) addChild(mark_);
    else mark_->removeSelf();
}

// The charge is aimed as long as the finger holds it.
void MSkillItem3D::press(const UIMouseEvent& event) {
    if (isCool_ || !SkillConst::isSecretOrPlain(getSkillid(), SkillConst::ChongZhuang)) return;
    aims_ = isHeld_ = true;
    session<AimPad>().bengin(event);
}
void MSkillItem3D::aimed(int32_t direction) {
    if (!std::exchange(aims_, false)) return;
    session<FightControl>().aimedDir = direction;
    isHeld_ = false;
    useOnce();
}

// What a finger does is told twice within a frame.
void MSkillItem3D::useOnce() {
    if (std::exchange(isHeld_, true)) return;
    doFrameOnce(1, [this] { isHeld_ = false; });
    use();
}

void MSkillItem3D::use() {
    if (!propsVo_) return;
    if (auto* skill = dynamic_cast<SkillVO*>(propsVo_.get())) {
        if (skill->isPassive()) return alertLanguage(passive);
        session<FightControl>().setAttackSkill(*skill);
        return SendEvent(Events::showpktishi);
    }
    auto item = session<ItemDataManager>().getVoByCid(getSkillid());
    if (item) ItemDataManager::use(item);
    else alertLanguage(Texts::itemIsMissing);
}

void MSkillItem3D::startCool(int32_t skill, std::optional<int32_t> more) {
    bool isShared = SkillConst::isHeJi(skill) && SkillConst::isHeJi(getSkillid());  // those of heroes cool as one
    if (!isSkill() || (skill != getSkillid() && !isShared)) return;
    auto draw = then([this, own = int64_t{getSkillid()}](double part) {
        if (getSkillid() == own) showCool(part);
    });
    auto& cooling = session<CoolManager>();
    if (more) cooling.StartCool(skill, static_cast<SkillVO&>(*propsVo_).cool + *more);
    if (!cooling.show(skill, draw)) showCool(1);
}

// The dark part is what is still to come.
void MSkillItem3D::showCool(double part) {
    if (!arc_) {
        double radius = item.width() / 2 - 6;
        arc_ = make<Arc>(radius, radius, 0, shade, 0);
        arc_->setPosition(item.width() / 2, item.height() / 2);
    }
    arc_->arcRange = part * 180;
    arc_->arcRotation = part * 180 - 90;
    bool isCool = part < 1;
    if (isCool && !isCool_) item.addChild(arc_);
    if (!isCool) arc_->removeSelf();
    isCool_ = isCool;
}
