#pragma once
#include "base/value.h"

#include <cstdint>
#include <string>

// The object in a configuration file: of its copy in storage, or else of the package's. Null when neither is sound.
Value readConfigFile(const std::string& path);

// "assets/config/config.txt": which build this is and where its web services are.
struct MobileConfig {
    // Throws a sentence for the player when neither the file nor the launch parameters say where the servers are.
    static void load(const Value& launchParameters);
    // The launch parameters may name another operator, application, resource root and web server.
    static void INIT(const Value& launchParameters);

    static inline Value config = Value::object();
    static inline int32_t basePid = 0;  // operator as the file says, whatever is set later
    // Operator 33 also shows the servers of operator 9.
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
    // A window may be resized and has keys, a phone has neither. The launch parameter phone=1 makes a phone of it.
    static inline bool resize = true;

    // What the channel reports while the game runs.
    static inline int32_t cf = 0;    // the button of the customer service: 1 at login, more than 0 in the game
    static inline int32_t cnum = 0;  // its messages that wait
    static inline int32_t svip = 0;
    static inline bool ischeck = false;
};
