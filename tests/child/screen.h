#pragma once
#include "scenes/Play.h"

#include <set>

class Dialog;

// All that one sees of the interface, part by part.
struct Seen {
    size_t look;
    bool passes;  // it goes by itself
};
using Picture = std::unordered_map<const Node3D*, Seen>;
Picture look();
std::set<const Node3D*> changes(const Picture& before, const Picture& after);

// "juese/btn_zb", from the window down; what has no name is called by what stands on it.
std::string nameOf(const Node3D& node);

std::vector<Dialog*> windows();  // the topmost is the last

// What a finger can do something with: nothing lies over it, and no list hides it.
using Parts = std::vector<std::shared_ptr<UIBase3D>>;
Parts inReach(const Node3D& from);
bool isInReach(const UIBase3D& part);
DevicePoint middleOf(const UIBase3D& part);
bool isCross(const UIBase3D& part);  // it closes a window
