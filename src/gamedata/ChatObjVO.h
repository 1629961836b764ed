#pragma once
#include <cstdint>
#include <string>
#include <vector>

// A line of the chat.
struct ChatObjVO {
    struct Flaunt {
        std::string cid, state;  // see PropsVO::toString
    };

    int32_t type = 0;  // channel
    std::string cont;
    int64_t id = 0;  // who said it
    std::string sendName;
    int32_t sex = 0, sendSex = 0, faction = 0, lvl = 0, vip = 0;
    int64_t otherId = 0;  // to whom, in private
    std::string otherName;
    int32_t otherSex = 0;

    bool center = false, hasface = true, hongbao = false;
    bool isRecord = false;  // spoken: its seconds and address
    double recordTime = 0;
    std::string recordUrl;
    bool isisFlaunt = false, needFlaunt = true;  // shows items
    std::vector<Flaunt> Flauntarr;
    int32_t zhenIndex = 0, severType = 0;  // of camps

    // Servers send the sender's level and VIP as one number.
    void flag(int32_t both) { lvl = both / 1000, vip = both % 1000 / 10; }
};
