#pragma once
#include "velm/Tween.h"

struct UIPoint;

// Diamonds gather and fly in a bow to where they belong, above all windows.
void EffectFly(UIPoint from, UIPoint to, int count = 10, int spread = 300, int milliseconds = 2000);
