#pragma once
#include "base/owner.h"

#include <set>
#include <string_view>

class zhukongUI;
struct MenuButton;

// The red dots of the menu: on the buttons behind which something waits, on those that open their rows, and beside the
// orb, where one sees them while the menu is closed. Features say what waits with RedDot.
class MenuDots : public Owner {
public:
    explicit MenuDots(zhukongUI& panel);

private:
    void show(const MenuButton& button, bool on);
    void showGroups();

    zhukongUI& panel_;
    std::set<std::string_view> lit_;
};
