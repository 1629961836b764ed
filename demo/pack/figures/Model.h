#pragma once
#include "figures/Figure.h"

// How an action of the client, such as "run", is made from an action of the free art. The client shows the frames of an
// action for a fixed time each. So frames are repeated in `frames` to make an action slower.
struct Action {
    const char* name;
    const char* flare;        // the name of the action in the free art
    std::vector<int> frames;  // the indexes of its frames, in the order in which they are shown
    int turned = 0;           // by how many directions the figure is turned in this action
};

// How a figure is shown large in a window. The direction is chosen so that both feet and the weapon can be seen.
struct Pose {
    std::vector<Action> actions;
    std::vector<int> directions;
    double size = 1;

    // Enlarges the figure until it fills the circle on which the window shows it, but not so far that single pixels can
    // be seen.
    Figure::Look inCircle(Figure::Look look) const;

    static const Pose ofMen, ofPeople, ofBones, ofBeasts, ofDragons;
    static const Pose& of(bool isWoman) { return isWoman ? ofPeople : ofMen; }
};

// All animations of a character, monster or NPC, or of a thing that a character wears.
struct Model {
    static const std::vector<int> allRound;  // up, right, down and between; the client mirrors them for the left side
    static const std::vector<Action> playerActions;
    // The scales at which the client draws a model. In the world, a man ends just below the name over his head.
    static constexpr double inWorld = .9, inPanels = 1 / 1.3;
    // Figures in windows are enlarged by this. They appear at most 1.6 times as large as in the world, whose units have
    // 1.25 pixels.
    static constexpr double closeUp = 1.6 * 1.25 * inWorld;

    std::string path;  // the folder that the client asks for
    Figure::Look look;
    const std::vector<Action>* actions;
    const std::vector<int>* directions = &allRound;
    double drawnAt = inWorld;  // the scale at which the client draws the pictures

    void write(const std::string& out) const;
};
