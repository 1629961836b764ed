#pragma once
#include "base/listeners.h"
#include "world/entities/AnimalAttack.h"
#include "world/entities/AnimalMove.h"
#include "world/entities/Thing.h"

class tansuoUI;
class washi_biaotouUI;

// Whoever lives: monsters, NPCs, and with classes of their own players and their companions.
class Animal : public Thing {
public:
    explicit Animal(std::shared_ptr<AnData> data);

    AnData& anData() const { return static_cast<AnData&>(data()); }
    bool isDied() const { return anData().hp <= 0; }

    // On and on, or once; then it calls. The dead do nothing any more.
    virtual void setAction(int action, bool once = false, Callback over = {});
    int Action() const { return currAction_; }
    int Dir() const { return dir_; }
    void Dir(int direction) { CurrDir(direction ? direction : 1); }
    void CurrDir(int direction);

    virtual void addWalkSteps(std::span<const Cell> cells) { animalMove.addWalkSteps(cells); }
    Cell walkEnding() const;
    void clearWalkSteps() { animalMove.clearWalkSteps(); }
    virtual void goPos(Cell cell);
    virtual void moveOver() { setAction(0); }
    double walkSpeedRatio() const;

    virtual void fly(Cell cell, bool isCharge = false, int direction = 5);
    virtual void flyOver(MapPoint place);

    // What it looks like. Another catalogue id changes it into that one; none changes it back.
    virtual void LoadBody();
    void changeBody(const std::string& cid);

    // For those who go after it. They get its id.
    Listeners onTargetMoved, onTargetDead, onTargetGone;

    double getheady() const override;
    int getRemoveDis() const override;
    bool hoverTest(MapPoint finger) const override;
    bool isWanted() const override;
    void removed() override;
    void update() override;

    // He has lost his last life: he falls, and those who go after him are told.
    virtual void Died();

    // Over a corpse: until when it lies there, and how often one may still dig in it where that is counted.
    void showWashi(std::optional<int32_t> digs);

    // Merged with his hero, for so many seconds.
    void yingxiongheit(int seconds);

    // How dangerous a boss is for the player, and which points he asks for.
    void showMarks() override;

    // The guardian of the castle's gate looks as he fares, and the gate goes with him.
    bool isGuardian() const;
    void showGate();

    // What an NPC has to say about tasks: -1 nothing, 3 and 4 one that is done, partly or whole.
    void updateTask(int state);
    double getTitleY() const { return isLying_ ? 60 : outline.height + sprite.getNameheight() + 40; }

    AnimalMove animalMove{*this};
    AnimalAttack attack{*this};
    bool stop = false;            // some state holds him
    std::vector<int32_t> states;  // that it is in, by their rows, as they came

protected:
    void onEnterView() override;
    // Before it moves.
    virtual void subFrameScript() {}
    // The action that shows this one: mounts and strong devices have others.
    virtual int shownAction(int action) const { return action; }
    int restAction() const;

    std::string changeId;  // what it was changed into

private:
    void changeLaodAction();
    const char* danger() const;
    void showPoints();
    void blink();

    int currAction_ = 0, shownAction_ = 0, dir_ = 0;
    std::shared_ptr<Node3D> npcStateEff_, yingxiongheEff_, danger_, points_;
    std::shared_ptr<washi_biaotouUI> washi_;
    std::shared_ptr<tansuoUI> digs_;
    int lastState_ = -1;
    bool isLying_ = false, isBright_ = false;  // with something to dig for
};
