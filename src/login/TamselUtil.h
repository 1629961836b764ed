#pragma once
#include "base/listeners.h"
#include "base/value.h"

// The channel that sells the game, as the rest of the game sees it: its account login and its pages, and the web
// services around the login.
struct TamselUtil {
    // Starts the channel's module, and with it the login of an account. False when the game came without one.
    // Type 1 logs in through a messaging app, which has an id of its own for the game.
    static bool init(int32_t type = 0);
    static bool hasChannel();

    // What the login screen hears: a list of servers, null when none could be had; and whether it has to wait.
    static inline Listeners r_serverlist;
    static inline Listeners showloging, hideloging;

    static void getServerListFromeWeb();
    // Tells the web server that the account enters this game server; 0 when none was chosen.
    static void sendLogin(int32_t server);

    // Tells the channel who plays: when he enters, and at each new level.
    static void setRoleData();

    // Asks whether the account may chat, at this level of its character.
    static void getTalkLevel(int32_t level, const std::string& cause = "enter");
    static inline bool canTalk = false;
    static inline std::string talkUrl, lastUpdate;  // the last question, and what it was asked for

    // Leaves the game for the login screen, and the account with it where there is a module to log out from.
    static void backToLogin();
    static void logout();  // asks the player whether to quit
    static void openClient();
    static void openCM();
    static void openTiWen();
    static void SuperVip(int32_t vip, int32_t recharged);

    // What happens to the program.
    static void onResume();
    static void onPause();
    static void onDestroy();
    static void handleOpenURL(const std::string& url, const Value& source = nullptr, const Value& annotation = nullptr);

    // A notice over everything, with a button that closes it.
    static void err(const std::string& text);
};
