#pragma once
#include "base/value.h"

#include <cstdint>
#include <string>

// The addresses of the servers and of the files that they provide, and the data for the login.
struct ServerConfig {
    static inline std::string userID;
    static inline std::string server;
    static inline int32_t port = 0;
    static inline std::string chatServer;
    static inline int32_t chatPort = 0;
    static inline std::string time, flag;         // the time of the login and its key, by which the server checks it
    static inline std::string res;                // the address of the folder that contains "assets/"
    static inline std::string map, icon, player;  // the addresses of the folders with maps, icons and players
    static inline std::string effect = "effect";  // the folder of the visual effects, below "assets/"
    static inline int32_t isp = 0;                // the number of the game server
    static inline int32_t pid = 0;                // the operator of the chosen server
    static inline int32_t vd = 0;                 // the variant of the login
    static inline int32_t cm = 0;                 // the platform's answer whether it knows the player's real name
    static inline Value cmObj;                    // the details of that answer
    static inline bool serverErr = false;         // the connection was lost, and the player isn't back in a scene yet
    static inline int32_t connetNum = 0;          // the number of attempts to reconnect since then
    static inline Value test;              // the addresses of a test server, which replace the others; mostly null
    static inline bool isWebMode = false;  // the game loads the interface's files for web browsers
    static inline bool isJSSDK = false;    // the platform's login module is a script
};
