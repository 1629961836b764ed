#pragma once
#include "base/listeners.h"
#include "base/value.h"

// Gives the rest of the game access to the channel, the company that distributes the game: to its login, its pages and
// its customer service. It also uses the web services that the login needs, such as the list of servers.
struct TamselUtil {
    // Starts the channel's module, in which the player logs in to his account. Returns false if there is no module.
    // With the type 1 he logs in by a messaging app, for which the game has another id.
    static bool init(int32_t type = 0);
    static bool hasChannel();

    // Events for the login screen. `r_serverlist` has the list of servers, or null if it couldn't be loaded. The others
    // say that the sign for waiting has to be shown or hidden.
    static inline Listeners r_serverlist;
    static inline Listeners showloging, hideloging;

    // Loads the list of servers. `r_serverlist` tells the result.
    static void getServerListFromeWeb();
    // Reports to the web service that the account enters this game server. 0 stands for the server of the parameters.
    static void sendLogin(int32_t server);

    // Tells the channel which character is in the game, and his level. Has to be called again at each new level.
    static void setRoleData();

    // Asks the web service whether the account may use the chat. The answer can depend on the character's level.
    // `cause` says why it is asked.
    static void getTalkLevel(int32_t level, const std::string& cause = "enter");
    static inline bool canTalk = false;
    static inline std::string talkUrl, lastUpdate;  // the address and the cause of the last request, for scripts

    // Logs the player out of his account and returns to the login screen.
    static void backToLogin();
    static void logout();      // asks the player whether he wants to leave the game
    static void openClient();  // opens the customer service
    static void openCM();      // opens the page on which the player gives his real name
    static void openTiWen();   // opens the page for questions to the operator
    // Opens the page of the "super VIP" service. `recharged` is how much the player has paid so far.
    static void SuperVip(int32_t vip, int32_t recharged);

    // Tell the channel's module what happens to the program: it comes to the foreground, goes to the background, ends,
    // or was opened by a link.
    static void onResume();
    static void onPause();
    static void onDestroy();
    static void handleOpenURL(const std::string& url, const Value& source = nullptr, const Value& annotation = nullptr);

    // Shows a message above all windows, with a button that closes it.
    static void err(const std::string& text);
};
