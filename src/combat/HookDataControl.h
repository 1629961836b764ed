#pragma once
#include "base/Hook.h"
#include "gamedata/AutoRouteVO.h"
#include "screens/panels/Here.h"
#include "script/session.h"

class Animal;
class Thing;
struct ThingData;

// The automatic fight (挂机). It picks up items, walks from monster to monster, and uses the skills that the player has
// allowed. It also digs up corpses and ore. It only gives orders that the player could give with his finger as well.
class HookDataControl : public Owner {
public:
    bool hooking = false;  // the automatic fight is on
    int64_t target = 0;    // the id of the monster or player that is being attacked, 0 for none
    // The kind of monster or plant that is hunted, 0 for any. Other monsters are only attacked where none of this kind
    // lives.
    int32_t mountsCid = 0;
    // The guard of this floor of the divine domain (神威) is dead, so he isn't hunted any more.
    bool shenweiBoss = false;

    void startHook();
    void stophook();
    // The player has tapped the ground. The second tap within three seconds stops the automatic fight.
    void clickStop();
    // Stops the automatic fight because of something that the player hasn't ordered, such as his death. In the same
    // scene goOn() continues it.
    void breakOff();
    bool isBrokenOff() const { return brokenOff_->has_value(); }
    bool goOn();  // returns false when nothing was broken off
    // Called when a blow has ended: the next target is chosen anew.
    void attover() {
        hasGoal_ = false;
        target = 0;
        missingPrey_ = 0;
    }
    // Ends the automatic fight as soon as there is nothing left to pick up. Then the player is led on to his
    // destination.
    void stopAndauto(bool on = true) {
        endsSoon_ = on;
        if (on) pickPause_ = 0;
    }
    bool isEnding() const { return endsSoon_; }

    // The player has tapped the button that picks up everything nearby, without fighting. He is told when there is
    // nothing.
    void startPick();
    bool pickAll();  // the same without that text; returns false when there is nothing
    void clearAutoPick();
    // The next item on the ground that the player wants. Null when there is none, and in the zombies' siege, where
    // items can't be picked up automatically.
    Thing* nextDrop() const;

    // Lets the role gather the nearest plant of this kind, or any ore in the mine if `plant` is 0. Returns false when
    // none is free.
    bool gather(int32_t plant);
    // Lets the role dig up a corpse, and remembers what it did before.
    void digUp(int64_t corpse);
    // The role has finished with an ore, plant or corpse. `hasIt` is false when somebody else was faster or the server
    // has refused it. The role then goes on with what it did before.
    void gathered(int64_t thing, bool hasIt);
    // True while the role digs or gathers, or is on its way there.
    bool isDigging() const;

    // Sets `target` to the player whom the user has selected, or to his opponent in a duel. Returns false when there is
    // neither.
    bool selectAnimers();
    // Lets the role attack the best target with this skill. With 0 it also chooses the skill. Returns false when there
    // is no target.
    bool attranmomAnim(int32_t skill = 0);
    // Selects the best skill against a target.
    void setMuitskill(const Animal& goal);
    // True if the player allows the automatic use of the skill.
    bool isChosen(int32_t skill) const;
    bool isPicking() const { return autoPicking_; }
    // True while one kind of monster is hunted that may still be found.
    bool seeksPrey() const { return hooking && mountsCid && mountsCid != missingPrey_; }

    // Asks the feature of the heroes which combined skill of player and hero can be used on a target now; 0 for none.
    static inline Hook<int32_t(const Animal& goal)> comboFor{"comboFor"};
    // Asks for the row of an elite monster that is alive in this scene; 0 for none.
    static inline Hook<int32_t()> livingElite{"livingElite"};

private:
    void onHooking();
    void pickStep();
    bool goToDrop();
    void pickUp(Thing& item);
    bool keepTarget();
    void seekTarget();
    Animal* getTarget() const;
    Animal* chooseTarget();
    void setHookSkill(int32_t skill);
    void setNextSkill();
    void chooseMage(const Animal& goal);
    void chooseWarrior();
    void chooseTaoist(const Animal& goal);
    void moveToNextPoint();
    void goToPrey();
    Cell getNearindex();
    Cell randomPlace() const;

    // An attempt to walk to a thing. If the next attempt is equal the role hasn't moved, so no way leads there.
    struct Attempt {
        int64_t thing = 0;
        Cell from;
        bool operator==(const Attempt&) const = default;
    };
    // The automatic fight that breakOff() has stopped and that goOn() can continue.
    struct BrokenOff {
        int32_t hunted;  // the former mountsCid
        bool endsSoon;
    };
    // The ore, plant or corpse that the role gathers, and what the role did before. It continues that afterwards.
    struct Dig {
        int64_t thing = 0;                  // the ore, plant or corpse
        int32_t hunted = 0;                 // the former mountsCid
        bool onlyPicks = false;             // it only picked up items
        std::optional<AutoRouteVO> goesTo;  // where it was led
    };
    Here<std::optional<BrokenOff>> brokenOff_;
    std::vector<Cell> monsterHomes_;  // cells of the scene where monsters live
    int32_t missingPrey_ = 0;         // the hunted kind, if none was found where it lives
    double lastFireWall_ = -1e9;      // frame clock of a mage's last wall of fire
    int pickPause_ = 0;               // steps until the next item may be picked up
    Dig dig_;
    Attempt lastAttempt_;
    bool hasGoal_ = false;         // the role is on its way to a target or to the next place
    bool stopsAtNextTap_ = false;  // the ground was tapped a moment ago
    bool autoPicking_ = false, endsSoon_ = false;
};
