#pragma once
#include <cstdint>
#include <string>
#include <vector>

// A line of the chat.
struct ChatObjVO {
    // The number of a channel is also that of its tab in the window of the chat.
    enum Channel { System, World, Guild, Team, Near, Private, Camp, AllCamps };
    // An item that is shown in it.
    struct Flaunt {
        int32_t id = 0;  // by which the chat's server knows it; 0 until it was sent
        int32_t cid = 0;
        std::string state;  // see PropsVO::toString
    };
    // What a player said is plain text; what the game says is markup.
    bool isSpoken() const { return !sendName.empty() && !severType && !hongbao; }
    // Packages know channels of their own, which no tab shows and no server takes.
    bool hasChannel() const { return type >= System && type <= AllCamps; }

    int32_t type = System;
    std::string cont;
    int64_t id = 0;  // who said it
    std::string sendName;
    int32_t sex = 0, sendSex = 0, faction = 0, lvl = 0, vip = 0;
    std::string otherName;  // to whom, in private
    int32_t otherSex = 0;

    bool center = false, hongbao = false;
    bool isisFlaunt = false;  // shows items
    std::vector<Flaunt> Flauntarr;
    int32_t zhenIndex = 0, severType = 0;  // of camps

    // Servers send the sender's level and VIP as one number.
    void flag(int32_t both) {
        lvl = both / 1000;
        vip = both % 1000 / 10;
    }
};
