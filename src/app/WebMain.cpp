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
constexpr int unseen = 500;  // milliseconds that nobody takes for waiting

}  // namespace

WebMain::WebMain(MobileMain& main, Value parameters) : main_(main), parameters_(std::move(parameters)) {
    PackMgr::init();
    addEvent(Events::restGame, [this] { isResetAsked_ = true; });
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

void WebMain::launched() {
    Bug::sendBug(Bug::startwebmain);
    std::string size = std::to_string(main_.window.width()) + "," + std::to_string(main_.window.height());
    Analytics::tell("start",
                    Value::object({{"id", "5D31C09E6B7A4F20B8E5C17D906F3A2B"},
                                   {"name", Application::id},
                                   {"device", DeviceLevel::describe(main_.window.width(), main_.window.height()) + "," +
                                                  Application::id + "," + DeviceUtils::getMac()},
                                   {"size", size},
                                   {"channel", Application::id}}));
    launcher_->removeSelf();
    setParameters();
    main_.measure();
    loading_ = Mloading::shared();
    loading_->setLables("正在进入...");
    loading_->setpercent(0);
    loading_->updateLayout();  // the parameters may have changed the canvas
    UI3D::wrapperMainui().addChild(loading_);
    assets_ = make<UIAssetLoader>();
    assets_->start(then(&WebMain::initMobile), loading_->then(&Mloading::setpercent));
}

// Where the servers are: as the file says, or else the launch parameters. A test server stands above both.
void WebMain::setParameters() {
    Value file = readConfigFile("assets/config/parameters.txt");
    GetParams(file.isNull() ? parameters_ : file);
    if (!ServerConfig::test.isNull()) {
        AIRUtils::isTest = true;
        FileStreamUrlLoader::IsCache = false;
        GetParams(ServerConfig::test);
    }
    if (Value test = KeyValueStore::get("__test"); test.b("isTest")) {
        AIRUtils::isTest = true;
        FileStreamUrlLoader::IsCache = false;
        ServerConfig::res = test.s("res");
    }
}

void WebMain::initMobile() {
    assets_.reset();
    Log::level = 0;
    Config::platformType = OS::isIphone ? 1 : 2;
    Config::pngPathName = "png_m";
    ServerConfig::effect = "effect_simple";
    // The player's own volumes come with his settings, after the login's music has begun.
    constexpr int32_t usualVolume = 30;
    Value volumes = KeyValueStore::get("volumes");
    Setting::musicVolume = volumes.i("music", usualVolume);
    Setting::soundVolume = volumes.i("sound", usualVolume);
    Setting::level = 4;
    initApp();
    ScriptApp::start();  // the channel's module may be a script
    if (MLogin::ReloadServer.isNull() && parameters_["userid"].truthy()) {
        MLogin::setAccount(parameters_.s("userid"));
        init();
    } else showLogin();
}

void WebMain::initApp() {
    App::init(parameters_);
    App::addStageEvent(Input::Background, reconnect_.then(&Reconnect::closeMusic));
    App::addStageEvent(Input::Foreground, reconnect_.then(&Reconnect::playMuscic));
    App::addStageEvent(Input::Opened, then([](const Input& input) { TamselUtil::handleOpenURL(input.text); }));
    App::addStageEvent(Input::KeyDown, then([this](const Input& input) {
                           bool isLoggingIn = net_ && !role_ && !session_;
                           if (isLoggingIn && (input.key == Key::Back || input.key == Key::Escape))
                               SendEvent(Events::restGame);
                           else if (input.key == Key::Back) TamselUtil::logout();
                       }));
    if (Config::isDebug) App::addChild(make<MobileDebugPanel>(main_.engine));
    showVer();
}

void WebMain::showLogin() {
    UrlManager::init();
    UI3D::wrapperMainui().addChild(loading_);  // behind the form, until its own picture has come
    login_ = make<MLogin>(then(&WebMain::init), then(&WebMain::reload));
    App::getBottom().addChild(login_);
    if (!MLogin::ReloadServer.isNull()) login_->doLogin(std::exchange(MLogin::ReloadServer, {}));
}

// Which versions the player has, for whoever asks him: until he enters the game.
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

// The files of other servers, from the start.
void WebMain::reload() {
    isDataLoaded_ = false;
    data_.reset();  // it may still be loading
    login_.reset();
    App::dispose();
    UI3D::wrapperMainui().addChild(launcher_);
    launcher_->reload();
}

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
    isDataLoaded_ ? dataCame() : loadData();
}

void WebMain::loadData() {
    data_ = make<MutiLoader>();
    Callback progress = then([this](int percent) {
        loading_->setLables("正在加载,请稍候... " + std::to_string(percent) + "%");
        loading_->setpercent(percent);
    });
    progress(0);
    data_->start(then(&WebMain::dataCame), progress);
}

// From now on only the server is waited for.
void WebMain::dataCame() {
    isDataLoaded_ = true;
    data_.reset();
    loading_->setLables("正在解压资源...");
    loading_->setpercent(100);
    doOnce(unseen, [this] {
        if (net_ && !isLogined_) reconnect_.showWaiting();
    });
    showRoles();
}

void WebMain::connect() { net_->connect(ServerConfig::server, ServerConfig::port); }

void WebMain::onConnected() {
    net_->login(ServerConfig::userID, ServerConfig::flag, ServerConfig::time, ServerConfig::isp, ServerConfig::vd);
}

// Who comes back is asked who he is as often as the server wants to know.
void WebMain::onRetRoleList() {
    if (session_) return net_->selectRole(-1);
    reconnect_.removeAlert();
    isLogined_ = true;
    showRoles();
}

// Once the roles and the game's data are there.
void WebMain::showRoles() {
    if (!isLogined_ || !isDataLoaded_ || role_ || session_) return;
    role_ = make<Role>(*net_);
    App::getBottom().addChild(role_);
}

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
    SendEvent(Events::playerhpmpchange);  // who left nearly dead is so still
    App::tip->setDataOBJ(ErrorUtil::langs);
    TamselUtil::setRoleData();
    TamselUtil::getTalkLevel(myself().lvl);
    Analytics::tell(
        "login", Value::object({{"level", myself().lvl}, {"name", myself().nickname}, {"server", ServerConfig::isp}}));
}

bool WebMain::startOn() {
    auto* screen = session_ ? session_->find<MainSprite>() : nullptr;
    return screen && screen->startOn();
}

void WebMain::settle() {
    if (std::exchange(isResetAsked_, false)) disposeGame();
}

// What is on the screen goes first: it may still ask for what the session keeps.
void WebMain::endSession() {
    App::dispose();
    buryDead();
    session_.reset();
    FrameTimerManager::dispose();
    NewSoundControl::getInstance().closeAll();
}

// Everything of the session ends, and nothing else: the player may log in as somebody else.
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
    if (std::exchange(GlobalVar::returnRole, false)) return init();
    if (!GlobalVar::returnXuanFu) setParameters();  // he may only have looked at the server that he had chosen
    showLogin();
}
