#pragma once
#include "dengluUI.h"

class GonggaoView;
class ServerList;

// The login screen. The player logs in to his account and then chooses a server. The account belongs to the platform
// that distributes the game, the channel. Without a channel the player only types its name.
class MLogin : public dengluUI {
public:
    // `complete` is called when the player has chosen an account and a server, and ServerConfig contains them. `reload`
    // is called instead if the server needs other files of the game. When these have been loaded, doLogin() has to be
    // called with `ReloadServer`.
    MLogin(Callback complete, Callback reload);
    void updateLayout() override;

    // Enters this server, which is an entry of the list of servers.
    void doLogin(const Value& server);

    // Sets the account with which the player logs in. It is stored, and the login screen proposes it the next time.
    static void setAccount(const std::string& account);

    static inline Value ReloadServer;

private:
    void begin();
    void showLogo();
    void initTamsel();
    void typedLogin();
    void askServers();
    bool takeAccount();

    void serversCame(const Value& servers);
    void cheakEventData(const Value& servers);
    void openServers();
    void setServerData(const Value& server);
    void setlogindata(const Value& server);
    void showClient();
    void changeDomain(const Value& server);
    void changeTestMode(bool isTest);

    // The last list of servers. It is used again when the player returns from his characters to the choice of the
    // server.
    static inline Value ServerListData;

    Callback complete_, reload_;
    Value selectData_;  // the chosen server
    std::shared_ptr<GonggaoView> notices_;
    std::shared_ptr<ServerList> servers_;
};
