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

constexpr int mostTokenRequests = 10;
constexpr int32_t secondOperator = 9;

std::string service(const char* page) { return MobileConfig::config.s("server") + page; }

// How the game is called where the account comes from.
bool isMessenger = false;
std::string appid() { return isMessenger ? MobileConfig::config.s("messengerappid") : MobileConfig::appid(); }

// Past caches on the way.
int chanceNumber() { return static_cast<int>(std::random_device()() % 16777215); }

// One question for the list of servers, with all its attempts. Some operators show another's servers behind their own.
struct ServerListLoad : Owner {
    std::vector<int32_t> operators{MobileConfig::basePid};
    size_t asked = 0;
    int failures = 0;
    Value list;

    ServerListLoad() {
        if (MobileConfig::needloaderOther()) operators.push_back(secondOperator);
        ask();
    }
    void ask() {
        Http::send({.url = service("phonetool/GetServerList.aspx"),
                    .query = Value::object({{"agentName", operators[asked]},
                                            {"account", ServerConfig::userID},
                                            {"udid", DeviceUtils::getUDID()},
                                            {"appid", appid()},
                                            {"version", Application::version},
                                            {"r", chanceNumber()}})},
                   then(&ServerListLoad::came));
    }
    void came(const HttpAnswer& answer) {
        if (!answer.ok()) {
            if (++failures == mostTokenRequests) return finish(nullptr);
            asked = 0;
            list = nullptr;
            return ask();
        }
        Value part = parseJson(answer.body).value_or(Value());
        if (part.kind() == Value::List && list.isNull()) list = Value::list();
        for (const Value& server : part.items()) list.push(server);
        if (++asked < operators.size()) ask();
        else finish(list);
    }
    static void finish(const Value& servers) {
        TamselUtil::hideloging.send("hideloging");
        TamselUtil::r_serverlist.send("r_serverlist", servers);
    }
};

// Hears the module and the web server, from the first start of the module to the program's end.
struct Channel : Owner {
    PayAne host{then([] { TamselUtil::hideloging.send("hideloging"); }), then(&Channel::verified),
                then([] { TamselUtil::err("账号验证失败，请重新登录。"); })};
    bool runs = false;
    int64_t levelTime = 0;  // when the channel was last told of the player's level
    std::shared_ptr<ServerListLoad> load;
    std::weak_ptr<Malert> question;

    Channel() {
        addEvent(Events::restGame, [this] { clearTimer(&Channel::leave); });
        ChannelSdk::question = then(&Channel::askToLeave);
        ChannelSdk::service = then([] { TamselUtil::err("这里没有人工客服，新手指引在登录界面的公告里。"); });
    }
    void leave() { SendEvent(Events::restGame); }
    void askToLeave() {
        if (auto shown = question.lock(); shown && shown->parent()) return;
        auto asked = make<Malert>("确定要退出游戏吗？", then([] { ChannelSdk::leave(); }), then([] {}));
        App::addChild(asked);
        question = asked;
    }
    void verified() {
        if (!host.userID.empty()) ServerConfig::userID = host.userID;
        TamselUtil::getServerListFromeWeb();
    }
    void talkAnswered(const HttpAnswer& answer) {
        Log::log(answer.ok() ? "聊天权限返回" : "聊天权限获取失败", answer.body);
        std::optional<Value> reply = answer.ok() ? parseJson(answer.body) : Value();
        if (reply) TamselUtil::canTalk = reply->i("ischat") != 1;
    }
};

Channel& channel() {
    static const auto one = make<Channel>();
    return *one;
}

void tell(const char* action, const Value& params = Value::object()) {
    if (channel().runs) PayExtension::tell(action, params);
}

}  // namespace

bool TamselUtil::hasChannel() { return ServerConfig::isJSSDK || !PayAne::folder().empty(); }

bool TamselUtil::init(int32_t type) {
    isMessenger = type == 1;
    if (PayAne::folder().empty() && ServerConfig::isJSSDK) {
        getServerListFromeWeb();
        return true;
    }
    return channel().runs = channel().host.init();
}

void TamselUtil::getServerListFromeWeb() {
    showloging.send("showloging");
    channel().load = make<ServerListLoad>();
}

void TamselUtil::sendLogin(int32_t server) {
    if (ServerConfig::userID.empty()) return;
    Value report = Value::object({{"oid", MobileConfig::config["pid"]},
                                  {"account", ServerConfig::userID},
                                  {"appid", MobileConfig::appid()},
                                  {"version", Application::version},
                                  {"aid", Application::id},
                                  {"id", server},
                                  {"r", chanceNumber()},
                                  {"mem", DeviceUtils::getMemUsed()},
                                  {"type", DeviceUtils::getOsType()},
                                  {"udid", DeviceUtils::getUDID()},
                                  {"screenResolution", numberText(StageObj::screenResolutionX) + " * " +
                                                           numberText(StageObj::screenResolutionY)}});
    if (std::string model = DeviceUtils::getModel(); !model.empty()) report.set("OS_NAME", model);
    if (std::string version = DeviceUtils::getOsVersion(); !version.empty()) report.set("OS_VERSION", version);
    Http::send({.url = service("phonetool/Account_login.aspx"), .query = report});
}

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

void TamselUtil::getTalkLevel(int32_t level, const std::string& cause) {
    const Value& config = MobileConfig::config;
    talkUrl = service("servertool/forChat.aspx?") +
              urlFields(Value::object({{"agentName", config["pid"]},
                                       {"account", ServerConfig::userID},
                                       {"appid", appid()},
                                       {"moniqi", DeviceUtils::isSimulator() ? 0 : 1},  // the service wants it so
                                       {"bind", MobileConfig::ischeck ? 1 : 0},
                                       {"type", OS::isIphone ? "ios" : "android"},
                                       {"level", level}}));
    lastUpdate = cause;
    Http::send({.url = talkUrl}, channel().then(&Channel::talkAnswered));
}

void TamselUtil::backToLogin() {
    constexpr int patience = 3000;  // milliseconds that the module has for logging out
    tell("pay_function_logout");
    if (channel().runs) channel().doOnce(patience, &Channel::leave);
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
