#pragma once
#include "base/value.h"

#include <cstdint>
#include <string>

// Where the servers and the resources are, and who logs in there.
struct ServerConfig {
    static inline std::string userID;
    static inline std::string server;
    static inline int32_t port = 0;
    static inline std::string chatServer;
    static inline int32_t chatPort = 0;
    static inline std::string time, flag;  // stamp and key of the login
    static inline std::string res;         // every asset's address is this and a path that begins "assets/"
    static inline std::string map, icon, player;
    static inline std::string effect = "effect";
    static inline int32_t isp = 0;  // number of the game server
    static inline int32_t pid = 0;  // operator of the chosen server
    static inline int32_t vd = 0;   // variant of the login
    static inline int32_t cm = 0;   // what the channel says of the player's real name
    static inline Value cmObj;
    static inline bool serverErr = false;  // the connection was lost and the scene has not been entered again
    static inline int32_t connetNum = 0;   // how often the client has tried to come back since it was last in a scene
    static inline Value test;              // parameters of a test server, when the version service names one
    static inline bool isWebMode = false, isJSSDK = false;
};
