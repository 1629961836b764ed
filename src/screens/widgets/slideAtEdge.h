#pragma once

class UIBase3D;

// How far from the left edge of the main screen things stand: folded out of sight, or beside the tabs.
constexpr double folded = -290, besideTabs = 48;

// What stands there slides out when the edge is folded, and in again.
void slideOut(UIBase3D& part);
void slideIn(UIBase3D& part, double fromEdge = 0);
