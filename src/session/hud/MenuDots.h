#pragma once
#include "base/owner.h"

#include <set>
#include <string_view>

class UIBase3D;
class zhukongUI;

// The red dots of the menu: on the buttons behind which something waits, on those that open their rows, and beside the
// orb, where one sees them while the menu is closed. Features say what waits with RedDot, and events when to ask again.
class MenuDots : public Owner {
public:
    explicit MenuDots(zhukongUI& panel);

private:
    void ask(std::string_view key);
    void askAll();
    void refresh();
    void showGroups();

    zhukongUI& panel_;
    std::set<std::string_view> asked_;  // panels that may have changed
    std::set<std::string_view> lit_;
};
