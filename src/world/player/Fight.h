#pragma once
#include "base/Hook.h"
#include "gamedata/Cell.h"
#include "world/entities/ThingMap.h"

#include <variant>

class Animal;
struct ThingAttackVO;

// What the player's own figure asks of the fight, and of fighting by itself.
struct Fight {
    using Target = std::variant<std::monostate, Cell, ThingKey>;
    // What it does when his figure has reached something.
    enum Errand {
        ACTION_AUTO,
        ACTION_VIEW,  // talks
        ACTION_KILL,
        ACTION_FOLLOW,
        ACTION_LOOK,
        ACTION_PICK,
        ACTION_PRODUCE = 8,  // gathers
        ACTION_Hook,         // goes on fighting by itself
        ACTION_DRAT,
        ACTION_PICKHERO,
        ACTION_ENDHOOK,
        ACTION_MEET  // was led there, and talks when nothing else is open
    };
    virtual ~Fight() = default;

    // A blow is under way: nobody walks until it has ended.
    virtual bool isFighting() const = 0;
    virtual void cancelAttack() = 0;
    virtual void restSkill() = 0;                           // back to the plain blow
    virtual void restState() = 0;                           // a scene was entered
    virtual int getDistance() const = 0;                    // cells that the chosen skill reaches
    virtual bool canHit(Cell from, Cell target) const = 0;  // beside the distance
    virtual void sendAttack(Target target) = 0;
    // Marks whom the player means. False when he is marked already.
    virtual bool select(ThingKey target) = 0;
    virtual void leavePeaceful() = 0;         // he walks away from what he doesn't fight
    virtual void produce(int64_t thing) = 0;  // gathers it
    virtual int64_t gathers() const = 0;      // from which thing, or 0
    // What the player wants meanwhile is done when the blow has ended.
    virtual void nextAttobj(Target target, Errand errand = ACTION_AUTO) = 0;
    // A skill that waits for a place on the ground takes it. False when there is none.
    virtual bool exeSkillPoint(Cell place) = 0;
    virtual void clearSkillpoint() = 0;
    // The figure has swung: the blow hits, and later it has ended.
    virtual void onAttacking(ThingAttackVO& blow) = 0;
    virtual void attover() = 0;
    virtual int restAfterBlow() const = 0;  // milliseconds from its beginning

    // Fighting by itself.
    virtual bool isHook() const = 0;
    virtual void startHook() = 0;
    virtual void stophook() = 0;
    virtual void clickStop() = 0;  // a finger on the ground: the second one stops it
    virtual void clearTarget() = 0;
    virtual void hunt(int32_t cid) = 0;           // only this kind of monster or plant, or 0 for any
    virtual bool gather(int32_t cid) = 0;         // goes to such a plant, until he has one; false when none is free
    virtual Animal* prey(int32_t cid) const = 0;  // the best one of them in view
    // What it has begun comes to its end first, also picking up; then it calls PlayerRoute::resume(). False when there
    // is nothing to wait for.
    virtual bool finishFirst() = 0;
    virtual void chooseTarget(ThingKey target) = 0;  // and the skill for it

    static inline Hook<Fight*()> find{"find"};
};
inline Fight& fight() { return *Fight::find(); }

// In the slim edition whoever takes the stick or aims a skill fights by himself again, but where a scene lets him
// change.
void takeOver();
