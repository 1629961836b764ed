#pragma once
#include "base/callback.h"

#include <optional>

class Node3D;

// How a movement runs: the share of the way for a share of the time.
struct Ease {
    static double linear(double t) { return t; }
    static double quadOut(double t) { return t * (2 - t); }  // slows down
    static double quadIn(double t) { return t * t; }
    static double circOut(double t);  // begins fast and comes to rest slowly
};

// Moves numbers of a node to a goal: Tween::to(window, 0.3, {.y = 40, .alpha = 1}). A new goal for a number replaces
// the one that it was on the way to.
struct Tween {
    struct Goal {
        std::optional<double> x, y, scale, scaleX, scaleY, alpha, rotation, width, height;
        std::optional<double> value;  // of a progress bar
    };

    static void to(Node3D& node, double seconds, const Goal& goal, Callback done = {},
                   double (*ease)(double) = Ease::quadOut);
    // Counts from one number to another and gives each on the way to the callback.
    static void count(double from, double to, double seconds, Callback each, Callback done = {},
                      double (*ease)(double) = Ease::quadOut);
    // Where it stands now. `done` isn't called.
    static void stop(const Node3D& node);
};
