#pragma once
#include "hanghuilist_1UI.h"
#include "screens/widgets/UserGNControl.h"

struct UIMouseEvent;

// A menu with actions for another player, such as looking at him or talking to him. It opens where the finger is:
//   session<MobileOtherView>().showOther(other, {UserGNControl::LOOK, UserGNControl::TALK});
class MobileOtherView : public hanghuilist_1UI {
public:
    MobileOtherView();
    // Shows these actions with their usual texts. An entry that copies the player's name is always added.
    void showOther(const FriendVO& other, std::vector<int> actions = {UserGNControl::LOOK, UserGNControl::AddBlack,
                                                                      UserGNControl::Team, UserGNControl::ADDfriend});
    // Shows exactly these entries.
    struct Entry {
        std::string text;
        int action;
    };
    void showEntries(const FriendVO& other, const std::vector<Entry>& entries);
    void close();

private:
    bool isOpenerVisible() const;
    void released(const UIMouseEvent& event);

    std::weak_ptr<Node3D> tapped_;  // the row or name that was tapped; the menu closes with the window around it
    double openedAt_ = 0;
    bool isOpening_ = false;  // the finger that has opened the menu still touches the screen
};
