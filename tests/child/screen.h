#pragma once
#include "scenes/Play.h"
#include "velm/UIMouseMgr.h"

#include <functional>
#include <set>

class Dialog;
struct MenuButton;

// The look of a visible component.
struct Seen {
    size_t look;  // changes if the component looks different
    bool passes;  // it disappears by itself, like a short message
};
using Picture = std::unordered_map<const Node3D*, Seen>;
// All visible components of the interface.
Picture look();
// The components that have appeared, disappeared or changed.
std::set<const Node3D*> changes(const Picture& before, const Picture& after);

// The path of a component from its window down, such as "juese/btn_zb". A component without a name is named by its
// label.
std::string nameOf(const Node3D& node);

std::vector<Dialog*> windows();  // the open windows from the lowest to the topmost

// All visible texts, one per line. names() tells whether they contain the amount, also as a count of ten thousands.
std::string textsOn(const Node3D& from);
bool names(const std::string& texts, int64_t amount);

// Components that the player can tap: no other component covers them, and no list clips them.
using Parts = std::vector<std::shared_ptr<UIBase3D>>;
Parts inReach(const Node3D& from);
Parts touchable(const Node3D& from);  // also components that are covered
bool isInReach(const UIBase3D& part);
bool isCross(const UIBase3D& part);  // whether it is the cross that closes a window

// Opens the main menu and the row with this button, and returns the path of the button.
std::string openRow(const MenuButton& button, const std::function<bool(const std::string& path)>& isShown,
                    const std::function<void(const std::string& path)>& tap);
