#pragma once
#include <cstdint>
#include <string>
#include <vector>

class Value;

// Switches of display and edition. Launch parameters of the same name overrule them.
struct Config {
    static inline int32_t GAME_FPS = 60;
    static inline int32_t MOVIE_INTERVAL = 100;  // milliseconds a frame of a clip
    static inline std::string resPath;           // the resource root and "assets/"
    static inline std::string pngPathName = "png";
    static inline std::string uiPath;  // a layout pack to load in place of the usual one
    static inline bool tipFollowMove = false;
    static inline bool touchScrollEnable = true;
    static inline bool mouseWheelEnable = true;
    static inline int32_t platformType = 0;   // 1 iPhone, 2 all others
    static inline bool isJingJianBan = true;  // the slim edition
    static inline bool isVostra = false;
    static inline bool isDebug = false;         // tools for developers, also those that could do harm: debug=1
    static inline bool isDebugNetwork = false;  // other machines may see the files that they show: debugNetwork=1
    static inline std::vector<std::string> invokeArguments;  // of this start, for the channel's module

    // Takes over each launch parameter that is named like one of these.
    static void apply(const Value& launchParameters);
};

struct URLConfig {
    static inline bool chatFace = true;
};

struct AgentConfig {
    static inline int32_t banben = 0;  // 1: names show the platform firm's VIP badges
};
