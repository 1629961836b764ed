#pragma once
#include "animations/AnConst.h"
#include "base/listeners.h"
#include "world/entities/AnimalAttack.h"
#include "world/entities/AnimalMove.h"
#include "world/entities/Thing.h"

class tansuoUI;
class washi_biaotouUI;

// A living thing in the scene: a monster or an NPC. The classes of players and pets derive from it.
class Animal : public Thing {
public:
    explicit Animal(std::shared_ptr<AnData> data);

    AnData& anData() const { return static_cast<AnData&>(data()); }
    bool isDied() const { return anData().hp <= 0; }

    // Plays the animation of an action (see AnConst) in a loop. With `once` it is played a single time, and then `over`
    // is called. A dead character accepts only AnConst::DIE.
    virtual void setAction(int action, bool once = false, Callback over = {});
    int Action() const { return currAction_; }
    int Dir() const { return dir_; }
    void Dir(int direction) { CurrDir(direction ? direction : 1); }
    void CurrDir(int direction);

    virtual void addWalkSteps(std::span<const Cell> cells) { animalMove.addWalkSteps(cells); }
    Cell walkEnding() const;  // the cell on which its walk will end, or the one on which it stands
    void clearWalkSteps() { animalMove.clearWalkSteps(); }
    // Ends what the character does, and puts it on the cell at once.
    virtual void goPos(Cell cell);
    virtual void moveOver() { setAction(AnConst::STAND); }  // called at the end of a walk
    double walkSpeedRatio() const;                          // 1, or less while a debuff slows it down

    // Moves the character quickly to the cell: it charges there, or is pushed there. `direction` is where it looks if
    // the cell is its own. At the end `flyOver` is called.
    virtual void fly(Cell cell, bool isCharge = false, int direction = AnConst::DOWN);
    virtual void flyOver(MapPoint place);

    // Loads the pictures of the body, the weapon and the wings.
    virtual void LoadBody();
    // Transforms it into another character, given by the id of its row. An empty id ends the transformation.
    void changeBody(const std::string& cid);

    // Called with the character's id after each step, at its death and when it is removed. Characters that follow or
    // attack it listen to them.
    Listeners onTargetMoved, onTargetDead, onTargetGone;

    double getheady() const override;
    int getRemoveDis() const override;
    bool hoverTest(MapPoint finger) const override;
    bool isWanted() const override;
    void removed() override;
    void update() override;

    // Called when its health has reached 0. It falls down, and later fades out unless its corpse can be searched.
    virtual void Died();

    // Shows above a corpse how long it will lie there. `digs` is how often the player may still search it, or empty if
    // that isn't limited.
    void showWashi(std::optional<int32_t> digs);

    // Shows the effect of a player who has merged with his hero (英雄合体), for so many seconds. 0 ends it.
    void yingxiongheit(int seconds);

    // Shows beside the name of a boss how dangerous it is for the player, and how many points he needs to fight it.
    void showMarks() override;

    // Whether it is the statue that guards the castle's gate in a siege.
    bool isGuardian() const;
    // Shows the guardian intact, damaged or destroyed, and opens the gate when the guardian is destroyed.
    void showGate();

    // Shows the state of a task over the NPC to whom it belongs, see TaskTrackItemVO::State: a grey question mark while
    // the player works on it, a bright one when he can hand it in, nothing for `Gone`, and an exclamation mark for the
    // others.
    void updateTask(int state);
    double getTitleY() const { return isLying_ ? 60 : outline.height + sprite.getNameheight() + 40; }

    AnimalMove animalMove{*this};
    AnimalAttack attack{*this};
    bool stop = false;            // a debuff, such as a stun, keeps it from moving
    std::vector<int32_t> states;  // the ids of its buffs and debuffs, the oldest first

protected:
    void onEnterView() override;
    // Called once a frame, before the character moves.
    virtual void subFrameScript() {}
    // The animation that is played for an action. Riders have their own animations, and fast devices smoother ones.
    virtual int shownAction(int action) const { return action; }
    int restAction() const;

    std::string changeId;  // the row that it was transformed into; empty without a transformation

private:
    void changeLaodAction();
    const char* dangerSkin() const;
    void showPoints();
    void showCorpseTime();
    void showDigs(int32_t digs);
    void blink();

    int currAction_ = 0, shownAction_ = 0, dir_ = 0;
    std::shared_ptr<Node3D> npcStateEff_, yingxiongheEff_, danger_, points_;
    std::shared_ptr<washi_biaotouUI> corpseTime_;
    std::shared_ptr<tansuoUI> digs_;
    int lastState_ = -1;
    bool isLying_ = false;   // it is a corpse that the player can search
    bool isBright_ = false;  // such a corpse blinks
};
