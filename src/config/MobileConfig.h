#pragma once
#include "base/value.h"

#include <cstdint>
#include <string>

// Returns the JSON object in a configuration file. If there is a valid downloaded copy of the file, that is used, and
// otherwise the file that was installed with the game. Null when both are missing or invalid.
Value readConfigFile(const std::string& path);

// The content of "assets/config/config.txt": the operator of this build, its ids at other services, and the addresses
// of the web services.
struct MobileConfig {
    // Reads the file. Throws an error with a text for the player when neither the file nor the launch parameters
    // contain the addresses of the servers.
    static void load(const Value& launchParameters);
    // Replaces the operator, the application id and the addresses by those in the launch parameters, if there are any.
    static void INIT(const Value& launchParameters);

    static inline Value config = Value::object();
    static inline int32_t basePid = 0;  // the operator's number in the file, even if a launch parameter replaces it
    // True for the operator 33, whose players also see the servers of another operator.
    static bool needloaderOther() { return basePid == 33; }

    static std::string appid() { return config.s("appid"); }
    static std::string sdkKey() { return config.s("appkey"); }
    static std::string gameId() { return config.s("gameid"); }
    static std::string cpId() { return config.s("cpid"); }
    static std::string trackKey() { return config.s("trackkey"); }
    static std::string promoteAccount() { return config.s("promoteaccount"); }
    static std::string promoteId() { return config.s("promoteid"); }
    static std::string deAppid() { return config.s("deappid"); }
    static std::string channel();
    static std::string version();
    // True on a computer, where the player can resize the window and use the keyboard. The launch parameter phone=1
    // makes the game behave as on a phone.
    static inline bool resize = true;

    // The platform's login module sets these while the game runs.
    // The button of the customer service: 1 shows it at the login, and any number above 0 in the game.
    static inline int32_t cf = 0;
    static inline int32_t cnum = 0;      // the number of unread messages from the customer service
    static inline int32_t svip = 0;      // above 0 for players with the platform's "super VIP" service
    static inline bool ischeck = false;  // the account is bound to a phone number
};
