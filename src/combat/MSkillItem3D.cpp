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

// The pad with which the player aims the warrior's charge (野蛮冲撞). It appears under the finger that holds the skill,
// and an arrow at the role's feet points to where the finger moves. When the finger is lifted the pad sends the
// direction (1 to 8) with the event "skill_yeman".
class AimPad : public UIBase3D {
public:
    AimPad() : background_(add<Image>("png.comp.btn.shifa2")), knob_(add<Image>("png.comp.btn.shifa1")) {
        for (Image* part : {&background_, &knob_}) {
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
        if (!arrow_) arrow_ = EffectUtil::getEffect("ZS_ymcs_fx");
        if (arrow_) avatar().body->addChild(arrow_);
        turn(avatar().Dir());
        takeOver();
    }

private:
    void move(const UIMouseEvent& event) {
        constexpr double radius = 70;  // pixels that the knob can move away from the middle
        if (event.touchPointID != finger_) return;
        UIPoint place = StageObj::toUI(event.place);
        double dx = place.x - x(), dy = place.y - y(), distance = std::hypot(dx, dy);
        bool isInLeftHalf = place.x < StageObj::startWidth / 2;
        if (isInLeftHalf || distance < 1) return;
        UIMouseMgr::cancelClick(finger_);  // otherwise the finger would use another skill if it is lifted there
        double scale = std::min(distance, radius) / distance;
        knob_.setPosition(dx * scale, dy * scale);
        turn(MapUtil::getDirByPixel({0, 0}, {dx, dy}));
    }
    // After a short tap the role charges straight ahead.
    void release(const UIMouseEvent& event) {
        constexpr double longestTap = 100;  // milliseconds
        if (event.touchPointID != finger_) return;
        finger_ = -1;
        removeSelf();
        if (arrow_) arrow_->removeSelf();
        bool isTap = CacheTimer::time - pressedAt_ < longestTap;
        SendEvent(Events::skill_yeman, isTap ? avatar().Dir() : direction_);
    }
    void turn(int direction) {
        constexpr int degreesPerStep = 45, directions = 8;
        direction_ = direction;
        if (arrow_) arrow_->rotationZ((directions + 1 - direction) * degreesPerStep);
    }

    Image &background_, &knob_;
    std::shared_ptr<Effect> arrow_;
    int finger_ = -1, direction_ = 1;
    double pressedAt_ = 0;
};

constexpr int32_t isPassiveText = -1376;
constexpr uint32_t shadeColour = 0xB2000000;

}  // namespace

// A tap uses the skill or item. In an empty place it opens the settings of the skill bar.
MSkillItem3D::MSkillItem3D() {
    changeSkillvo(nullptr);
    listen(item, UIEvent::mouseDown, &MSkillItem3D::press);
    listen(item, UIEvent::mouseUp, [this](const UIMouseEvent& event) {
        if (UIMouseMgr::isTap(event.touchPointID)) useOnce();  // also if the finger was pressed beside the place
    });
    click(item, &MSkillItem3D::useOnce);                  // a key only sends a click
    addEvent(Events::skill_yeman, &MSkillItem3D::aimed);  // the player has aimed the charge
    click(addImage, [this] {
        if (propsVo_) return useOnce();  // items that scripts have put here can lack an icon, and this image stays
        UIopenManager::Open({.type = "jineng", .action = MenuParams::OPEN, .tag = std::string("set")});
    });
    // Shows the cooldown of a skill. If none is running it begins now. A running one only begins anew if `more` is
    // given.
    addEvent(Events::Start3DCool, [this](int32_t skill, std::optional<int32_t> more) {
        startCool(skill, session<CoolManager>().isCool(skill) ? more : more.value_or(0));
    });
}

void MSkillItem3D::changeSkillvo(std::shared_ptr<DragVO> content) {
    propsVo_ = std::move(content);
    bool isShown = propsVo_ && propsVo_->id;
    if (isShown) item.skin("png.skill." + std::to_string(propsVo_->id));
    showIf(isShown, item);
    showIf(!isShown, emptyButton, addImage);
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

// The charge isn't used at once: the player aims it as long as his finger stays on the skill.
void MSkillItem3D::press(const UIMouseEvent& event) {
    if (isCool_ || !SkillConst::isSecretOrPlain(getSkillid(), SkillConst::ChongZhuang)) return;
    isAiming_ = ignoresTaps_ = true;
    session<AimPad>().bengin(event);
}
void MSkillItem3D::aimed(int32_t direction) {
    if (!isAiming_) return;
    isAiming_ = false;
    session<FightControl>().aimedDir = direction;
    ignoresTaps_ = false;
    useOnce();
}

// Uses the skill or item once for each tap. A tap is reported by two events within a frame, and the second event is
// ignored.
void MSkillItem3D::useOnce() {
    if (ignoresTaps_) return;
    ignoresTaps_ = true;
    doFrameOnce(1, [this] { ignoresTaps_ = false; });
    use();
}

void MSkillItem3D::use() {
    if (!propsVo_) return;
    if (auto* skill = dynamic_cast<SkillVO*>(propsVo_.get())) {
        if (skill->isPassive()) return alertLanguage(isPassiveText);
        session<FightControl>().setAttackSkill(*skill);
        return SendEvent(Events::showpktishi);
    }
    auto item = session<ItemDataManager>().getVoByCid(getSkillid());
    if (item) ItemDataManager::use(item);
    else alertLanguage(Texts::itemIsMissing);
}

// Shows the cooldown of `skill` if this place has that skill. All combined skills cool down together. With `more` the
// cooldown begins now and lasts so many milliseconds longer than in the skill's row.
void MSkillItem3D::startCool(int32_t skill, std::optional<int32_t> more) {
    bool isSharedCooldown = SkillConst::isHeJi(skill) && SkillConst::isHeJi(getSkillid());
    bool concernsThis = skill == getSkillid() || isSharedCooldown;
    if (!isSkill() || !concernsThis) return;
    auto draw = then([this, own = int64_t{getSkillid()}](double part) {
        if (getSkillid() == own) showCool(part);
    });
    auto& cooling = session<CoolManager>();
    if (more) cooling.StartCool(skill, static_cast<SkillVO&>(*propsVo_).cool + *more);
    if (!cooling.show(skill, draw)) showCool(1);
}

// Darkens the skill's picture as far as the cooldown isn't over yet. `part` is the elapsed part, from 0 to 1.
void MSkillItem3D::showCool(double part) {
    if (!arc_) {
        double radius = item.width() / 2 - 6;
        arc_ = make<Arc>(radius, radius, 0, shadeColour, 0);
        arc_->setPosition(item.width() / 2, item.height() / 2);
    }
    arc_->arcRange = part * 180;
    arc_->arcRotation = part * 180 - 90;
    bool isCool = part < 1;
    if (isCool && !isCool_) item.addChild(arc_);
    if (!isCool) arc_->removeSelf();
    isCool_ = isCool;
}
