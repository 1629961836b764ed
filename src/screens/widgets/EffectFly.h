#pragma once
#include "velm/Tween.h"

struct UIPoint;
class UIBase3D;

// Shows diamonds that gather at `from` and fly in a curve to `to`, above all windows. `spread` is the size of the area
// in which they appear.
void EffectFly(UIPoint from, UIPoint to, int count = 10, int spread = 300, int milliseconds = 2000);

// Animations for small windows that appear or disappear.
struct TweenFlyControl {
    static void FlyTweenVie(UIBase3D& view, const Tween::Goal& goal, Callback done = {});
    // Moves a window into the middle of the canvas. Only scripts call this.
    static void tweenDialogCenter(UIBase3D& window, Tween::Goal goal, Callback done = {});
};
