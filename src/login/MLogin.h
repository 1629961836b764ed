#pragma once
#include "dengluUI.h"

class GonggaoView;
class ServerList;

// The login screen. Three ways lead through it: an account of the channel, a typed one, and back from the characters to
// the choice of the server.
class MLogin : public dengluUI {
public:
    // `complete` when an account and a server are chosen and ServerConfig knows them. `reload` when the server's files
    // must be loaded before: doLogin() goes on with ReloadServer after that.
    MLogin(Callback complete, Callback reload);
    void updateLayout() override;

    void doLogin(const Value& server);

    // Who plays from now on. The form knows him when he is back, however he has come in.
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
    void changeTestMode(bool on);

    static inline Value ServerListData;  // for who comes back from the characters

    Callback complete_, reload_;
    Value selectData_;
    std::shared_ptr<GonggaoView> notices_;
    std::shared_ptr<ServerList> servers_;
};
