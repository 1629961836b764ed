#include "app/WebMain.h"

#include "animations/AnmationdataManger.h"
#include "app/developers/MobileDebugPanel.h"
#include "app/MobileMain.h"
#include "app/ScriptApp.h"
#include "base/FrameTimer.h"
#include "base/Log.h"
#include "config/AIRUtils.h"
#include "config/Bug.h"
#include "config/Config.h"
#include "config/DeviceLevel.h"
#include "config/GlobalVar.h"
#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "config/Setting.h"
#include "engine/core/OS.h"
#include "engine/io/FileStreamUrlLoader.h"
#include "features/chat/events.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "launcher/GameLoader.h"
#include "launcher/Mloading.h"
#include "launcher/MutiLoader.h"
#include "launcher/parameters.h"
#include "launcher/UIAssetLoader.h"
#include "login/AnUtil.h"
#include "login/events.h"
#include "login/GateNet.h"
#include "login/MLogin.h"
#include "login/Role.h"
#include "login/SceneLine.h"
#include "login/TamselUtil.h"
#include "platform/Analytics.h"
#include "platform/Application.h"
#include "platform/DeviceUtils.h"
#include "platform/KeyValueStore.h"
#include "screens/NewSoundControl.h"
#include "script/Script.h"
#include "session/MainSprite.h"
#include "velm/App.h"
#include "velm/PackMgr.h"
#include "velm/TipManager.h"
#include "velm/UI3D.h"
#include "velm/UILabel.h"
#include "world/map/events.h"
#include "world/map/MapData.h"
#include "world/replication/events.h"

namespace {

constexpr int32_t loginFailed = -1015;
constexpr int waitingDelay = 500;  // milliseconds without an answer before the waiting circle is shown

}  // namespace

WebMain::WebMain(MobileMain& main, Value parameters) : main_(main), parameters_(std::move(parameters)) {
    PackMgr::init();
    addEvent(Events::restGame, [this] { isResetRequested_ = true; });
    addEvent(Events::removeserveralert, [this] { reconnect_.removeAlert(); });
    addEvent(Events::enterline, [this] {
        if (net_) reconnect_.onConnectionError(0);
    });
    launcher_ = make<GameLoader>(then(&WebMain::launched));
    UI3D::wrapperMainui().addChild(launcher_);
}

WebMain::~WebMain() {
    TamselUtil::onDestroy();
    endSession();
    ConnectionManager::dispose();
    AnmationdataManger::dispose();
    Script::dispose();
}

// Tells the analytics service that the game was started, and on which device.
void WebMain::reportStart() const {
    int width = main_.window.width(), height = main_.window.height();
    std::string device = DeviceLevel::describe(width, height) + "," + Application::id + "," + DeviceUtils::getMac();
    Analytics::tell("start", Value::object({{"id", "5D31C09E6B7A4F20B8E5C17D906F3A2B"},
                                            {"name", Application::id},
                                            {"device", device},
                                            {"size", std::to_string(width) + "," + std::to_string(height)},
                                            {"channel", Application::id}}));
}

// Called when the launcher has updated the game. Shows the loading screen, and loads the pictures of the interface.
void WebMain::launched() {
    Bug::sendBug(Bug::startwebmain);
    reportStart();
    launcher_->removeSelf();
    setParameters();
    main_.measure();
    loading_ = Mloading::shared();
    loading_->setLables("正在进入...");
    loading_->setpercent(0);
    loading_->updateLayout();  // because the parameters may have changed the size of the canvas
    UI3D::wrapperMainui().addChild(loading_);
    assets_ = make<UIAssetLoader>();
    assets_->start(then(&WebMain::initMobile), loading_->then(&Mloading::setpercent));
}

// Reads the addresses of the servers from the configuration file, or from the launch parameters if there is no file. If
// a test server is configured, its addresses replace them.
void WebMain::setParameters() {
    Value file = readConfigFile("assets/config/parameters.txt");
    GetParams(file.isNull() ? parameters_ : file);
    if (!ServerConfig::test.isNull()) {
        AIRUtils::isTest = true;
        FileStreamUrlLoader::IsCache = false;
        GetParams(ServerConfig::test);
    }
    // The player's device can be switched to a test server for the resources as well.
    if (Value test = KeyValueStore::get("__test"); test.b("isTest")) {
        AIRUtils::isTest = true;
        FileStreamUrlLoader::IsCache = false;
        ServerConfig::res = test.s("res");
    }
}

// Called when the pictures of the interface are loaded. Sets the initial settings, starts the scripts and then the
// login.
void WebMain::initMobile() {
    assets_.reset();
    Log::level = 0;
    Config::platformType = OS::isIphone ? 1 : 2;
    Config::pngPathName = "png_m";
    ServerConfig::effect = "effect_simple";
    // The server sends the player's settings only after the login. Until then the music has the volume of the last
    // time.
    constexpr int32_t defaultVolume = 30;
    Value volumes = KeyValueStore::get("volumes");
    Setting::musicVolume = volumes.i("music", defaultVolume);
    Setting::soundVolume = volumes.i("sound", defaultVolume);
    Setting::level = 4;
    initApp();
    ScriptApp::start();  // before the login, because the channel's module for the login may be a script
    bool skipsLoginForm = MLogin::ReloadServer.isNull() && parameters_["userid"].truthy();
    if (skipsLoginForm) {
        MLogin::setAccount(parameters_.s("userid"));
        init();
    } else showLogin();
}

// Creates the layers of the interface, and handles the events of the device. Called again after each return to the
// login.
void WebMain::initApp() {
    App::init(parameters_);
    App::addStageEvent(Input::Background, reconnect_.then(&Reconnect::closeMusic));
    App::addStageEvent(Input::Foreground, reconnect_.then(&Reconnect::playMuscic));
    App::addStageEvent(Input::Opened, then([](const Input& input) { TamselUtil::handleOpenURL(input.text); }));
    App::addStageEvent(Input::KeyDown, then(&WebMain::keyPressed));
    if (Config::isDebug) App::addChild(make<MobileDebugPanel>(main_.engine));
    showVer();
}

// The back key leads back to the login while the player logs in, and otherwise asks whether he wants to quit the game.
void WebMain::keyPressed(const Input& input) {
    bool isLoggingIn = net_ && !role_ && !session_;
    bool cancelsLogin = isLoggingIn && (input.key == Key::Back || input.key == Key::Escape);
    if (cancelsLogin) SendEvent(Events::restGame);
    else if (input.key == Key::Back) TamselUtil::logout();
}

void WebMain::showLogin() {
    UrlManager::init();
    UI3D::wrapperMainui().addChild(loading_);  // as the background until the login's own picture is loaded
    login_ = make<MLogin>(then(&WebMain::init), then(&WebMain::reload));
    App::getBottom().addChild(login_);
    if (!MLogin::ReloadServer.isNull()) login_->doLogin(std::exchange(MLogin::ReloadServer, {}));
}

// Shows the versions of the game in a corner until the player enters it.
void WebMain::showVer() {
    version_ = make<UILabel>();
    version_->text(launcher_->verStr);
    version_->size(20);
    version_->color(0xFFFFFF);
    version_->left(6);
    version_->top(2);
    version_->mouseEnabled = false;
    App::addChild(version_);
}

// Called when the player chooses a server with other files. Starts the launcher again, which loads them.
void WebMain::reload() {
    isDataLoaded_ = false;
    data_.reset();  // it may still be loading
    login_.reset();
    App::dispose();
    UI3D::wrapperMainui().addChild(launcher_);
    launcher_->reload();
}

// Called when the account and the server are chosen. Connects to the server, and loads the game's data meanwhile.
void WebMain::init() {
    UrlManager::init();
    if (login_) {
        login_->removeSelf();
        login_.reset();
    }
    UI3D::wrapperMainui().addChild(loading_);
    loading_->updateLayout();
    net_ = make<GateNet>();
    net_->connected.add(then(&WebMain::onConnected));
    net_->connectError.add(reconnect_.then(&Reconnect::onConnectionError));
    net_->retRoleList.add(then(&WebMain::onRetRoleList));
    net_->lineList.add(then([this] { net_->enterLine(SceneLine::getInstance().getEnterLine()); }));
    net_->lineSelected.add(then([this](int32_t result) {
        if (session_ && !result) SendEvent(Events::connectchat);
    }));
    net_->roleSelected.add(then(&WebMain::enterGame));
    ConnectionManager::setManager(net_);
    connect();
    if (isDataLoaded_) dataLoaded();
    else loadData();
}

void WebMain::loadData() {
    data_ = make<MutiLoader>();
    Callback progress = then([this](int percent) {
        loading_->setLables("正在加载,请稍候... " + std::to_string(percent) + "%");
        loading_->setpercent(percent);
    });
    progress(0);
    data_->start(then(&WebMain::dataLoaded), progress);
}

void WebMain::dataLoaded() {
    isDataLoaded_ = true;
    data_.reset();
    loading_->setLables("正在解压资源...");
    loading_->setpercent(100);
    doOnce(waitingDelay, [this] {
        if (net_ && !isLogined_) reconnect_.showWaiting();
    });
    showRoles();
}

void WebMain::connect() { net_->connect(ServerConfig::server, ServerConfig::port); }

void WebMain::onConnected() {
    net_->login(ServerConfig::userID, ServerConfig::flag, ServerConfig::time, ServerConfig::isp, ServerConfig::vd);
}

// The server has sent the account's characters. After a lost connection the session still exists, and the client
// selects the same character again by itself.
void WebMain::onRetRoleList() {
    constexpr int32_t sameRole = -1;
    if (session_) return net_->selectRole(sameRole);
    reconnect_.removeAlert();
    isLogined_ = true;
    showRoles();
}

// Shows the characters for selection. Called after the login and after loading the data, and does nothing until both
// are done.
void WebMain::showRoles() {
    if (!isLogined_ || !isDataLoaded_ || role_ || session_) return;
    role_ = make<Role>(*net_);
    App::getBottom().addChild(role_);
}

// Called when the server has accepted the chosen character. Creates the session with the player's data.
void WebMain::enterGame() {
    if (role_) {
        role_->removeSelf();
        role_.reset();
    }
    loading_->removeSelf();
    version_->removeSelf();
    NewSoundControl::getInstance().closeAll();
    session_ = std::make_unique<Session>();
    if (!AnUtil::parsePlayerData(net_->getSelectedRole())) {
        session_.reset();
        return net_->connectError.send(loginFailed);
    }
    Bug::isSendBUG = myself().lvl <= 1;
    session<UserData>().line = net_->getSelectedLine();
    session<MapData>().currPoint = {myself().px, myself().py};
    session<MainSprite>();
    SendEvent(Events::playerhpmpchange);  // shows the warning for low life if the player had left with little
    App::tip->setDataOBJ(ErrorUtil::langs);
    TamselUtil::setRoleData();
    TamselUtil::getTalkLevel(myself().lvl);
    Analytics::tell(
        "login", Value::object({{"level", myself().lvl}, {"name", myself().nickname}, {"server", ServerConfig::isp}}));
}

bool WebMain::continueSessionStart() {
    auto* screen = session_ ? session_->find<MainSprite>() : nullptr;
    return screen && screen->startOn();
}

void WebMain::resetIfRequested() {
    if (!isResetRequested_) return;
    isResetRequested_ = false;
    disposeGame();
}

// Closes the screens first, because they may still use objects of the session in their destructors.
void WebMain::endSession() {
    App::dispose();
    buryDead();
    session_.reset();
    FrameTimerManager::dispose();
    NewSoundControl::getInstance().closeAll();
}

// Ends the session and returns to the login, or to the selection of characters if the player has asked for that.
void WebMain::disposeGame() {
    reconnect_.reset();
    isLogined_ = false;
    login_.reset();
    role_.reset();
    endSession();
    ConnectionManager::dispose();
    net_.reset();
    UI3D::dispose();
    AnmationdataManger::dispose();
    main_.engine.dispose();
    buryDead();
    UI3D::initRoot(main_.engine.newui2, main_.window);
    initApp();
    bool returnsToRoles = std::exchange(GlobalVar::returnRole, false);
    if (returnsToRoles) return init();
    // If the player returns to the list of servers, the server that he had chosen stays set.
    if (!GlobalVar::returnXuanFu) setParameters();
    showLogin();
}
