#pragma once
#include "base/Hook.h"
#include "gamedata/LevelSuits.h"
#include "user_eqUI.h"

struct UsData;
class TabPane;

// What somebody wears: his figure, and around it the slots of one kind of equipment after the other.
class User_eq : public user_eqUI {
public:
    User_eq();

    // The player's own page follows by itself what he wears. `from` is the screen in which it stands; `withSets` shows
    // the buttons that tell of whole sets.
    void init(bool self = false, const std::string& from = {}, bool withSets = false);
    void setusdata(std::shared_ptr<const UsData> shown);
    void funIndexChange(int set);  // the player with this one of his classes
    void setPage(int page);        // of User_zb::Page

    // Tell all about a set, and about what he has against each class. Who has the windows for it enters them.
    static inline Hook<void(const UsData& player, LevelSuits::Kind kind)> showSet{"showSet"};
    static inline Hook<void(const UsData& player)> showSuppression{"showSuppression"};

private:
    void refresh();
    void addvo(int part);
    void showPage(int page);
    void showFigure();

    TabPane &kinds_, &pages_;
    int page_ = 0;
};
