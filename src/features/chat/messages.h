#pragma once
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

// The chat has a server of its own. Heads of what players say carry more than the result: who speaks as the third and
// fourth number, and his level, VIP level and line together as the fifth.

struct ChatEnterGame {
    int64_t id = 0;
    int32_t lvl = 0, sceneId = 0;
    int16_t px = 0, py = 0;
    int32_t gender = 0, faction = 0;
    std::string nickname, reserved, familyName;
};
inline constexpr Command<void(ChatEnterGame)> joinChat{400001};

struct ChatLevel {
    int32_t kind = 0;  // always 1
    int32_t lvl = 0, tequanLvl = 0;
};
inline constexpr Command<void(ChatLevel)> tellChatLevel{400007};

struct Spoken {
    int32_t faction = 0, sex = 0;
    std::string sendName, cont;
};
struct Whispered {
    int32_t faction = 0, sex = 0;
    std::string sendName, otherName, cont;
};
// One command for each channel. What is said comes to all who hear the channel, as the answer to the speaker's command.
inline constexpr Command<Spoken(std::string text)> sayToWorld{401001}, sayToGuild{401003}, sayToTeam{401004},
    sayNearby{401007};
inline constexpr Command<Whispered(std::string name, std::string text)> sayPrivately{401005};
inline constexpr Command<Spoken(std::string text)> sayToCamp{401006};  // only heard: speakInCamp is sent in its place

struct CampSpeech {
    int32_t scope = 0;  // 0 all camps, 1 the own one
    std::string cont;
};
struct CampSpoken {
    int32_t scope = 0;
    int64_t id = 0;
    int32_t sex = 0, vip = 0, lvl = 0;
    std::string sendName, cont;
};
inline constexpr Command<CampSpoken(CampSpeech)> speakInCamp{100966};

// Items that are shown: the text has their names in brackets.
struct ShownItem {
    int32_t cid = 0;
    std::string state;
};
inline constexpr Command<ShownItem(int32_t id)> askShownItem{402002};

struct FlauntSpeech {
    int32_t command = 0;  // of the channel
    std::string otherName;
    std::string cont;
    std::vector<ShownItem> items;

    template <class Stream> void body(Stream& s) {
        s(command);
        if (command == sayPrivately.id) s(otherName);
        s(cont, items);
    }
};
struct ShownItemId {
    int32_t id = 0, cid = 0;
};
struct FlauntSpoken {
    int32_t reply = 0;  // of the channel
    int32_t otherFaction = 0, otherSex = 0;
    std::string otherName;
    int32_t faction = 0, sex = 0;
    std::string sendName, cont;
    std::vector<ShownItemId> items;

    template <class Stream> void body(Stream& s) {
        s(reply);
        if (reply == wire::answerTo(sayPrivately)) s(otherFaction, otherSex, otherName);
        s(faction, sex, sendName, cont, items);
    }
};
inline constexpr Command<FlauntSpoken(FlauntSpeech)> showItems{402001};

struct RedPacketSent {
    int32_t type = 0, value = 0;
    std::string name;
    int32_t id = 0;
};
inline constexpr Push<void(RedPacketSent)> guildPacketGiven{800251};

struct RedPacketOpened {
    int32_t type = 0, value = 0;
    std::string name, name1;  // whose it was, and who opened it
};
inline constexpr Push<void(RedPacketOpened)> guildPacketTaken{800253};

inline constexpr Command<void(int32_t scene)> tellChatScene{400004};
inline constexpr Command<void(std::string leader)> tellChatTeam{400005};
inline constexpr Command<void(std::string guild)> tellChatGuild{400006};
inline constexpr Command<void(std::string ownName)> tellChatName{400008};
inline constexpr Push<void(std::string name)> outdoneInVilla{800249};
inline constexpr Push<void(int32_t kind, int32_t isTaken, std::string name, int32_t npc)> rareDropCame{801701};
inline constexpr Push<void()> speechRefused{901000};
inline constexpr Push<void()> unusedSpeech{901002};  // the client has no channel for it
inline constexpr Incoming chatNoticeCame{950001};    // its body has several forms
