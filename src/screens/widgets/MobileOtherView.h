#pragma once
#include "hanghuilist_1UI.h"
#include "screens/widgets/UserGNControl.h"

struct UIMouseEvent;

// A menu at the finger, of what one can do with another player:
//   session<MobileOtherView>().showOther(other, {UserGNControl::LOOK, UserGNControl::TALK});
class MobileOtherView : public hanghuilist_1UI {
public:
    MobileOtherView();
    // The last entry copies his name.
    void showOther(const FriendVO& other, std::vector<int> actions = {UserGNControl::LOOK, UserGNControl::AddBlack,
                                                                      UserGNControl::Team, UserGNControl::ADDfriend});
    // The entries with texts of their own, and nothing besides.
    struct Entry {
        std::string text;
        int action;
    };
    void showEntries(const FriendVO& other, const std::vector<Entry>& entries);
    void close();

private:
    void released(const UIMouseEvent& event);

    std::weak_ptr<Node3D> tapped_;  // his row, or his name; the menu goes with what it stands in
    double opened_ = 0;             // when it came last
    bool isOpening_ = false;        // the finger that opened it still lies on the display
};
