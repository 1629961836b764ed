#pragma once
#include "base/Hook.h"
#include "gamedata/Cell.h"
#include "world/entities/ThingMap.h"

#include <variant>

class Animal;
struct ThingAttackVO;

// The fight of the player's own character, as this folder uses it. The folder `combat`, which lies above this one,
// implements it.
struct Fight {
    // The target that the character goes to or attacks: nothing, a cell or a thing.
    using Target = std::variant<std::monostate, Cell, ThingKey>;
    // The action that the character carries out when he has reached his target.
    enum Errand {
        ACTION_AUTO,  // nothing
        ACTION_VIEW,  // talks to an NPC that the player has tapped
        ACTION_KILL,
        ACTION_FOLLOW,
        ACTION_LOOK,
        ACTION_PICK,         // picks up an item
        ACTION_PRODUCE = 8,  // gathers from a plant, or searches a corpse
        ACTION_Hook,         // begins to fight automatically
        ACTION_DRAT,
        ACTION_PICKHERO,  // meets a companion of the story
        ACTION_ENDHOOK,   // like ACTION_Hook, for a place instead of a monster
        ACTION_MEET       // talks to an NPC to whom the game has led the player, as soon as no window is open
    };
    virtual ~Fight() = default;

    // Whether an attack is still going on. The character can't walk until it has ended.
    virtual bool isFighting() const = 0;
    virtual void cancelAttack() = 0;
    virtual void restSkill() = 0;         // selects the ordinary attack again
    virtual void restState() = 0;         // forgets the fight of the previous scene
    virtual int getDistance() const = 0;  // the range of the selected skill in cells
    // Whether the selected skill can hit this cell from there, apart from its range. Some skills only hit in a straight
    // line.
    virtual bool canHit(Cell from, Cell target) const = 0;
    virtual void sendAttack(Target target) = 0;
    // Selects a thing. Returns false if it was selected already.
    virtual bool select(ThingKey target) = 0;
    virtual void leavePeaceful() = 0;         // ends the selection of an NPC, a plant or the player's own pet
    virtual void produce(int64_t thing) = 0;  // begins to gather from a plant
    virtual int64_t gathers() const = 0;      // the id of the plant that he gathers from; 0 for none
    // Stores what the player wants to do next. It is done when the current attack has ended.
    virtual void nextAttobj(Target target, Errand errand = ACTION_AUTO) = 0;
    // Uses the skill for which the player had to tap a place. Returns false if no skill waits for a place.
    virtual bool exeSkillPoint(Cell place) = 0;
    virtual void clearSkillpoint() = 0;
    // Called while an attack of the character is shown: when it hits, and when the pause after it is over.
    virtual void onAttacking(ThingAttackVO& blow) = 0;
    virtual void attover() = 0;
    virtual int restAfterBlow() const = 0;  // milliseconds from the beginning of an attack until the next one may begin

    // The automatic fight (挂机): the character looks for monsters, attacks them and picks up items.
    virtual bool isHook() const = 0;
    virtual void startHook() = 0;
    virtual void stophook() = 0;
    // Called when the player taps the ground. The second tap within three seconds ends the automatic fight.
    virtual void clickStop() = 0;
    virtual void clearTarget() = 0;
    virtual void hunt(int32_t cid) = 0;           // attacks only monsters of this row; 0 for all
    virtual bool gather(int32_t cid) = 0;         // goes to a plant of this row; false if none is free
    virtual Animal* prey(int32_t cid) const = 0;  // the best monster of this row in view; 0 for any row
    // Lets the automatic fight finish what it has begun, including picking up items, and then calls
    // PlayerRoute::resume(). Returns false if there is nothing to finish.
    virtual bool finishFirst() = 0;
    virtual void chooseTarget(ThingKey target) = 0;  // the target of the automatic fight, with the best skill for it

    static inline Hook<Fight*()> find{"find"};
};
inline Fight& fight() { return *Fight::find(); }

// Ends the automatic fight because the player uses the joystick or aims a skill. Only the simplified edition does that,
// and only in scenes without the column "change".
void takeOver();
