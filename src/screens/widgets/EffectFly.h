#pragma once
#include "velm/Tween.h"

struct UIPoint;
class UIBase3D;

// Diamonds gather and fly in a bow to where they belong, above all windows.
void EffectFly(UIPoint from, UIPoint to, int count = 10, int spread = 300, int milliseconds = 2000);

// The way in which small windows come and go.
struct TweenFlyControl {
    static void FlyTweenVie(UIBase3D& view, const Tween::Goal& goal, Callback done = {});
    // Nothing of ours calls it: into the middle of the canvas, with the rest of the goal.
    static void tweenDialogCenter(UIBase3D& window, Tween::Goal goal, Callback done = {});
};
