#pragma once
#include "features/social/friends/events.h"
#include "gamedata/FriendVO.h"
#include "net/BaseControl.h"

// Whom the player knows. Screens raise events to change that; "friendupdate" tells that a list has changed.
class FriendDataControl : public BaseControl {
public:
    FriendDataControl();
    void start() override { SendEvent(Events::s_friendsAll); }

    // By FriendVO::List.
    const std::array<std::vector<FriendVO>, 3>& getAllData() const { return lists_; }

    void renamed(int64_t id, const std::string& name);

    std::vector<FriendVO> yaoQingList;  // who would like to be a friend

private:
    template <FriendVO::List which> void listCame(const std::vector<FriendVO>& all) { replace(which, all); }
    void replace(FriendVO::List which, const std::vector<FriendVO>& all);
    void blackened(const FriendVO& other);
    void changed(FriendVO::List which);

    std::array<std::vector<FriendVO>, 3> lists_;
};
