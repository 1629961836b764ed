#pragma once
#include "scenes/Play.h"
#include "velm/UIMouseMgr.h"

#include <functional>
#include <set>

class Dialog;
struct MenuButton;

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

// All that one reads there, and whether that says how much it is, perhaps in ten thousands.
std::string textsOn(const Node3D& from);
bool names(const std::string& texts, int64_t amount);

// What a finger can do something with: nothing lies over it, and no list hides it.
using Parts = std::vector<std::shared_ptr<UIBase3D>>;
Parts inReach(const Node3D& from);
Parts touchable(const Node3D& from);  // also what is out of reach
bool isInReach(const UIBase3D& part);
bool isCross(const UIBase3D& part);  // it closes a window

// Opens the main menu, and the row that this button of it stands in; tells its path.
std::string openRow(const MenuButton& button, const std::function<bool(const std::string& path)>& isShown,
                    const std::function<void(const std::string& path)>& tap);
