#pragma once
#include "base/callback.h"

#include <optional>

class Node3D;

// Easing functions for animations. Each takes the elapsed fraction of the time, and returns the fraction of the change
// that is done by then.
struct Ease {
    static double linear(double t) { return t; }
    static double quadOut(double t) { return t * (2 - t); }  // slows down towards the end
    static double quadIn(double t) { return t * t; }         // starts slowly
    static double circOut(double t);                         // starts fast, and slows down more than quadOut
};

// Animates properties of a node: Tween::to(window, 0.3, {.y = 40, .alpha = 1}) moves and fades a window within 0.3
// seconds. A new animation of a property replaces the one that still runs.
struct Tween {
    struct Goal {
        std::optional<double> x, y, scale, scaleX, scaleY, alpha, rotation, width, height;
        std::optional<double> value;  // of a UIProgressBar
    };

    static void to(Node3D& node, double seconds, const Goal& goal, Callback done = {},
                   double (*ease)(double) = Ease::quadOut);
    // Counts from one number to another, and calls `each` with the current number in every frame.
    static void count(double from, double to, double seconds, Callback each, Callback done = {},
                      double (*ease)(double) = Ease::quadOut);
    // Stops all animations of the node. The properties keep their current values, and `done` isn't called.
    static void stop(const Node3D& node);
};
