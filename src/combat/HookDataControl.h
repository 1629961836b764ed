#pragma once
#include "base/Hook.h"
#include "gamedata/AutoRouteVO.h"
#include "screens/panels/Here.h"
#include "script/session.h"

class Animal;
class Thing;
struct ThingData;

// Fighting by itself: it picks up what lies about, goes from monster to monster, and chooses the skills that the player
// has allowed. It only does what a finger could do as well.
class HookDataControl : public Owner {
public:
    bool hooking = false;
    int64_t target = 0;        // whom it fights, 0 for nobody
    int32_t mountsCid = 0;     // which monster or plant it hunts, by its row, 0 for any: others only where none lives
    bool shenweiBoss = false;  // who guards the floor of the divine domain is down: nobody hunts him there

    void startHook();
    void stophook();
    void clickStop();  // a finger on the ground: the second one within three seconds stops it
    // It is stopped by something that the player doesn't do, such as his death. In the same scene it goes on later.
    void breakOff();
    bool isBrokenOff() const { return brokenOff_->has_value(); }
    bool goOn();  // false when there is nothing to go on with
    // Called when a blow has ended.
    void attover() {
        follows_ = false;
        target = 0;
        absent_ = 0;
    }
    // Ends it when nothing is left to be picked up; then the player goes on to where he was going.
    void stopAndauto(bool on = true) {
        ends_ = on;
        if (on) pause_ = 0;
    }
    bool isEnding() const { return ends_; }

    // Picks up all that lies near, without fighting. The button for it says when there is nothing.
    void startPick();
    bool pickAll();
    void clearAutoPick();
    // What he goes to next, if he picks up. In a siege it lies there for nobody.
    Thing* nextDrop() const;

    // It digs in the mine, and in a corpse that the player wants to have dug up, and goes on when there is no more, or
    // it is somebody else's. A plant that he was sent for it hunts until he has one.
    bool gather(int32_t plant);  // 0 for any ore in the mine; false when none is free
    void digUp(int64_t corpse);
    void gathered(int64_t ore, bool hasIt);
    bool isDigging() const;  // or on its way there

    bool selectAnimers();  // goes for the best target; false when there is none
    // Goes to the best target for a skill, or chooses the skill as well. False when there is none.
    bool attranmomAnim(int32_t skill = 0);
    void setMuitskill(const Animal& goal);
    bool isChosen(int32_t skill) const;  // by the player, to be used by itself
    bool isPicking() const { return autoPicking_; }
    bool seeksPrey() const { return hooking && mountsCid && mountsCid != absent_; }  // and it may be there

    // The skill that heroes join in, when it may strike this one now; 0 when it may not. Who knows heroes enters
    // himself.
    static inline Hook<int32_t(const Animal& goal)> comboFor{"comboFor"};
    // A living one of the great monsters of this scene, by its row, or 0.
    static inline Hook<int32_t()> livingElite{"livingElite"};

private:
    void onHooking();
    void pickStep();
    bool goToDrop();
    bool keepTarget();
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

    struct Try {  // to get to something that lies there
        int64_t drop = 0;
        Cell from;
        bool operator==(const Try&) const = default;
    };
    struct BrokenOff {
        int32_t hunted;
        bool ends;
    };
    Here<std::optional<BrokenOff>> brokenOff_;
    std::vector<Cell> hookarr_;  // where the monsters of the scene live
    int32_t absent_ = 0;         // whom it hasn't found where he lives
    double lastHuoqiangtime_ = -1e9;
    struct Dig {
        int64_t thing = 0;       // the ore, plant or corpse that it has gone to
        int32_t hunted = 0;      // before
        bool onlyPicks = false;  // behind it
        std::optional<AutoRouteVO> ledTo;
    };
    int pause_ = 0;  // steps until it may pick up again
    Dig dig_;
    Try lastTry_;
    bool follows_ = false, stoping_ = false, autoPicking_ = false, ends_ = false;
};
