#pragma once
#include <cstdint>
#include <string>
#include <vector>

class Value;

// Settings of the display and of the game's edition. Most can be set by a launch parameter with the same name.
struct Config {
    static inline int32_t GAME_FPS = 60;
    static inline int32_t MOVIE_INTERVAL = 100;  // how many milliseconds each frame of an animated clip is shown
    static inline std::string resPath;           // the address of the server's folder "assets/"
    static inline std::string pngPathName = "png";
    static inline std::string uiPath;  // the address of a file with layouts that replace the built-in ones
    static inline bool tipFollowMove = false;
    static inline bool touchScrollEnable = true;
    static inline bool mouseWheelEnable = true;
    static inline int32_t platformType = 0;   // 1 on an iPhone, 2 on all other devices
    static inline bool isJingJianBan = true;  // the simplified edition of the game
    static inline bool isVostra = false;      // another edition. The phone game turns it on at its start
    static inline bool isDebug = false;       // enables the developers' tools. Set by the launch parameter debug=1
    // Lets other computers open the web pages of the developers' tools. Set by the launch parameter debugNetwork=1.
    static inline bool isDebugNetwork = false;
    static inline std::vector<std::string> invokeArguments;  // the command line, for the platform's login module

    // Sets the fields from the launch parameters.
    static void apply(const Value& launchParameters);
};

struct URLConfig {
    static inline bool chatFace = true;
};

struct AgentConfig {
    static inline int32_t banben = 0;  // 1 shows the VIP badges of the platform's operator beside the players' names
};
