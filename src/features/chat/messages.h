#pragma once
#include <cstdint>
#include <string>
#include <vector>

// The chat has a server of its own. Heads of what players say carry more than the result: who speaks as the third and
// fourth number, and his level, VIP level and line together as the fifth.

struct ChatEnterGame {  // 400001
    int64_t id = 0;
    int32_t lvl = 0, sceneId = 0;
    int16_t px = 0, py = 0;
    int32_t gender = 0, faction = 0;
    std::string nickname, reserved, familyName;
};
struct ChatLevel {     // 400007
    int32_t kind = 0;  // always 1
    int32_t lvl = 0, tequanLvl = 0;
};

struct Spoken {  // 901001 and those of the other channels
    int32_t faction = 0, sex = 0;
    std::string sendName, cont;
};
struct Whispered {  // 901005
    int32_t faction = 0, sex = 0;
    std::string sendName, otherName, cont;
};

struct CampSpeech {     // 100966
    int32_t scope = 0;  // 0 all camps, 1 the own one
    std::string cont;
};
struct CampSpoken {  // 500966
    int32_t scope = 0;
    int64_t id = 0;
    int32_t sex = 0, vip = 0, lvl = 0;
    std::string sendName, cont;
};

// Items that are shown: the text has their names in brackets.
struct ShownItem {
    int32_t cid = 0;
    std::string state;
};
struct FlauntSpeech {     // 402001
    int32_t command = 0;  // of the channel
    std::string otherName;
    std::string cont;
    std::vector<ShownItem> items;

    template <class Stream> void body(Stream& s) {
        s(command);
        if (command == 401005) s(otherName);
        s(cont, items);
    }
};
struct ShownItemId {
    int32_t id = 0, cid = 0;
};
struct FlauntSpoken {   // 902001
    int32_t reply = 0;  // of the channel
    int32_t otherFaction = 0, otherSex = 0;
    std::string otherName;
    int32_t faction = 0, sex = 0;
    std::string sendName, cont;
    std::vector<ShownItemId> items;

    template <class Stream> void body(Stream& s) {
        s(reply);
        if (reply == 901005) s(otherFaction, otherSex, otherName);
        s(faction, sex, sendName, cont, items);
    }
};

struct RedPacketSent {  // 800251
    int32_t type = 0, value = 0;
    std::string name;
    int32_t id = 0;
};
struct RedPacketOpened {  // 800253
    int32_t type = 0, value = 0;
    std::string name, name1;  // whose it was, and who opened it
};
