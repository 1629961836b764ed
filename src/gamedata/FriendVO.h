#pragma once
#include <cstdint>
#include <string>

// An entry of the player's lists of friends and blocked players.
struct FriendVO {
    enum List { Friend, Enemies, Blacklist };

    int64_t id = 0;
    std::string name, familyName = "未加入行会";
    int32_t gender = 0, faction = 0, lvl = 0, place = 0, line = 0, teamKind = 0, tequnlvl = 0;
    int32_t priority = Friend;  // the List that contains the entry. It isn't sent
    bool isTrue = false;        // the server has confirmed that this player is on the blacklist

    template <class Stream> void body(Stream& s) {
        s(id, name, gender, faction, lvl, place, line, teamKind, familyName, tequnlvl);
    }
};
