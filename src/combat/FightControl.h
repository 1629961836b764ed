#pragma once
#include "gamedata/DragVO.h"
#include "gamedata/ThingAttackVO.h"
#include "net/BaseControl.h"
#include "script/session.h"
#include "world/player/Fight.h"

class Animal;
struct ScenePlace;

// How the player fights: with which skill, whom, and when. He walks up to his target, strikes as soon as the last blow
// lets him, and decides then what comes next.
class FightControl : public BaseControl, public Fight {
public:
    using Skill = std::shared_ptr<SkillVO>;
    FightControl();

    // The plain blow, to which he returns after each skill.
    int32_t BaseID = 0;
    void setBaseID(int32_t id);
    bool isBaseSkill(int32_t id) const;  // for scripts
    void restBaseSkill();
    void setCurrSkill(int32_t id);
    const Skill& currSkill() const { return currSkill_; }
    // 1, or the text that says why not.
    int32_t canuseSkill(int32_t id) const;
    void funChange();  // he is of another class now

    // What is on his blade: the next blow carries it. See SkillConst::Mark.
    int32_t stateId = 0;
    int32_t aimedDir = 0;     // where the charge leads to, 0 for straight on
    int32_t shouweiBoss = 0;  // he spares monsters of this catalogue id, as a script says
    void setAttSpd(double factor) { attTimeRatio_ = factor; }
    int interval() const;  // from blow to blow, in milliseconds
    bool canAttTime(int more = 0) const;
    Animal* targetAnimal() const;

    // A finger on a skill.
    void setAttackSkill(const SkillVO& skill);
    enum How { ByHand, ByItself, OnTarget };  // the last one goes for the target that he has already
    void useSkill(int32_t id, How how = ByHand);
    // The large button: goes for whom the player has chosen, or whoever is best.
    void attack();
    int32_t pointSkillid() const { return pointSkillid_; }
    // What a class casts by itself. False when there was nothing to do.
    bool autoSkill();
    void userBuffSkill(int32_t id);  // one that strikes nobody
    void clearAtt();                 // the next blow doesn't wait for this one
    enum Sent { Begins, Hits };
    void send(Sent command, const ThingAttackVO& blow);

    bool isAtWork = false;  // at something that a skill would break off: none is used by itself
    void produce(int64_t thing) override;
    int64_t gathers() const override;

    bool isFighting() const override;
    void cancelAttack() override;
    void restSkill() override { setCurrSkill(BaseID); }
    void restState() override;
    int getDistance() const override;
    bool canHit(Cell from, Cell target) const override;
    void sendAttack(Target target) override;
    bool select(ThingKey target) override;
    void leavePeaceful() override;
    void nextAttobj(Target target, Errand errand) override;
    bool exeSkillPoint(Cell place) override;
    void clearSkillpoint() override;
    void onAttacking(ThingAttackVO& blow) override;
    void attover() override;
    int restAfterBlow() const override;
    bool exeNext();

    bool isHook() const override;
    void startHook() override;
    void stophook() override;
    void clickStop() override;
    void clearTarget() override;
    void chooseTarget(ThingKey target) override;
    void hunt(int32_t cid) override;
    bool gather(int32_t cid) override;
    Animal* prey(int32_t cid) const override;
    bool finishFirst() override;

    bool hasNextSkill() const { return next && next->skillid; }
    int32_t takeNextSkill();
    struct Nextattobj {  // what comes behind the blow that is under way
        Target target;
        Errand actiontype = ACTION_AUTO;
        int32_t skillid = 0;
    };
    std::optional<Nextattobj> next;

private:
    std::optional<Nextattobj> intent() const;

    void queue(int32_t id);
    void readyAttacktarget(int32_t id, bool isPreset);
    Target getAttacktarget(int32_t id);
    void onAttackTimer();
    void playerAttack();
    int32_t markOf(int32_t skill) const;
    Cell placeToBlink() const;
    void aim(ThingAttackVO& blow);
    void choosePoison(const Thing& target);
    void mayTryAgain(int32_t code, int32_t skill) const;
    void refusedAttack(int32_t code, const ScenePlace& place, int32_t skill);
    void buffCast(int32_t id);
    void showMark(int32_t on, int32_t id, std::optional<int32_t> seconds);
    void pickThing();

    Skill currSkill_;
    Target target_;
    std::optional<Cell> clickPoint_;
    double attTimeRatio_ = 1, lastAutoTime_ = 0, grantedAt_ = -1e9;
    int32_t pointSkillid_ = 0, lastID_ = 0;
    bool isautoSkill_ = false;
};
