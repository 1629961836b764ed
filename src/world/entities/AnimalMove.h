#pragma once
#include "gamedata/Cell.h"

#include <span>
#include <vector>

class Animal;

// Leads somebody from cell to cell, or lets him fly to one.
class AnimalMove {
public:
    explicit AnimalMove(Animal& animal) : animal_(animal) {}

    // Each next to the one before. What comes while he still walks is walked faster.
    void addWalkSteps(std::span<const Cell> cells);
    // Puts him where the walk would have ended.
    void clearWalkSteps();
    // Lets him stand where he is.
    void dispose();
    bool isIdle() const { return walkingPath.empty() && !walkingStepLeft; }

    // A charge runs to the cell; who is pushed away there goes backwards.
    void flyto(Cell cell, bool isCharge, int direction);

    // Once a frame, one of them.
    void frameScript();
    void flyframeScript();

    std::vector<Cell> walkingPath;  // still to be walked
    int walkingStepLeft = 0;        // milliseconds
    bool moving = false;

private:
    void rest();
    void setMoveaction();
    void nextStep();
    void walk();
    int stepTime(MapPoint to) const;

    Animal& animal_;
    MapPoint walkingStepStart_, walkingStepTarget_;
    int speedTime_ = 0, lastWalkTimeOff_ = 0;
    double walkSpeedRatio_ = 1;
    double endTime_ = 0;  // of the last step
    int flybu_ = 0;       // frames that he still flies
    MapPoint flybuStep_;
};
