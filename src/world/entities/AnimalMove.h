#pragma once
#include "gamedata/Cell.h"

#include <span>
#include <vector>

class Animal;

// Moves one character from cell to cell, or quickly to a single cell when it charges or is pushed away.
class AnimalMove {
public:
    explicit AnimalMove(Animal& animal) : animal_(animal) {}

    // Appends steps to the path. Each cell is a neighbour of the one before. If the character is still walking, it
    // takes the new steps faster, to catch up with the server.
    void addWalkSteps(std::span<const Cell> cells);
    // Ends the walk and puts the character on the last cell of its path.
    void clearWalkSteps();
    // Ends the walk and leaves the character where it is.
    void dispose();
    bool isIdle() const { return walkingPath.empty() && !walkingStepLeft; }

    // Starts a quick movement to the cell. In a charge the character looks ahead; if it is pushed away, it looks back.
    // `direction` is where it looks if the cell is its own.
    void flyto(Cell cell, bool isCharge, int direction);

    // Called once a frame: the second one while the character charges or is pushed, otherwise the first one.
    void frameScript();
    void flyframeScript();

    std::vector<Cell> walkingPath;  // the cells that the character still has to walk to
    int walkingStepLeft = 0;        // milliseconds until the current step ends; 0 between two steps
    bool moving = false;

private:
    void rest();
    void setMoveaction();
    void nextStep();
    void walk();
    int timeFor(MapPoint to) const;

    Animal& animal_;
    MapPoint walkingStepStart_, walkingStepTarget_;
    int stepTime_ = 0;           // milliseconds that the whole step takes
    int timeToCatchUp_ = 0;      // milliseconds by which each of the next steps is shorter
    double walkSpeedRatio_ = 1;  // less than 1 while the character is slowed down
    double endTime_ = 0;         // when the last step ended, in milliseconds of CacheTimer::time
    int flightFramesLeft_ = 0;   // frames that the quick movement still takes
    MapPoint flightStep_;        // pixels that it moves in each frame
};
