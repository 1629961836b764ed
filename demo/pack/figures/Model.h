#pragma once
#include "figures/Figure.h"

// An action of the client, from which of Flare's it is made, and its frames in order. The client gives each action a
// time a frame, so some are repeated.
struct Action {
    const char* name;
    const char* flare;
    std::vector<int> frames;
    int turned = 0;  // directions away from the others
};

// How somebody is shown in panels, where he is large: from the side on which one sees both his feet and what he holds.
// Men rise when they face the player, and turn aside to strike. Dragons fly, and skeletons hold their long swords down.
struct Pose {
    std::vector<Action> actions;
    std::vector<int> directions;
    double size = 1;

    // As large as the circle of a panel has room for, but never so large that one sees the pixels.
    Figure::Look inCircle(Figure::Look look) const;

    static const Pose ofMen, ofPeople, ofBones, ofBeasts, ofDragons;
    static const Pose& of(bool isWoman) { return isWoman ? ofPeople : ofMen; }
};

// All that the client shows of somebody, or of something that is worn.
struct Model {
    static const std::vector<int> allRound;  // up to down over the right side; the client mirrors them for the left
    static const std::vector<Action> playerActions;
    // Of a pixel of the texture to one of the map. A man is as high as the names over the heads leave room.
    static constexpr double inWorld = .9;
    // Panels draw all figures 1.3 times as large, and nobody there is more than 1.6 times as large as in the world,
    // whose units have 1.25 pixels.
    static constexpr double inPanels = 1 / 1.3, closeUp = 1.6 * 1.25 * inWorld;

    std::string path;
    Figure::Look look;
    const std::vector<Action>* actions;
    const std::vector<int>* directions = &allRound;
    double drawnAt = inWorld;

    void write(const std::string& out) const;
};
