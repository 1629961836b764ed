#pragma once
#include <cstdint>
#include <string>
#include <vector>

// The chat has a server of its own. Heads of what players say carry more than the result: who speaks as the third and
// fourth number, and his level, VIP level and line together as the fifth.

struct ChatEnterGame {  // 400001
    int64_t id;
    int32_t lvl, sceneId;
    int16_t px, py;
    int32_t gender, faction;
    std::string nickname, reserved, familyName;
};
struct ChatLevel {  // 400007
    int32_t kind;   // always 1
    int32_t lvl, tequanLvl;
};

struct Spoken {  // 901001 and those of the other channels
    int32_t faction, sex;
    std::string sendName, cont;
};
struct Whispered {  // 901005
    int32_t faction, sex;
    std::string sendName, otherName, cont;
};

struct CampSpeech {  // 100966
    int32_t scope;   // 0 all camps, 1 the own one
    std::string cont;
};
struct CampSpoken {  // 500966
    int32_t scope;
    int64_t id;
    int32_t sex, vip, lvl;
    std::string sendName, cont;
};

// Items that are shown: the text has their names in brackets.
struct ShownItem {
    int32_t cid;
    std::string state;
};
struct FlauntSpeech {  // 402001
    int32_t command;   // of the channel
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
    int32_t id, cid;
};
struct FlauntSpoken {  // 902001
    int32_t reply;     // of the channel
    int32_t otherFaction, otherSex;
    std::string otherName;
    int32_t faction, sex;
    std::string sendName, cont;
    std::vector<ShownItemId> items;

    template <class Stream> void body(Stream& s) {
        s(reply);
        if (reply == 901005) s(otherFaction, otherSex, otherName);
        s(faction, sex, sendName, cont, items);
    }
};

struct RedPacketSent {  // 800251
    int32_t type, value;
    std::string name;
    int32_t id;
};
struct RedPacketOpened {  // 800253
    int32_t type, value;
    std::string name, name1;  // whose it was, and who opened it
};
