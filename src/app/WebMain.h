#pragma once
#include "app/Reconnect.h"
#include "base/value.h"

class GameLoader;
class GateNet;
struct Input;
class MLogin;
class MobileMain;
class Mloading;
struct MutiLoader;
class Role;
class Session;
class UIAssetLoader;
class UILabel;

// Leads the player from the program's start through the login into the game, and back to the login. Owns the screens
// before the game, the connection and the session.
class WebMain : public Owner {
public:
    WebMain(MobileMain& main, Value launchParameters);
    ~WebMain() override;

    // Creating the session's objects takes several frames. Does a part of this work, and returns true as long as the
    // session isn't complete. Until then no messages or timers may be handled.
    bool continueSessionStart();
    // Returns to the login if that was requested. Called at the end of each frame, because objects of the session can't
    // be deleted while their own code runs.
    void resetIfRequested();

private:
    friend class Reconnect;

    void launched();
    void reportStart() const;
    void setParameters();
    void initMobile();
    void initApp();
    void keyPressed(const Input& input);
    void showLogin();
    void showVer();
    void reload();

    void init();
    void loadData();
    void dataLoaded();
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
    std::shared_ptr<GateNet> net_;      // the connection to the game server, from the login to the logout
    std::shared_ptr<MutiLoader> data_;  // loads the game's data while the player logs in
    std::shared_ptr<Role> role_;
    std::unique_ptr<Session> session_;
    Reconnect reconnect_{*this};
    bool isDataLoaded_ = false, isLogined_ = false, isResetRequested_ = false;
};
