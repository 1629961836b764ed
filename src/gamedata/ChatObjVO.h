#pragma once
#include <cstdint>
#include <string>
#include <vector>

// A message in the chat.
struct ChatObjVO {
    // The number of a channel is also the index of its tab in the chat window.
    enum Channel { System, World, Guild, Team, Near, Private, Camp, AllCamps };
    // An item that the sender shows in his message.
    struct Flaunt {
        int32_t id = 0;  // the item's id at the chat server; 0 until the message was sent
        int32_t cid = 0;
        std::string state;  // the item's properties, as PropsVO::toString() returns them
    };
    // True for the text of a player, which is plain text. The texts of the game itself contain markup.
    bool isSpoken() const { return !sendName.empty() && !severType && !hongbao; }
    // Whether `type` is one of the channels above. Scripts can show messages with other numbers, but neither the chat
    // window nor the server knows such channels.
    bool hasChannel() const { return type >= System && type <= AllCamps; }

    int32_t type = System;  // the Channel
    std::string cont;       // the text
    int64_t id = 0;         // the sender
    std::string sendName;
    int32_t sex = 0, sendSex = 0, faction = 0, lvl = 0, vip = 0;
    std::string otherName;  // the receiver of a private message
    int32_t otherSex = 0;

    bool center = false;      // the text is centred
    bool hongbao = false;     // the message announces a red packet (a gift of money for several players)
    bool isisFlaunt = false;  // the message shows items
    std::vector<Flaunt> Flauntarr;
    int32_t zhenIndex = 0;  // in the channels of camps: the sender's camp, from 0
    int32_t severType = 0;  // 1 for a message of the game itself

    // Sets the sender's level and VIP level, which the server sends as a single number.
    void flag(int32_t both) {
        lvl = both / 1000;
        vip = both % 1000 / 10;
    }
};
