#pragma once
#include "gamedata/DragVO.h"
#include "gamedata/ThingAttackVO.h"
#include "net/BaseControl.h"
#include "script/session.h"
#include "world/player/Fight.h"

class Animal;
struct ScenePlace;

// Controls how the player's role fights. It chooses the skill and the target, walks up to the target, sends the blow as
// soon as the last one has ended, and then begins the next action. The methods marked `override` are called by the role
// in the scene and are described in Fight.
class FightControl : public BaseControl, public Fight {
public:
    using Skill = std::shared_ptr<SkillVO>;
    FightControl();

    // The basic attack of the class. It is selected again after each other skill.
    int32_t BaseID = 0;
    void setBaseID(int32_t id);
    bool isBaseSkill(int32_t id) const;  // for scripts
    void restBaseSkill();                // selects the basic attack
    void setCurrSkill(int32_t id);
    const Skill& currSkill() const { return currSkill_; }
    // Returns `usable` if the player can use the skill now, otherwise the id of the text that says why he can't.
    int32_t canuseSkill(int32_t id) const;
    static constexpr int32_t usable = 1;
    // Called when the player has changed his class. Selects the basic attack of the new class.
    void funChange();

    // The buff on a warrior's blade, which his next blow uses up: SkillConst::OfLIEHUO, OfZHURI, or 0 for none.
    int32_t stateId = 0;
    int32_t aimedDir = 0;     // the direction (1 to 8) of the next charge, 0 for the one in which the role looks
    int32_t shouweiBoss = 0;  // the kind of monster that the role must not attack; scripts set it
    void setAttSpd(double factor) { attTimeRatio_ = factor; }
    int interval() const;  // milliseconds from one blow to the next
    // True if the last blow was long enough ago for the next one. `more` is added to the interval, in milliseconds.
    bool canAttTime(int more = 0) const;
    Animal* targetAnimal() const;  // the player, pet or monster that is being attacked, or null

    // The player has tapped a skill on the bar.
    void setAttackSkill(const SkillVO& skill);
    // Tells how a skill was ordered: by the player (ByHand), or automatically. With ByItself the skill searches for a
    // target, with OnTarget it is used on the present one.
    enum How { ByHand, ByItself, OnTarget };
    void useSkill(int32_t id, How how = ByHand);
    // The player has tapped the attack button: attacks the selected target, or else the best one.
    void attack();
    // The skill that the player has tapped and that still needs a place on the ground; 0 for none.
    int32_t pointSkillid() const { return skillForPlace_; }
    // Uses the skills that a class repeats automatically, such as its shield. Returns true if one was used.
    bool autoSkill();
    void userBuffSkill(int32_t id);  // uses a skill that only gives the player a buff
    void clearAtt();                 // lets the next blow begin at once
    enum Sent { Begins, Hits };
    void send(Sent command, const ThingAttackVO& blow);

    // True while the player does something that a skill would interrupt. No skill is used automatically then.
    bool isAtWork = false;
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
    // Begins the action in `next`. Returns false if there is none, or if its target is gone.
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
    int32_t takeNextSkill();  // removes `next` and returns its skill, or 0
    // An action that begins when the present blow has ended. `skillid` is 0 when it isn't a skill.
    struct Nextattobj {
        Target target;
        Errand actiontype = ACTION_AUTO;
        int32_t skillid = 0;
    };
    std::optional<Nextattobj> next;

private:
    std::optional<Nextattobj> currentAction() const;
    bool mayCastByItself() const;
    bool castByItself(int32_t skill, How how = ByHand);
    bool castTaoistSkill();

    void useOnBestTarget(int32_t skill);
    void queue(int32_t id);
    void readyAttacktarget(int32_t id, bool keepsTarget);
    Target getAttacktarget(int32_t id);
    Thing* chooseButtonTarget();
    void onAttackTimer();
    void playerAttack();
    std::shared_ptr<ThingAttackVO> makeBlow();
    int32_t markOf(int32_t skill) const;
    Cell placeToBlink() const;
    void aim(ThingAttackVO& blow);
    void choosePoison(const Thing& target);
    void mayTryAgain(int32_t code, int32_t skill) const;
    void refusedAttack(int32_t code, const ScenePlace& place, int32_t skill);
    void buffCast(int32_t id);
    void showMark(int32_t on, int32_t id, std::optional<int32_t> seconds);
    void pickThing();
    void goOnAfterBlow();
    void attackAgain(const Animal& target);

    Skill currSkill_;
    Target target_;
    std::optional<Cell> tappedCell_;  // where the player wants a skill to hit
    double attTimeRatio_ = 1;         // a larger factor makes the role attack more slowly
    double lastAutoTime_ = 0;         // frame clock of the last try to use a skill automatically
    double grantedAt_ = -1e9;         // frame clock of the server's last permission for a blow
    int32_t skillForPlace_ = 0;
    int32_t lastSentSkill_ = 0;
    bool isOrderedByHand_ = true;  // the player has ordered the present skill himself
};
