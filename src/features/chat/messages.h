#pragma once
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

// Most messages of the chat go to a server of their own. When a player has said something, the head of the message has
// more than the result. The third and fourth number are the id of the speaker. The fifth one is made of his level, his
// VIP level and his line, see ownStamp().

// Tells the chat server who the player is and where he stands.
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

struct Spoken {  // what a player has said on a channel
    int32_t faction = 0, sex = 0;
    std::string sendName, cont;
};
struct Whispered {                 // a private message
    int32_t faction = 0, sex = 0;  // of the sender
    std::string sendName, otherName, cont;
};
// There is one command for each channel. The server sends the answer not only to the speaker, but to all players who
// hear the channel.
inline constexpr Command<Spoken(std::string text)> sayToWorld{401001}, sayToGuild{401003}, sayToTeam{401004},
    sayNearby{401007};
inline constexpr Command<Whispered(std::string name, std::string text)> sayPrivately{401005};
inline constexpr Command<Spoken(std::string text)> sayToCamp{401006};  // never sent: speakInCamp takes its place

struct CampSpeech {
    int32_t scope = 0;  // 0: all camps hear it; 1: only the player's own camp
    std::string cont;
};
struct CampSpoken {
    int32_t scope = 0;
    int64_t id = 0;
    int32_t sex = 0, vip = 0, lvl = 0;
    std::string sendName, cont;
};
inline constexpr Command<CampSpoken(CampSpeech)> speakInCamp{100966};

// Players can show items in a message. In its text each of them is a name in brackets: "[金创药]".
struct ShownItem {
    int32_t cid = 0;
    std::string state;  // the properties of the item, as PropsVO::toString() returns them
};
inline constexpr Command<ShownItem(int32_t id)> askShownItem{402002};

struct FlauntSpeech {
    int32_t command = 0;    // the command of the channel, such as sayToWorld
    std::string otherName;  // the receiver of a private message
    std::string cont;
    std::vector<ShownItem> items;

    template <class Stream> void body(Stream& s) {
        s(command);
        if (command == sayPrivately.id) s(otherName);
        s(cont, items);
    }
};
struct ShownItemId {
    int32_t id = 0, cid = 0;  // `id`: of this item at the chat server; askShownItem returns its properties
};
struct FlauntSpoken {
    int32_t reply = 0;  // the number of the answer to the channel's command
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

// A member has given a red packet to the guild.
struct RedPacketSent {
    int32_t type = 0, value = 0;  // `value`: how many ingots are in it
    std::string name;             // the giver
    int32_t id = 0;
};
inline constexpr Push<void(RedPacketSent)> guildPacketGiven{800251};

// A member has taken a share of a red packet.
struct RedPacketOpened {
    int32_t type = 0, value = 0;  // `value`: how many ingots he got
    std::string name, name1;      // the giver of the packet, and the member who has opened it
};
inline constexpr Push<void(RedPacketOpened)> guildPacketTaken{800253};

inline constexpr Command<void(int32_t scene)> tellChatScene{400004};
inline constexpr Command<void(std::string leader)> tellChatTeam{400005};
inline constexpr Command<void(std::string guild)> tellChatGuild{400006};
inline constexpr Command<void(std::string ownName)> tellChatName{400008};
inline constexpr Push<void(std::string name)> outdoneInVilla{800249};
inline constexpr Push<void(int32_t kind, int32_t isTaken, std::string name, int32_t npc)> rareDropCame{801701};
inline constexpr Push<void()> speechRefused{901000};
inline constexpr Push<void()> unusedSpeech{901002};  // the client has no channel for this message
inline constexpr Incoming chatNoticeCame{950001};    // the body depends on the notice, see ChatControl::showNotice()
