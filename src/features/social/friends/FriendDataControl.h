#pragma once
#include "features/social/friends/events.h"
#include "gamedata/FriendVO.h"
#include "net/BaseControl.h"

// Keeps the player's lists of friends, enemies (仇人) and blocked players. Screens raise events to change them, and the
// event "friendupdate" reports each change.
class FriendDataControl : public BaseControl {
public:
    FriendDataControl();
    void start() override { SendEvent(Events::s_friendsAll); }

    // The index is a FriendVO::List. The enemies are players who have killed the player.
    const std::array<std::vector<FriendVO>, 3>& getAllData() const { return lists_; }

    void rename(int64_t id, const std::string& name);  // a player has changed his name

    std::vector<FriendVO> yaoQingList;  // players who have asked the player to be their friend

private:
    void requestAll();
    void listenForRequests();
    static void showAnswer(int32_t kind, const std::string& name);
    template <FriendVO::List list> void replace(const std::vector<FriendVO>& players);
    void addToBlacklist(const FriendVO& player);
    void showChange(FriendVO::List list);

    std::array<std::vector<FriendVO>, 3> lists_;
};
