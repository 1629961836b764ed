#pragma once

class UIBase3D;

// Distances of a part from the left edge of the main screen. `folded` is outside of the screen, and `besideTabs` is at
// the right of the tabs.
constexpr double folded = -290, besideTabs = 48;

// Move a part at the left edge of the main screen out of the screen, and in again. `fromEdge` is its distance from the
// edge.
void slideOut(UIBase3D& part);
void slideIn(UIBase3D& part, double fromEdge = 0);
