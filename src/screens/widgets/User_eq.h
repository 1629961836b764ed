#pragma once
#include "base/Hook.h"
#include "gamedata/LevelSuits.h"
#include "user_eqUI.h"

struct UsData;
class TabPane;

// Shows the figure of a player, and around it the slots with his equipment. Tabs choose the kind of equipment.
class User_eq : public user_eqUI {
public:
    User_eq();

    // `isOwn` is true for the player's own equipment, which is updated automatically. `from` is the name of the screen,
    // see Basebox::itemFrom. With `withSets` there are buttons that explain the bonuses for sets of equipment.
    void init(bool isOwn = false, const std::string& from = {}, bool withSets = false);
    void setusdata(std::shared_ptr<const UsData> shown);
    void funIndexChange(int set);  // shows the equipment for another class of the player, by its index
    void setPage(int page);        // one of User_zb::Page

    // Open the windows about the bonuses of a set, and about the player's advantages over other classes. The features
    // with these windows implement the hooks.
    static inline Hook<void(const UsData& player, LevelSuits::Kind kind)> showSet{"showSet"};
    static inline Hook<void(const UsData& player)> showSuppression{"showSuppression"};

private:
    void initSetButtons(bool areVisible);
    void foldPages(int tab);
    void refresh();
    void addvo(int part);
    void showPage(int page);
    void showFigure();

    TabPane &folding_, &pages_;
    int page_ = 0;
};
