#include "login/TamselUtil.h"

#include "base/Log.h"
#include "base/number.h"
#include "config/GlobalConfig.h"
#include "config/GlobalVar.h"
#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "engine/core/OS.h"
#include "gamedata/UserData.h"
#include "launcher/Malert.h"
#include "login/events.h"
#include "login/PayAne.h"
#include "login/PayExtension.h"
#include "platform/Application.h"
#include "platform/ChannelSdk.h"
#include "platform/DeviceUtils.h"
#include "platform/Http.h"
#include "screens/alerts/SystemAlert.h"
#include "script/Offer.h"
#include "velm/App.h"
#include "velm/StageObj.h"

#include <random>

namespace {

constexpr int maxFailures = 10;        // of a request for the list of servers
constexpr int32_t secondOperator = 9;  // its servers are also shown to players of operator 33

// Returns the address of a page of the web service.
std::string service(const char* page) { return MobileConfig::config.s("server") + page; }

// The game's id at the channel. There is another one for players who log in by a messaging app.
bool usesMessenger = false;
std::string appid() { return usesMessenger ? MobileConfig::config.s("messengerappid") : MobileConfig::appid(); }

// Returns a random number for a web address, so that no cache answers the request.
int cacheBreaker() { return static_cast<int>(std::random_device()() % 16777215); }

// Loads the list of servers, and tries again if it fails. If there are two operators, their lists are joined.
struct ServerListLoad : Owner {
    std::vector<int32_t> operators{MobileConfig::basePid};
    size_t index = 0;  // of the operator whose list is being loaded
    int failures = 0;
    Value list;  // the servers that have been loaded so far

    ServerListLoad() {
        if (MobileConfig::needloaderOther()) operators.push_back(secondOperator);
        ask();
    }
    void ask() {
        Http::send({.url = service("phonetool/GetServerList.aspx"),
                    .query = Value::object({{"agentName", operators[index]},
                                            {"account", ServerConfig::userID},
                                            {"udid", DeviceUtils::getUDID()},
                                            {"appid", appid()},
                                            {"version", Application::version},
                                            {"r", cacheBreaker()}})},
                   then(&ServerListLoad::answered));
    }
    void answered(const HttpAnswer& answer) {
        if (!answer.ok()) return failed();
        Value servers = parseJson(answer.body).value_or(Value());
        if (servers.kind() == Value::List && list.isNull()) list = Value::list();
        for (const Value& server : servers.items()) list.push(server);
        ++index;
        if (index < operators.size()) ask();
        else finish(list);
    }
    // Begins again with the first operator.
    void failed() {
        ++failures;
        if (failures == maxFailures) return finish(nullptr);
        index = 0;
        list = nullptr;
        ask();
    }
    // `servers` is null if no list could be loaded.
    static void finish(const Value& servers) {
        TamselUtil::hideloging.send("hideloging");
        TamselUtil::r_serverlist.send("r_serverlist", servers);
    }
};

// Handles the answers of the channel's module and of the web services. It exists until the program ends.
struct Channel : Owner {
    PayAne host{then([] { TamselUtil::hideloging.send("hideloging"); }), then(&Channel::verified),
                then([] { TamselUtil::err("账号验证失败，请重新登录。"); })};
    bool isRunning = false;  // the module was started
    int64_t levelTime = 0;   // when the channel was last told of the player's level
    std::shared_ptr<ServerListLoad> load;
    std::weak_ptr<Malert> question;  // whether the player wants to leave the game

    Channel() {
        addEvent(Events::restGame, [this] { clearTimer(&Channel::leave); });
        ChannelSdk::question = then(&Channel::askToLeave);
        ChannelSdk::service = then([] { TamselUtil::err("这里没有人工客服，新手指引在登录界面的公告里。"); });
    }
    void leave() { SendEvent(Events::restGame); }
    void askToLeave() {
        auto previous = question.lock();
        bool isShown = previous && previous->parent();
        if (isShown) return;
        auto alert = make<Malert>("确定要退出游戏吗？", then([] { ChannelSdk::leave(); }), then([] {}));
        App::addChild(alert);
        question = alert;
    }
    // The player has logged in to his account.
    void verified() {
        if (!host.userID.empty()) ServerConfig::userID = host.userID;
        TamselUtil::getServerListFromeWeb();
    }
    // The web service has said whether the player may use the chat. He may also use it if the service doesn't answer.
    void talkAnswered(const HttpAnswer& answer) {
        Log::log(answer.ok() ? "聊天权限返回" : "聊天权限获取失败", answer.body);
        std::optional<Value> reply = answer.ok() ? parseJson(answer.body) : Value();
        if (!reply) return;
        bool isForbidden = reply->i("ischat") == 1;
        TamselUtil::canTalk = !isForbidden;
    }
};

Channel& channel() {
    static const auto instance = make<Channel>();
    return *instance;
}

// Sends a request to the channel's module, if it is running.
void tell(const char* action, const Value& params = Value::object()) {
    if (channel().isRunning) PayExtension::tell(action, params);
}

}  // namespace

bool TamselUtil::hasChannel() { return ServerConfig::isJSSDK || !PayAne::folder().empty(); }

bool TamselUtil::init(int32_t type) {
    constexpr int32_t messenger = 1;
    usesMessenger = type == messenger;
    bool isLoggedInByPage = PayAne::folder().empty() && ServerConfig::isJSSDK;
    if (isLoggedInByPage) {
        getServerListFromeWeb();
        return true;
    }
    channel().isRunning = channel().host.init();
    return channel().isRunning;
}

void TamselUtil::getServerListFromeWeb() {
    showloging.send("showloging");
    channel().load = make<ServerListLoad>();
}

// Tells the web service which account logs in to which server, and on which device.
void TamselUtil::sendLogin(int32_t server) {
    if (ServerConfig::userID.empty()) return;
    Value report = Value::object({{"oid", MobileConfig::config["pid"]},
                                  {"account", ServerConfig::userID},
                                  {"appid", MobileConfig::appid()},
                                  {"version", Application::version},
                                  {"aid", Application::id},
                                  {"id", server},
                                  {"r", cacheBreaker()},
                                  {"mem", DeviceUtils::getMemUsed()},
                                  {"type", DeviceUtils::getOsType()},
                                  {"udid", DeviceUtils::getUDID()},
                                  {"screenResolution", numberText(StageObj::screenResolutionX) + " * " +
                                                           numberText(StageObj::screenResolutionY)}});
    std::string model = DeviceUtils::getModel(), version = DeviceUtils::getOsVersion();
    if (!model.empty()) report.set("OS_NAME", model);
    if (!version.empty()) report.set("OS_VERSION", version);
    Http::send({.url = service("phonetool/Account_login.aspx"), .query = report});
}

// Tells the channel which character is in the game.
void TamselUtil::setRoleData() {
    const PlayerData& player = myself();
    auto text = [](int64_t number) { return std::to_string(number); };
    tell("pay_function_set_role_data", Value::object({{"dataType", "loginGameRole"},
                                                      {"roleId", text(player.id)},
                                                      {"roleName", player.nickname},
                                                      {"roleLevel", text(player.lvl)},
                                                      {"zoneId", GlobalVar::severObj.s("isp")},
                                                      {"zoneName", GlobalVar::severObj.s("Name")},
                                                      {"roleCTime", text(player.cttime)},
                                                      {"roleLevelMTime", text(channel().levelTime)},
                                                      {"partyName", "1"},
                                                      {"userBalance", "1"}}));
    channel().levelTime = GlobalConfig::serverSeconds();
}

// Asks the web service whether the player may use the chat.
void TamselUtil::getTalkLevel(int32_t level, const std::string& cause) {
    const Value& config = MobileConfig::config;
    talkUrl = service("servertool/forChat.aspx?") +
              urlFields(Value::object({{"agentName", config["pid"]},
                                       {"account", ServerConfig::userID},
                                       {"appid", appid()},
                                       {"moniqi", DeviceUtils::isSimulator() ? 0 : 1},  // 1 for a real device
                                       {"bind", MobileConfig::ischeck ? 1 : 0},  // 1 if the account has a phone number
                                       {"type", OS::isIphone ? "ios" : "android"},
                                       {"level", level}}));
    lastUpdate = cause;
    Http::send({.url = talkUrl}, channel().then(&Channel::talkAnswered));
}

void TamselUtil::backToLogin() {
    // The module tells when it has logged the player out. If it doesn't, the game returns to the login after this time.
    constexpr int timeUntilLeaving = 3000;  // milliseconds
    tell("pay_function_logout");
    if (channel().isRunning) channel().doOnce(timeUntilLeaving, &Channel::leave);
    else channel().leave();
}

void TamselUtil::logout() { tell("pay_function_exit"); }
void TamselUtil::openClient() { tell("open_kefu", nullptr); }
void TamselUtil::openCM() { tell("open_renzheng", nullptr); }
void TamselUtil::openTiWen() { tell("open_tiwen", nullptr); }
void TamselUtil::SuperVip(int32_t vip, int32_t recharged) {
    tell("open_svip",
         Value::object({{"vipLevel", std::to_string(vip)}, {"rechargeAmount", std::to_string(recharged)}}));
}

void TamselUtil::onResume() {
    tell("onResume");
    tell("onRestart");
}
void TamselUtil::onPause() { tell("onPause"); }
void TamselUtil::onDestroy() {
    tell("onDestroy");
    tell("pay_function_exiting");
}
void TamselUtil::handleOpenURL(const std::string& url, const Value& source, const Value& annotation) {
    tell("handleOpenURL", Value::object({{"url", url}, {"source_app", source}, {"annotation", annotation}}));
}

void TamselUtil::err(const std::string& text) {
    auto alert = make<SystemAlert>(text);
    alert->okButton.visible(true);
    alert->okButton.clickHandler(alert->then([notice = alert.get()] { notice->removeSelf(); }));
    App::addChild(alert);
}

static const Offer<&TamselUtil::canTalk, &TamselUtil::talkUrl, &TamselUtil::lastUpdate, &TamselUtil::setRoleData,
                   &TamselUtil::SuperVip, &TamselUtil::err, &TamselUtil::logout, &TamselUtil::openClient,
                   &TamselUtil::openCM, &TamselUtil::openTiWen, &DeviceUtils::isSimulator>
    channelPages("TamselUtil");
static const OfferAs wayBack("TamselUtil.logOut", [] {
    TamselUtil::backToLogin();
    return true;
});
static const OfferAs chatPermission(
    "TamselUtil.getTalkLevel", [](int32_t level, bool, std::string cause) { TamselUtil::getTalkLevel(level, cause); },
    true, "enter");
