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
constexpr int32_t heldWithFashion = 443000010;  // a skill of spirits
constexpr double onFoot = 95, onMount = 130;

int32_t partOf(const UsData& data, EqConst::Part part) { return valueIn(data.equips, part); }

const Value& spiritSet(const UsData& data) { return table("qiling")["taozhuang"][data.qilinglvl]; }

}  // namespace

// An effect that circles beside somebody, and glides after him when he walks.
class TejieEff : public Owner {
public:
    // So far from his feet, and so many degrees a frame.
    TejieEff(Animal& target, MapPoint beside, double speed)
        : target_(std::static_pointer_cast<Animal>(target.shared_from_this())),
          beside_(beside),
          turn_(speed * std::numbers::pi / 180) {}
    ~TejieEff() override { removed(); }

    void create(const std::string& name) {
        removed();
        effect_ = EffectUtil::getEffect(name);
    }
    void setVis(bool on) { isShown_ = on; }
    void added(double begin = 30) {
        auto target = target_.lock();
        if (!effect_ || !target) return;
        px_ = begin;
        py_ = 0;
        restX_ = target->x();
        restY_ = target->y();
        effect_->setPosition(target->x() + 10, beside_.y - 2 * target->y());
        session<ThingSprite>().addeff(effect_, true);
        doFrameLoop(1, &TejieEff::upDate);
    }
    void removed() {
        clearTimer(&TejieEff::upDate);
        if (effect_) effect_->removeFromLayer();
    }

private:
    static constexpr double farX = 250, farY = 100;  // a jump after which it has to catch up

    void upDate() {
        auto target = target_.lock();
        if (!target) return removed();
        effect_->visible(isShown_ && target->isSeen() && target->showsEffects());
        double side = target->Dir() >= AnConst::DOWN ? beside_.x : -beside_.x, x = target->x(), y = target->y();
        isLate_ |= target->animalMove.moving || std::abs(x - restX_) > farX || std::abs(y - restY_) > farY;
        if (!isLate_) {
            double turned = px_ * std::cos(turn_) - py_ * std::sin(turn_);
            py_ = px_ * std::sin(turn_) + py_ * std::cos(turn_);
            px_ = turned;
        }
        // It glides to where it left its circle, and goes on from there.
        double toX = px_ + side + x, toY = 1.2 * py_ + beside_.y - 2 * y;
        double dx = toX - effect_->x(), dy = toY - effect_->y();
        isLate_ &= std::abs(dx) >= 1 || std::abs(dy) >= 2;
        if (isLate_) return effect_->setPosition(effect_->x() + dx / 8, effect_->y() + dy / 8);
        effect_->setPosition(toX, toY);
        restX_ = x;
        restY_ = y;
    }

    const std::weak_ptr<Animal> target_;
    const MapPoint beside_;
    const double turn_;
    std::shared_ptr<Effect> effect_;  // nothing when there is none of this name
    double px_ = 0, py_ = 0;          // on its way around
    bool isShown_ = true, isLate_ = false;
    double restX_ = 0, restY_ = 0;  // where its owner stood when it was beside him last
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

void User::addZuoqi(int32_t id) {
    usData().mountsid = std::max(id, 0);
    std::string mount = isRiding() ? AnCategory::getUserEQ(id) : "";
    if (isRiding() || body->getPart(MulitBody::ZUOJI)) {
        wear(MulitBody::ZUOJI, mount);
        wear(MulitBody::TOU, mount.empty() ? "" : mount + "_t");
    }
    body->changeClipYing(!isRiding());
    changeHeadPos();
    // What he wears on foot has no pictures of riding.
    if (isRiding()) {
        updataequips();
        setAction(Action());
    } else {
        setAction(Action());
        updataequips();
    }
}

void User::updataequips() {
    const UsData& data = usData();
    auto model = [&](EqConst::Part part, auto name) { return name(isBare() ? 0 : partOf(data, part), data.gender); };
    bool isHidden = partOf(data, EqConst::SHIZ) != 0;  // under a fashion that covers all
    if (changeId.empty()) wear(MulitBody::BODY, bodyModel());
    else body->addClip3D(MulitBody::BODY).setSourcedata(AnCategory::NPC, changeId, true);
    wear(MulitBody::WUQI, weaponModel());
    wear(MulitBody::CHIB, model(EqConst::WING, [](int32_t look, int) { return AnCategory::getWings(look); }));
    wear(MulitBody::DUNPAI, model(EqConst::HUDUN, AnCategory::getUserCloth));
    wear(MulitBody::DOULI, isHidden ? "" : model(EqConst::DOULI, AnCategory::getUserCloth));

    body->addeffBuyName("huanshen", data.zhenbao ? "szwg_buff" + std::to_string(data.zhenbao) : "");
    body->addeffBuyName("qiling", spiritSet(data).s("wgeffect_name"), true);
}

void User::wear(MulitBody::Slot slot, const std::string& model) {
    if (model.empty() && !body->getPart(slot)) return;
    body->addClip3D(slot).setSourcedata(AnCategory::USER, model, true);
}

// On a mount, in the siege and as somebody else one sees nothing of his equipment.
bool User::isBare() const { return isRiding() || MapUtil::isLongchengZC() || !changeId.empty(); }

std::string User::bodyModel() const {
    const UsData& data = usData();
    if (MapUtil::isLongchengZC()) return MapUtil::getLongChengShi(data.getLongChengIndex(), data.gender);
    if (int32_t fashion = partOf(data, EqConst::SHIZ))  // it may look like another one
        return AnCategory::getUserEQ_b(AnCategory::getjid(fashion), 1, true);
    int32_t clothes = partOf(data, EqConst::CLOTHING);
    return clothes ? AnCategory::getUserCloth(clothes, data.gender) : "u" + std::to_string(data.gender);
}

std::string User::weaponModel() const {
    const UsData& data = usData();
    if (wakuang_ && !isBare()) return AnCategory::getUserEQ(pickaxe, data.gender);
    bool isHeld = !partOf(data, EqConst::SHIZ) || any(spiritSet(data)["skill_id"].items(),
                                                      [](const Value& skill) { return skill.i() == heldWithFashion; });
    int32_t weapon = isBare() || !isHeld ? 0 : partOf(data, EqConst::WEAPON);
    return AnCategory::getUserEQ(weapon, data.gender);
}

void User::changeHeadPos() {
    outline.height = isRiding() ? onMount : onFoot;
    sprite.upDatePos();
    body->updateTitlePos(getTitleY());
}

// Whatever else he does ends his mining.
void User::setAction(int action, bool once, Callback over) {
    if (wakuang_ && action != AnConst::waKuang) wakuang(false);
    Animal::setAction(isDied() ? AnConst::DIE : action, once, std::move(over));
}

int User::shownAction(int action) const {
    bool isFine = AnmationdataManger::run_16;
    if (action != AnConst::RUN && (action != AnConst::STAND || !isRiding())) return action;
    if (isRiding()) return action + (isFine ? AnConst::STAND_RM16 : AnConst::STAND_R);
    return isFine ? AnConst::RUN_M : AnConst::RUN;
}

void User::wakuang(bool on) {
    if (!on && !wakuang_) return;
    if (on) clearWalkSteps();
    if (wakuang_ != on) {
        wakuang_ = on;
        wear(MulitBody::WUQI, weaponModel());
    }
    setAction(on ? AnConst::waKuang : AnConst::STAND);
}

void User::upDateBaitan() {
    if (baiTanImage_) baiTanImage_->removeSelf();
    if (!usData().stalling) return;
    baiTanImage_ = make<Image3D>();
    baiTanImage_->loadImage(UrlManager::getOtherImg("baitan"));
    baiTanImage_->setPosition(-60, -50);
    body->addChild(baiTanImage_);
    Dir(AnConst::LEFT_DOWN);
}

void User::upDateTitle() {
    std::vector<std::string> titles;
    if (MapUtil::here() != MAP_PELMAR_WAR) {
        std::string prestige = table("weiwang")["shuxing"][usData().weiMingLvl].s("img");
        if (!prestige.empty() && table("fight_sundry")[23].truthy()) titles.push_back(prestige);
        for (int32_t title : usData().tilte) titles.push_back(std::to_string(title));
    }
    body->chengeTitle(titles);
    body->updateTitlePos(getTitleY());
}

// There is a setting of its own for the player's guild.
bool User::isWanted() const {
    const UsData& data = usData();
    bool isMate = data.familyId && data.familyId == myself().familyId;
    return data.self || Fuzhu::isShown(isMate ? Fuzhu::guildMates : Fuzhu::others);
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

// Where sides fight, nothing else counts.
std::string User::badge() const {
    const UsData& data = usData();
    const auto& war = session<WarVar>();
    int32_t camp = war.getCamp(data.id);
    if (MapUtil::isLongcheng()) return "zy_" + std::to_string(data.getLongChengIndex());
    if (camp) return "team_" + std::to_string(camp);
    if (war.leader() && war.leader() == data.id) return "duizhang";
    return data.bluelvl > 0 && !MapUtil::isZhanChangIn() ? "saiji_" + std::to_string(data.bluelvl) : "";
}

void User::showMarks() {
    std::string name = badge();
    if ((badge_ ? badge_->cid() : "") == name) return;
    if (badge_) badge_->removeSelf();
    badge_ = name.empty() ? nullptr : make<GameClip3D>();
    if (!badge_) return;
    badge_->centerPoint = {50, 160};
    badge_->SetAction(AnConst::PICTURE);
    badge_->scaleX(.8);
    body->addUi(badge_, 1.6);
    badge_->setSourcedata(UrlManager::getOtherDat(), name, true);  // a single picture is drawn only once
}

void User::showBeams() {
    const UsData& data = usData();
    std::string names[] = {data.vmqlvl > 0 ? beamOf(data.vmqlvl) : "", data.tejie2 ? "TJ_MaBi" : ""};
    for (size_t i = 0; i < std::size(names); ++i) {
        beams_[i] = !inView || names[i].empty() ? nullptr : make<TejieEff>(*this, MapPoint{50, 200}, 3);
        if (!beams_[i]) continue;
        beams_[i]->create(names[i]);
        beams_[i]->added(i ? -30 : 30);  // they don't meet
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
// new TejieEff(animal, new Point(50, 200), 3)
static const OfferAs beam(
    "TejieEff.new",
    [](Animal* target, MapPoint beside, double speed) -> std::shared_ptr<Owner> {
        return target ? make<TejieEff>(*target, beside, speed) : nullptr;
    },
    -3);
static const OfferMember beamForScripts[] = {
    {"create", &TejieEff::create},   {"setVis", &TejieEff::setVis},
    {"added", &TejieEff::added, 30}, {"removed", &TejieEff::removed},
    {"dispose", &TejieEff::removed}, {"upDate", [](TejieEff&) {}},  // it moves by itself
};
