#pragma once
#include <cstdint>
#include <string>

struct FriendVO {
    enum List { Friend, Confidant, Blacklist };

    int64_t id = 0;
    std::string name, familyName = "未加入行会";
    int32_t gender = 0, faction = 0, lvl = 0, place = 0, line = 0, teamKind = 0, tequnlvl = 0;
    int32_t priority = Friend;
    bool isTrue = false;  // put on the blacklist by the server

    template <class Stream> void body(Stream& s) {
        s(id, name, gender, faction, lvl, place, line, teamKind, familyName, tequnlvl);
    }
};
