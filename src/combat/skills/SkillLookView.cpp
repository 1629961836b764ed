#include "combat/skills/SkillLookView.h"

#include "animations/AnConst.h"
#include "animations/GameClip2D.h"
#include "base/clock.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/SkillConst.h"
#include "gamedata/UserData.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"

namespace {

constexpr int beforeCast = 500, beforeHit = 300, interval = 3000;  // milliseconds

// The row with the clothes and weapons of a class, for the player's gender.
const Value& lookOf(int32_t faction) {
    return table("hero_select")[std::to_string(faction) + std::to_string(myself().gender)];
}

}  // namespace

// A figure with a weapon that can attack. Scripts also use it to show bosses in windows.
class animalUI : public UIBase3D {
public:
    animalUI() {
        constexpr double figureScale = 1.2;
        body_.AddClip(weapon_);
        for (GameClip2D* clip : {&body_, &weapon_}) {
            clip->scaleX(figureScale);
            clip->scaleY(figureScale);
        }
        setType(Boss);
    }
    // The kind of figure that the preview of a skill shows: 0 for a boss, otherwise the number of a player's class.
    enum Type { Boss, Warrior };
    void setType(int32_t type) {
        type_ = type;
        for (GameClip2D* clip : {&body_, &weapon_}) {
            clip->setDir(type == Boss ? 0 : AnConst::RIGHT_DOWN);
            clip->frameSpeed = type == Boss ? 200 : 100;
        }
    }
    void setData(const std::string& body, const std::string& weapon) {
        const char* category = type_ == Boss ? "neiguan" : "player";
        body_.setSourcedata(category, body, true);
        weapon_.setSourcedata(category, weapon, true);
    }
    // Warriors and bosses swing their weapons, the other classes cast a spell.
    void attack() {
        strike(type_ <= Warrior ? AnConst::ATTACK : AnConst::Magic);
        if (type_ == Boss) UIeffadd::playOnceEff("shifa", *this, 0, 0);
        body_.overhandler(then(&animalUI::rest));
    }

private:
    void strike(int action) {
        body_.setAction(action);
        weapon_.setAction(action);
    }
    void rest() {
        body_.overhandler({});
        strike(AnConst::STAND);
    }
    GameClip2D &body_ = add<GameClip2D>(), &weapon_ = add<GameClip2D>();
    int32_t type_ = Boss;
};
static const Registered<animalUI> figure;
static const Offer<&animalUI::setType, &animalUI::setData, &animalUI::attack, &SkillLookView::showHero,
                   &SkillLookView::setData, &SkillLookView::showSkill, &SkillLookView::clear>
    members;

SkillLookView::SkillLookView() {
    self_ = {ownPlace.x(), ownPlace.y()};
    target_ = {targetPlace.x(), targetPlace.y()};
    figures_.push_back(&addFigure(ownPlace));
}

animalUI& SkillLookView::addFigure(const UIBase3D& place) {
    auto& figure = add<animalUI>();
    figure.setPosition(place.x(), place.y());
    return figure;
}

void SkillLookView::showHero() {
    backgroundImage.visible(false);
    self_ = {leaderPlace.x(), leaderPlace.y()};
    target_ = {combinedTargetPlace.x(), combinedTargetPlace.y()};
    figures_[0]->setPosition(self_.x, self_.y);
    for (UIBase3D* place : std::initializer_list<UIBase3D*>{&firstHeroPlace, &secondHeroPlace, &thirdHeroPlace})
        figures_.push_back(&addFigure(*place));
}

// Gives the role and the heroes the clothes and weapons of their classes.
void SkillLookView::dress() {
    for (animalUI* figure : figures_) figure->setType(myself().faction);
    const Value& ownLook = lookOf(myself().faction);
    figures_[0]->setData(ownLook.s("r_yifu"), ownLook.s("r_wuqi"));
    for (size_t i = 1; i < figures_.size(); ++i) {
        const Value& heroLook = lookOf(static_cast<int32_t>(i));
        figures_[i]->setData(heroLook.s("y_yifu"), heroLook.s("y_wuqi"));
    }
}

void SkillLookView::setData(int32_t skill) {
    skill_ = skill;
    dress();
    replay();
}

void SkillLookView::replay() {
    clear();
    doFrameLoop(1, &SkillLookView::animate);
    doOnce(beforeCast, &SkillLookView::showSkill);
    doOnce(interval, &SkillLookView::replay);
}

void SkillLookView::showSkill() {
    for (animalUI* figure : figures_) figure->attack();
    // The column "effectinfo" has the names of the effects: first the one on the attacker, then whether it is turned.
    const Value& effects = table("skill")[skill_]["effectinfo"];
    play(effects[0].s(), self_, effects[1].truthy());
    doOnce(beforeHit, &SkillLookView::showHit);
}

// Shows what the skill does to the target, or to the player himself if it protects him.
void SkillLookView::showHit() {
    constexpr double above = 30;
    constexpr int64_t onSelf = 2, around = 3, onTarget = 4;  // in the column "effectinfo"
    if (skill_ == SkillConst::MOFADUN + SkillConst::secret) return playClip("player", "FS_mofadun", self_);
    if (skill_ == SkillConst::HUOQIANG + SkillConst::secret) return playClip("player", "FS_huoqiang", target_);
    if (SkillConst::isSecretOrPlain(skill_, SkillConst::ZHAOHUANXIAO))
        playClip("npc", "500600011", {target_.x, target_.y - above});
    const Value& effects = table("skill")[skill_]["effectinfo"];
    for (int64_t place : {onSelf, around, onTarget})
        if (!effects[place].view().empty()) return play(effects[place].s(), place == onSelf ? self_ : target_);
}

// Plays an effect. Effects are made for the scene, which is seen from above, so they are turned for the flat window.
void SkillLookView::play(const std::string& name, UIPoint place, bool isTurned) {
    auto effect = EffectUtil::getEffect(name);
    if (!effect) return;
    effect->setPosition(place.x, place.y);
    effect->rotationZ(isTurned ? 300 : 180);
    if (isTurned) effect->rotationY(-60);
    else {
        effect->rotationX(60);
        effect->scaleX(-1);
    }
    addChild(effect);
    effects_.push_back(effect);
}

void SkillLookView::playClip(const char* category, const char* name, UIPoint place) {
    auto clip = make<GameClip2D>();
    clip->setDir(AnConst::LEFT);
    clip->setSourcedata(category, name, true);
    clip->setPosition(place.x, place.y);
    addChild(clip);
    effects_.push_back(clip);
}

// In the scene effects are updated by the scene itself. Here the window does it in each frame.
void SkillLookView::animate() {
    for (const auto& effect : effects_) effect->update(CacheTimer::time);
}

void SkillLookView::clear() {
    for (const auto& effect : effects_) effect->removeSelf();
    effects_.clear();
}

void SkillLookView::removedFromStage() {
    clearTimer(&SkillLookView::animate);
    clearTimer(&SkillLookView::showSkill);
    clearTimer(&SkillLookView::showHit);
    clearTimer(&SkillLookView::replay);
    clear();
    skill_ = 0;
}
