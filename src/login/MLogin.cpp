#include "login/MLogin.h"

#include "base/files.h"
#include "base/text.h"
#include "config/AIRUtils.h"
#include "config/Bug.h"
#include "config/GlobalVar.h"
#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "gamedata/UrlManager.h"
#include "gonggao_shangUI.h"
#include "gonggaoUI.h"
#include "launcher/parameters.h"
#include "login/events.h"
#include "login/ServerList.h"
#include "login/TamselUtil.h"
#include "platform/Application.h"
#include "platform/Http.h"
#include "platform/KeyValueStore.h"
#include "screens/alerts/SystemAlert.h"
#include "screens/NewSoundControl.h"
#include "script/ScriptEvents.h"
#include "velm/App.h"
#include "velm/Panel.h"
#include "velm/StageObj.h"
#include "velm/UILoader.h"

namespace {

// The button for the login is disabled for so many milliseconds after a tap, so that two quick taps don't start the
// channel's module twice.
constexpr int loginButtonDelay = 500;

const ScriptEvent<> gonggaoclose("gonggaoclose");  // the notices were closed, or there are none

// Stores a value on the device, for the next login.
void remember(const char* field, const Value& value) {
    Value record = KeyValueStore::get("login_record");
    record.set(field, value);
    KeyValueStore::set("login_record", record);
}

// Returns the fields of a server's entry that may change the program's parameters. Other fields are ignored, because
// the list of servers comes from the network.
Value parametersOf(const Value& server) {
    Value parameters = Value::object();
    for (const char* name : {"server", "port", "chatserver", "chatport", "isp", "time", "flag", "vd", "res", "icon",
                             "map", "player", "effect", "hexie", "st", "color", "agentbanben", "userid"})
        if (!server[name].isNull()) parameters.set(name, server[name]);
    return parameters;
}

// Resets what the channel has told about the player's real name and the limits of his playing time.
void forgetRealName() {
    ServerConfig::cm = 0;
    ServerConfig::cmObj = Value::object();
    for (const char* field : {"gift_qualification", "anti_addiction", "user_type", "anti_exp_switch",
                              "anti_tips_switch", "anti_item_switch"})
        ServerConfig::cmObj.set(field, 0);
}

// A row in the list of notices.
struct Title : gonggao_shangUI {
    void dataSource(const Value& notice) override {
        titleLabel.text(notice.s("Title"));
        titleLabel.y((rowImage.height() - titleLabel.textHeight()) / 2);
    }
};

}  // namespace

// The window on the login screen with the operator's notices for the players.
class GonggaoView : public gonggaoUI {
public:
    GonggaoView() {
        uirect = Rectangle{-2000, -2000, 5000, 5000};  // takes the taps on the whole screen
        setPosition((StageObj::initWidth - width()) / 2, (StageObj::initHeight - height()) / 2);
        click(closeButton, [this] {
            removeSelf();
            SendEvent(gonggaoclose);
        });
        titleList.selectHandler(then(&GonggaoView::showNotice));
        titleList.clickRest = true;
        contentLabel.isHtml(true);
        contentLabel.wordWrap(true);
        // Puts the text into an area that can be scrolled.
        textArea_.setPosition(contentLabel.x(), contentLabel.y());
        textArea_.setSize(contentLabel.width(), contentLabel.height());
        textArea_.vScrollBarSkin("1");
        textArea_.addChild(contentLabel.self());
        contentLabel.setPosition(0, 0);
    }

    // Loads the notices. Raises the event `gonggaoreturn` when they can be shown, and `gonggaoclose` if there are none.
    void getData() {
        const Value& config = MobileConfig::config;
        if (!config.i("pid")) return SendEvent(gonggaoclose);
        Http::cancel(request_);
        request_ = Http::send({.url = config.s("server") + "phonetool/Notice.aspx",
                               .query = Value::object({{"agentName", config["pid"]}, {"appid", config["appid"]}})},
                              then(&GonggaoView::noticesCame));
    }

private:
    void noticesCame(const HttpAnswer& answer) {
        Value notices = parseJson(answer.body).value_or(Value());
        if (notices.items().empty()) return SendEvent(gonggaoclose);
        titleList.array<Title>(std::vector<Value>(notices.items().begin(), notices.items().end()));
        titleList.scrollTo(0);
        titleList.selectedIndex(0);
        SendEvent(Events::gonggaoreturn);
    }
    void showNotice(int index) {
        const Value* notice = titleList.getItem<Value>(index);
        if (!notice) return;
        contentLabel.text(notice->s("Context"));
        contentLabel.height(contentLabel.textHeight());
        timeLabel.text("公告更新时间:" + notice->s("time"));
        textArea_.refresh();
        textArea_.scrollTo();
    }

    Panel& textArea_ = add<Panel>();
    int request_ = 0;
};

MLogin::MLogin(Callback complete, Callback reload)
    : complete_(std::move(complete)),
      reload_(std::move(reload)),
      notices_(make<GonggaoView>()),
      servers_(make<ServerList>(then(&MLogin::setServerData))) {
    showLogo();
    NewSoundControl::getInstance().playMusic(UrlManager::getScenceMusic("bg"));
    addEvent(Events::gonggaoreturn, [this] { add(std::shared_ptr<UIBase3D>(notices_)); });
    addEvent(Events::UpDateClient, &MLogin::showClient);
    TamselUtil::r_serverlist.add(then(&MLogin::serversCame));
    TamselUtil::showloging.add(then([this] { waitingClip.visible(true); }));
    TamselUtil::hideloging.add(then([this] { waitingClip.visible(false); }));
    click(loginButton, &MLogin::initTamsel);
    click(accountView.loginButton, &MLogin::typedLogin);
    click(accountView.chooseServerButton, &MLogin::askServers);
    click(serverView.serverButton, &MLogin::openServers);
    click(serverView.enterClip, [this] { doLogin(selectData_); });
    click(serverView.noticesButton, [this] { notices_->getData(); });
    click(serverView.supportButton, [] { TamselUtil::openClient(); });
    MLogin::updateLayout();
    begin();
}

// Shows the first step. A player who comes back from his characters to choose another server is still logged in.
void MLogin::begin() {
    bool returnsToServers = GlobalVar::returnXuanFu;
    GlobalVar::returnXuanFu = false;
    if (returnsToServers && !ServerListData.isNull()) return cheakEventData(ServerListData);
    forgetRealName();
    if (TamselUtil::hasChannel()) return initTamsel();
    showIf(false, loginButton);
    showIf(true, accountView);
    bool hasBackground = backgroundImage.imageWidth() && backgroundImage.imageHeight();
    if (!hasBackground) backgroundImage.skin("png.renwu.chuansong.chuansong_beijing");
    accountView.accountInput.text(KeyValueStore::get("login_record").s("id"));
}

void MLogin::showLogo() {
    std::string file = AIRUtils::appStoOrDirResolvePath("assets/logo1.png");
    if (file.empty()) return;
    auto logo = make<UILoader>();
    logo->offsetX(0.5);
    logo->setPosition(width() / 2, 70);
    logo->load(file);
    addChildAt(logo, 1);
}

void MLogin::updateLayout() {
    App::centerView(*this);
    App::upDateBgsize(backgroundImage);
}

// Starts the channel's module, in which the player logs in to his account.
void MLogin::initTamsel() {
    loginButton.mouseEnabled = false;
    doOnce(loginButtonDelay, [this] { loginButton.mouseEnabled = true; });
    waitingClip.visible(true);  // before init(), because the module may already hide it in there
    if (TamselUtil::init()) return;
    waitingClip.visible(false);
    TamselUtil::err("登录组件无法启动，请重新安装游戏。");
}

// Logs in with the typed account, to the server of the program's parameters.
void MLogin::typedLogin() {
    bool isWaiting = waitingClip.visible();
    if (isWaiting || !takeAccount()) return;
    TamselUtil::sendLogin(0);
    complete_();
}

// Loads the list of servers for the typed account.
void MLogin::askServers() {
    bool isWaiting = waitingClip.visible();
    if (!isWaiting && takeAccount()) TamselUtil::getServerListFromeWeb();
}

// Uses the account that the player has typed. Returns false if he has typed nothing.
bool MLogin::takeAccount() {
    std::string account(trim(accountView.accountInput.text()));
    if (account.empty()) {
        TamselUtil::err("请输入用户名");
        return false;
    }
    setAccount(account);
    return true;
}

void MLogin::setAccount(const std::string& account) {
    Bug::userid = ServerConfig::userID = account;
    remember("id", account);
}

// `servers` is null if the list couldn't be loaded.
void MLogin::serversCame(const Value& servers) {
    if (servers.isNull()) return TamselUtil::err("无法获取服务器列表，请检查网络后重试。");
    if (servers.items().empty()) return TamselUtil::err("暂时没有开放的服务器，请稍后再试。");
    ServerListData = servers;
    cheakEventData(servers);
}

// Shows the choice of the server. It proposes the server on which the player was last, or else the newest one. The
// field "my_service" says when he was on a server; it is missing if he never was there.
void MLogin::cheakEventData(const Value& list) {
    std::vector<Value> servers(list.items().begin(), list.items().end()), visited;
    sortBy(servers, [](const Value& server) { return server.d("open_time"); });
    for (size_t i = 0; i < servers.size(); ++i) {
        servers[i].set("serverIndex", i);
        if (servers[i]["my_service"].truthy()) visited.push_back(servers[i]);
    }
    sortBy(visited, [](const Value& server) { return -server.d("my_service"); });
    const Value& proposed = visited.empty() ? servers.back() : visited.front();
    servers_->setData(servers, visited);
    servers_->setMyserver(proposed);
    setlogindata(proposed);
    showIf(false, accountView, loginButton);
    showIf(true, serverView);
    showClient();
    notices_->getData();
}

// Selects a server, shows it and stores it for the next login.
void MLogin::setlogindata(const Value& server) {
    selectData_ = server;
    auto& label = serverView.serverLabel;
    const auto& button = serverView.serverButton;
    label.text(server.s("Name"));
    label.y(button.y() + (button.height() - label.textHeight()) / 2);
    serverView.stateClip.index(servers_->mark(server));
    Value stored = server;
    stored.erase("flag");  // the secret key of the login must not be stored in a file
    remember("obj", stored);
}

void MLogin::openServers() {
    add(std::shared_ptr<UIBase3D>(servers_));
    serverView.visible(false);
}

// Closes the list of servers. `server` is the one that the player has chosen, or null if he has only gone back.
void MLogin::setServerData(const Value& server) {
    servers_->removeSelf();
    if (!server.isNull()) setlogindata(server);
    serverView.visible(true);
}

// Shows the button for customer support if the channel offers it.
void MLogin::showClient() { serverView.supportButton.visible(MobileConfig::cf == 1); }

// Enters a server, if it is open. Its entry in the list replaces the program's parameters.
void MLogin::doLogin(const Value& server) {
    ServerConfig::pid = server.i("OperatorsId");
    MobileConfig::config.set("pid", server["OperatorsId"]);
    std::string refusal = ServerList::notOpen(server);
    if (refusal.empty()) refusal = ServerList::inMaintenance(server);
    if (!refusal.empty()) return TamselUtil::err(refusal);
    GetParams(parametersOf(server));
    GlobalVar::severObj = server;
    TamselUtil::sendLogin(server.i("ID"));

    // Some servers need other files of the game. If a test server is configured, its files are used anyway.
    bool usesTestFiles = server["isTest"].truthy();
    if (!ServerConfig::test.isNull()) complete_();
    else if (server.s("d") != AIRUtils::domain) changeDomain(server);
    else if (usesTestFiles != AIRUtils::isTest) changeTestMode(usesTestFiles);
    else complete_();
}

// The servers of a domain have their own files, which the launcher has to load before the login can go on.
void MLogin::changeDomain(const Value& server) {
    std::string domain = server.s("d");
    bool isValid = domain.empty() || isPlainName(domain);
    if (!isValid) return TamselUtil::err("服务器配置有误，请选择其他服务器。");
    ReloadServer = server;
    ReloadServer.set("userid", ServerConfig::userID);  // or the program's parameters could set another account
    KeyValueStore::set("__domain", Value::object({{"value", domain}}));
    reload_();
}

// Stores whether the game uses the files of the test servers. The player has to start the game again for this.
void MLogin::changeTestMode(bool isTest) {
    Value resources = isTest ? Value(ServerConfig::res) : Value();
    KeyValueStore::set("__test", Value::object({{"isTest", isTest}, {"res", resources}}));
    App::addChild(
        make<SystemAlert>("测试服和非测试服转换，请重启并大退游戏", then([] { Application::exiting = true; })));
}
