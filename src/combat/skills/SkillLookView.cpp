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

const Value& lookOf(int32_t faction) {
    return table("hero_select")[std::to_string(faction) + std::to_string(myself().gender)];
}

}  // namespace

// Somebody who strikes with what he holds.
class animalUI : public UIBase3D {
public:
    animalUI() {
        constexpr double size = 1.2;
        body_.AddClip(weapon_);
        for (GameClip2D* clip : {&body_, &weapon_}) {
            clip->scaleX(size);
            clip->scaleY(size);
        }
        setType(Boss);
    }
    // A class, or a boss as windows show them.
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
    // Warriors swing their weapons, the others cast.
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
    self_ = {lab_ziji.x(), lab_ziji.y()};
    target_ = {lab_mubiao.x(), lab_mubiao.y()};
    figures_.push_back(&addFigure(lab_ziji));
}

animalUI& SkillLookView::addFigure(const UIBase3D& place) {
    auto& figure = add<animalUI>();
    figure.setPosition(place.x(), place.y());
    return figure;
}

void SkillLookView::showHero() {
    diwen.visible(false);
    self_ = {lab_zhujiao.x(), lab_zhujiao.y()};
    target_ = {lab_heji.x(), lab_heji.y()};
    figures_[0]->setPosition(self_.x, self_.y);
    for (UIBase3D* place : std::initializer_list<UIBase3D*>{&lab_yingxiong1, &lab_yingxiong2, &lab_yingxiong3})
        figures_.push_back(&addFigure(*place));
}

void SkillLookView::dress() {
    for (animalUI* figure : figures_) figure->setType(myself().faction);
    const Value& own = lookOf(myself().faction);
    figures_[0]->setData(own.s("r_yifu"), own.s("r_wuqi"));
    for (size_t i = 1; i < figures_.size(); ++i) {
        const Value& hero = lookOf(static_cast<int32_t>(i));
        figures_[i]->setData(hero.s("y_yifu"), hero.s("y_wuqi"));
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
    const Value& info = table("skill")[skill_]["effectinfo"];
    play(info[0].s(), self_, info[1].truthy());
    doOnce(beforeHit, &SkillLookView::showHit);
}

// On the player himself, or on his target.
void SkillLookView::showHit() {
    constexpr double above = 30;
    if (skill_ == SkillConst::MOFADUN + SkillConst::secret) return playClip("player", "FS_mofadun", self_);
    if (skill_ == SkillConst::HUOQIANG + SkillConst::secret) return playClip("player", "FS_huoqiang", target_);
    if (SkillConst::isSecretOrPlain(skill_, SkillConst::ZHAOHUANXIAO))
        playClip("npc", "500600011", {target_.x, target_.y - above});
    const Value& info = table("skill")[skill_]["effectinfo"];
    for (int64_t place : {2, 3, 4})
        if (!info[place].view().empty()) return play(info[place].s(), place == 2 ? self_ : target_);
}

// Effects are made for the world, which is seen from above.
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

// Outside of the world nobody else does it.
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
