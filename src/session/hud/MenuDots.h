#pragma once
#include "base/owner.h"

#include <set>
#include <string_view>

class zhukongUI;
struct MenuButton;

// The red dots of the menu. They are on the buttons whose panels have something for the player, on the buttons that
// unfold rows, and on the arrows beside the globe, which are seen while the menu is closed. Features declare them with
// RedDot.
class MenuDots : public Owner {
public:
    explicit MenuDots(zhukongUI& panel);

private:
    void show(const MenuButton& button, bool on);
    void showGroups();

    zhukongUI& panel_;
    std::set<std::string_view> lit_;  // the names of the buttons with a dot
};
