#pragma once

class UIBase3D;

// What stands at the left edge of the main screen slides out when that is folded, and in again. It rests so far from
// the edge.
void slideOut(UIBase3D& part);
void slideIn(UIBase3D& part, double fromEdge = 0);
