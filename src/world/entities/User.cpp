#include "world/entities/User.h"

#include "animations/AnConst.h"
#include "animations/AnmationdataManger.h"
#include "base/lists.h"
#include "base/maps.h"
#include "engine/effects/EffectUtil.h"
#include "engine/sprites/Image3D.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/Scenes.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"
#include "script/session.h"
#include "world/entities/ThingSprite.h"
#include "world/map/MapUtil.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/WarVar.h"

#include <numbers>

namespace {

using Fuzhu = FuzhuDatacontrol;

constexpr int32_t pickaxe = 999999999;
constexpr int32_t showsWeaponWithFashion = 443000010;  // a skill of weapon spirits
constexpr double onFoot = 95, onMount = 130;           // heights of the character in pixels

// The id of the equipment on this part of the body; 0 for none.
int32_t partOf(const UsData& data, EqConst::Part part) { return valueIn(data.equips, part); }

// The row of the set of weapon spirits (器灵) that the player has completed.
const Value& spiritSet(const UsData& data) { return table("qiling")["taozhuang"][data.qilinglvl]; }

}  // namespace

// An effect that circles beside a character. When the character walks, the effect glides after him.
class TejieEff : public Owner {
public:
    // `beside` is the middle of the circle relative to the character's feet. `speed` is in degrees per frame.
    TejieEff(Animal& target, MapPoint beside, double speed)
        : target_(std::static_pointer_cast<Animal>(target.shared_from_this())),
          beside_(beside),
          anglePerFrame_(speed * std::numbers::pi / 180) {}
    ~TejieEff() override { removed(); }

    void create(const std::string& name) {
        removed();
        effect_ = EffectUtil::getEffect(name);
    }
    void setVis(bool on) { isShown_ = on; }
    // Shows the effect. It begins `startX` pixels beside the middle of its circle.
    void added(double startX = 30) {
        auto target = target_.lock();
        if (!effect_ || !target) return;
        circleX_ = startX;
        circleY_ = 0;
        lastX_ = target->x();
        lastY_ = target->y();
        effect_->setPosition(target->x() + 10, beside_.y - 2 * target->y());
        session<ThingSprite>().addeff(effect_, true);
        doFrameLoop(1, &TejieEff::upDate);
    }
    void removed() {
        clearTimer(&TejieEff::upDate);
        if (effect_) effect_->removeFromLayer();
    }

private:
    // Called once a frame. While the character stands, the effect moves along its circle. While he walks, and after he
    // has jumped far away, it glides after him to the point at which it left the circle.
    void upDate() {
        auto target = target_.lock();
        if (!target) return removed();
        effect_->visible(isShown_ && target->isSeen() && target->showsEffects());
        double x = target->x(), y = target->y();
        if (target->animalMove.moving || hasJumped(x, y)) isCatchingUp_ = true;
        if (!isCatchingUp_) turnCircle();

        MapPoint goal = pointOnCircle(*target);
        double wayX = goal.x - effect_->x(), wayY = goal.y - effect_->y();
        bool hasCaughtUp = std::abs(wayX) < 1 && std::abs(wayY) < 2;
        if (hasCaughtUp) isCatchingUp_ = false;
        if (isCatchingUp_) {
            constexpr double glide = 8;  // in each frame it covers an eighth of the rest of the way
            return effect_->setPosition(effect_->x() + wayX / glide, effect_->y() + wayY / glide);
        }
        effect_->setPosition(goal.x, goal.y);
        lastX_ = x;
        lastY_ = y;
    }
    // The place of the effect on its circle, as a position in the scene. The circle is beside the character, on the
    // side that depends on where he looks.
    MapPoint pointOnCircle(const Animal& target) const {
        constexpr double heightOfCircle = 1.2;  // relative to its width
        double side = target.Dir() >= AnConst::DOWN ? beside_.x : -beside_.x;
        return {circleX_ + side + target.x(), heightOfCircle * circleY_ + beside_.y - 2 * target.y()};
    }
    bool hasJumped(double x, double y) const {
        constexpr double farX = 250, farY = 100;  // pixels
        return std::abs(x - lastX_) > farX || std::abs(y - lastY_) > farY;
    }
    void turnCircle() {
        double sine = std::sin(anglePerFrame_), cosine = std::cos(anglePerFrame_);
        double x = circleX_ * cosine - circleY_ * sine;
        circleY_ = circleX_ * sine + circleY_ * cosine;
        circleX_ = x;
    }

    const std::weak_ptr<Animal> target_;
    const MapPoint beside_;
    const double anglePerFrame_;        // in radians
    std::shared_ptr<Effect> effect_;    // null if there is no effect of this name
    double circleX_ = 0, circleY_ = 0;  // its place on the circle, relative to the middle
    bool isShown_ = true, isCatchingUp_ = false;
    double lastX_ = 0, lastY_ = 0;  // where the character stood when the effect was last on its circle
};

User::User(std::shared_ptr<UsData> data) : Animal(std::move(data)) {
    outline = {-30, -90, 60, onFoot};
    body->addClip3D(MulitBody::BODY).loadBaseType = usData().gender;
}

void User::LoadBody() {
    addZuoqi(usData().mountsid);
    setAction(restAction());
    upDateBaitan();
    showname(true);
    upDateTitle();
}

// Lets the player ride the mount (坐骑) with this id, or dismount if `id` is 0.
void User::addZuoqi(int32_t id) {
    usData().mountsid = std::max(id, 0);
    std::string mount = isRiding() ? AnCategory::getUserEQ(id) : "";
    if (isRiding() || body->getPart(MulitBody::ZUOJI)) {
        wear(MulitBody::ZUOJI, mount);
        wear(MulitBody::TOU, mount.empty() ? "" : mount + "_t");  // the mount's head
    }
    body->changeClipYing(!isRiding());
    changeHeadPos();
    // The clothes for riding and those for walking have different animations, so the order matters: the action "riding"
    // is only set while the player wears clothes for it.
    if (isRiding()) {
        updataequips();
        setAction(Action());
    } else {
        setAction(Action());
        updataequips();
    }
}

// Shows what the player wears, and the effects of his transformation and his weapon spirits.
void User::updataequips() {
    const UsData& data = usData();
    bool isTransformed = !changeId.empty();
    if (isTransformed) body->addClip3D(MulitBody::BODY).setSourcedata(AnCategory::NPC, changeId, true);
    else wear(MulitBody::BODY, bodyModel());
    wear(MulitBody::WUQI, weaponModel());

    auto shownOn = [&](EqConst::Part part) { return hidesEquipment() ? 0 : partOf(data, part); };
    bool wearsFashion = partOf(data, EqConst::SHIZ) != 0;  // it covers the hat
    wear(MulitBody::CHIB, AnCategory::getWings(shownOn(EqConst::WING)));
    wear(MulitBody::DUNPAI, AnCategory::getUserCloth(shownOn(EqConst::HUDUN), data.gender));
    wear(MulitBody::DOULI, wearsFashion ? "" : AnCategory::getUserCloth(shownOn(EqConst::DOULI), data.gender));

    std::string transformation = data.zhenbao ? "szwg_buff" + std::to_string(data.zhenbao) : "";
    body->addeffBuyName("huanshen", transformation);
    body->addeffBuyName("qiling", spiritSet(data).s("wgeffect_name"), true);
}

// Shows the model on this part of the body. An empty name removes the part.
void User::wear(MulitBody::Slot slot, const std::string& model) {
    if (model.empty() && !body->getPart(slot)) return;
    body->addClip3D(slot).setSourcedata(AnCategory::USER, model, true);
}

// Whether the player's equipment isn't shown: while he rides, while he is transformed, and in the battle for the guild
// city, where all wear the uniform of their side.
bool User::hidesEquipment() const { return isRiding() || MapUtil::isLongchengZC() || !changeId.empty(); }

std::string User::bodyModel() const {
    const UsData& data = usData();
    if (MapUtil::isLongchengZC()) return MapUtil::getLongChengShi(data.getLongChengIndex(), data.gender);
    int32_t fashion = partOf(data, EqConst::SHIZ), clothes = partOf(data, EqConst::CLOTHING);
    if (fashion) return AnCategory::getUserEQ_b(AnCategory::getjid(fashion), 1, true);
    if (clothes) return AnCategory::getUserCloth(clothes, data.gender);
    return "u" + std::to_string(data.gender);  // underwear
}

// The model of the weapon that the player is shown with. Fashion hides the weapon, unless his weapon spirits have a
// skill that shows it.
std::string User::weaponModel() const {
    const UsData& data = usData();
    if (hidesEquipment()) return AnCategory::getUserEQ(0, data.gender);
    if (isMining_) return AnCategory::getUserEQ(pickaxe, data.gender);
    auto showsWeapon = [](const Value& skill) { return skill.i() == showsWeaponWithFashion; };
    bool wearsFashion = partOf(data, EqConst::SHIZ);
    bool isShown = !wearsFashion || any(spiritSet(data)["skill_id"].items(), showsWeapon);
    return AnCategory::getUserEQ(isShown ? partOf(data, EqConst::WEAPON) : 0, data.gender);
}

void User::changeHeadPos() {
    outline.height = isRiding() ? onMount : onFoot;
    sprite.upDatePos();
    body->updateTitlePos(getTitleY());
}

// Any other action ends the mining.
void User::setAction(int action, bool once, Callback over) {
    if (isMining_ && action != AnConst::waKuang) wakuang(false);
    Animal::setAction(isDied() ? AnConst::DIE : action, once, std::move(over));
}

int User::shownAction(int action) const {
    bool isSmooth = AnmationdataManger::run_16;  // a fast device, which shows twice as many frames
    bool isStandingOrRunning = action == AnConst::STAND || action == AnConst::RUN;
    if (isRiding() && isStandingOrRunning) return action + (isSmooth ? AnConst::STAND_RM16 : AnConst::STAND_R);
    if (action == AnConst::RUN && isSmooth) return AnConst::RUN_M;
    return action;
}

void User::wakuang(bool on) {
    if (!on && !isMining_) return;
    if (on) clearWalkSteps();
    if (isMining_ != on) {
        isMining_ = on;
        wear(MulitBody::WUQI, weaponModel());
    }
    setAction(on ? AnConst::waKuang : AnConst::STAND);
}

void User::upDateBaitan() {
    if (stall_) stall_->removeSelf();
    if (!usData().stalling) return;
    stall_ = make<Image3D>();
    stall_->loadImage(UrlManager::getOtherImg("baitan"));
    stall_->setPosition(-60, -50);
    body->addChild(stall_);
    Dir(AnConst::LEFT_DOWN);
}

void User::upDateTitle() {
    std::vector<std::string> titles;
    if (MapUtil::here() != MAP_PELMAR_WAR) {
        std::string prestige = table("weiwang")["shuxing"][usData().weiMingLvl].s("img");
        if (!prestige.empty() && areRanksShown()) titles.push_back(prestige);
        for (int32_t title : usData().tilte) titles.push_back(std::to_string(title));
    }
    body->chengeTitle(titles);
    body->updateTitlePos(getTitleY());
}

// The player can hide other players. There is one setting for the members of his guild and one for all others.
bool User::isWanted() const {
    const UsData& data = usData();
    if (data.self) return true;
    bool isOfOwnGuild = data.familyId && data.familyId == myself().familyId;
    return Fuzhu::isShown(isOfOwnGuild ? Fuzhu::guildMates : Fuzhu::others);
}

void User::showWanted() {
    Animal::showWanted();
    isShowChenghao(Fuzhu::isShown(Fuzhu::titles));
    IsShowChibang(Fuzhu::isShown(Fuzhu::wings));
}

void User::isShowChenghao(bool on) {
    body->setTitleVis(on && MapUtil::here() != Map_SangShi && !MapUtil::isLongchengZC());
}

void User::IsShowChibang(bool on) {
    if (GameClip3D* wings = body->getPart(MulitBody::CHIB)) wings->visible(on);
}

// There is room for one badge: the side in the guild city, else the camp in a battle, else the sign of the leader whom
// the player's team follows, else the rank in the season.
std::string User::badge() const {
    const UsData& data = usData();
    const auto& war = session<WarVar>();
    if (MapUtil::isLongcheng()) return "zy_" + std::to_string(data.getLongChengIndex());
    if (int32_t camp = war.getCamp(data.id)) return "team_" + std::to_string(camp);
    if (war.leader() && war.leader() == data.id) return "duizhang";
    bool hasSeasonRank = data.bluelvl > 0;
    return hasSeasonRank && !MapUtil::isZhanChangIn() ? "saiji_" + std::to_string(data.bluelvl) : "";
}

// Shows the current badge beside the player, or removes it if he has none any more.
void User::showMarks() {
    std::string name = badge(), shownName = badge_ ? badge_->cid() : "";
    if (name == shownName) return;
    if (badge_) badge_->removeSelf();
    badge_ = name.empty() ? nullptr : make<GameClip3D>();
    if (!badge_) return;
    badge_->centerPoint = {50, 160};
    badge_->SetAction(AnConst::PICTURE);
    badge_->scaleX(.8);
    body->addUi(badge_, 1.6);
    badge_->setSourcedata(UrlManager::getOtherDat(), name, true);  // must come last: it draws the picture, only once
}

// Shows the effects that circle beside the player while he is in view: one for his divine weapon, and one for his
// paralysing ring. Called again when one of them has changed, or when the player has come into view or left it.
void User::showBeams() {
    constexpr MapPoint beside{50, 200};
    constexpr double speed = 3, startX[] = {30, -30};  // on opposite sides of the circle
    const UsData& data = usData();
    std::string divineWeapon = data.vmqlvl > 0 ? beamOf(data.vmqlvl) : "";
    std::string paralysingRing = data.tejie2 ? "TJ_MaBi" : "";
    std::string names[] = {divineWeapon, paralysingRing};
    for (size_t i = 0; i < std::size(names); ++i) {
        beams_[i] = nullptr;
        if (!inView || names[i].empty()) continue;
        beams_[i] = make<TejieEff>(*this, beside, speed);
        beams_[i]->create(names[i]);
        beams_[i]->added(startX[i]);
    }
}
void User::onEnterView() {
    Animal::onEnterView();
    showBeams();
}
void User::removed() {
    Animal::removed();
    showBeams();
}

static const Offer<&User::addZuoqi, &User::upDateTitle, &User::upDateBaitan, &User::isShowChenghao,
                   &User::IsShowChibang>
    userForScripts;
// Scripts write: new TejieEff(animal, new Point(50, 200), 3)
static const OfferAs beam(
    "TejieEff.new",
    [](Animal* target, MapPoint beside, double speed) -> std::shared_ptr<Owner> {
        return target ? make<TejieEff>(*target, beside, speed) : nullptr;
    },
    -3);
static const OfferMember beamForScripts[] = {
    {"create", &TejieEff::create},   {"setVis", &TejieEff::setVis},
    {"added", &TejieEff::added, 30}, {"removed", &TejieEff::removed},
    {"dispose", &TejieEff::removed}, {"upDate", [](TejieEff&) {}},  // the effect moves without a call of the script
};
