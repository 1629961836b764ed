#pragma once
#include "app/Reconnect.h"
#include "base/value.h"

class GameLoader;
class GateNet;
class MLogin;
class MobileMain;
class Mloading;
struct MutiLoader;
class Role;
class Session;
class UIAssetLoader;
class UILabel;

// Leads the player from the start through the login into the game, and back again.
class WebMain : public Owner {
public:
    WebMain(MobileMain& main, Value launchParameters);
    ~WebMain() override;

    // The session's start takes a few frames. True in those: nothing else may run then.
    bool startOn();
    // After each frame: what ends the session waits until nothing of it runs any more.
    void settle();

private:
    friend class Reconnect;

    void launched();
    void setParameters();
    void initMobile();
    void initApp();
    void showLogin();
    void showVer();
    void reload();

    void init();
    void loadData();
    void dataCame();
    void connect();
    void onConnected();
    void onRetRoleList();
    void showRoles();
    void enterGame();
    void endSession();
    void disposeGame();

    MobileMain& main_;
    const Value parameters_;
    std::shared_ptr<Mloading> loading_;
    std::shared_ptr<UILabel> version_;
    std::shared_ptr<GameLoader> launcher_;
    std::shared_ptr<UIAssetLoader> assets_;
    std::shared_ptr<MLogin> login_;
    std::shared_ptr<GateNet> net_;      // from login to logout
    std::shared_ptr<MutiLoader> data_;  // loaded beside the login
    std::shared_ptr<Role> role_;
    std::unique_ptr<Session> session_;
    Reconnect reconnect_{*this};
    bool isDataLoaded_ = false, isLogined_ = false, isResetAsked_ = false;
};
