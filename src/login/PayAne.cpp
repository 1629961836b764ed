#include "login/PayAne.h"

#include "base/files.h"
#include "base/Log.h"
#include "base/text.h"
#include "config/Config.h"
#include "config/GlobalConfig.h"
#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "login/events.h"
#include "login/PayExtension.h"
#include "login/PayPlugin.h"
#include "platform/Application.h"
#include "platform/ChannelSdk.h"
#include "platform/Http.h"

namespace {

constexpr int maxRequests = 10;  // to the web server that checks the token

// Sets `value` unless the module has sent 0 or nothing.
void update(int32_t& value, int32_t sent) {
    if (sent) value = sent;
}

}  // namespace

std::string PayAne::folder() {
    std::string name = MobileConfig::config.s("sdk");
    if (name.empty() && !Application::modules.empty()) name = Application::modules[0];
    return isPlainName(name) ? name : "";
}

bool PayAne::init() {
    settings_ = folder().empty() ? Value() : readConfigFile(folder() + "/aneconfig.txt");
    if (settings_.isNull()) return false;
    if (PayPlugin::init(folder(), settings_, then(&PayAne::hear))) {
        ready_();
        return true;
    }
    ChannelSdk::listen(then(&PayAne::hear));
    PayExtension::init();
    return true;
}

// Handles an answer of the module. `status` is its name, and `details` a JSON text. The details aren't logged, because
// they can contain the secret token of the account.
void PayAne::hear(const std::string& status, const std::string& details) {
    Value answer = parseJson(details).value_or(Value());
    Log::log("channel", status, answer.s("code"));
    bool hasSucceeded = answer.s("code") == "1";
    if (!hasSucceeded) return;
    if (status == "PayInit") started(answer);
    else if (status == "PayLogin") loggedIn(answer);
    else if (status == "PayLogout") SendEvent(Events::restGame);
    else if (status == "PayExit") Application::exiting = true;
    else if (status == "PAY_Client") updateService(answer);
    else if (status == "PAY_RenZheng") updateRealName(answer);
}

// The module has told something new about the customer service.
void PayAne::updateService(const Value& answer) {
    update(MobileConfig::cf, answer.i("cf"));
    update(MobileConfig::cnum, answer.i("cnum"));
    update(MobileConfig::svip, answer.i("svip"));
    SendEvent(Events::UpDateClient);
}

// The module has told whether it knows the player's real name.
void PayAne::updateRealName(const Value& answer) {
    ServerConfig::cmObj = answer;
    ServerConfig::cm = answer.i("user_type");
    SendEvent(Events::updatecm);
}

void PayAne::started(const Value& answer) {
    if (answer["appid"].truthy()) MobileConfig::config.set("appid", answer.s("appid"));
    GlobalConfig::isHasFlaot = answer["hasFloat"].truthy();
    ready_();
    PayExtension::setInvokeArguments(Config::invokeArguments);
    PayExtension::login();
}

// The player has logged in to his account in the module.
void PayAne::loggedIn(const Value& answer) {
    login_ = answer;
    failures_ = 0;
    MobileConfig::ischeck = answer["ischeck"].truthy();
    if (settings_["verify"].truthy()) askToken();
    else accept();
}

void PayAne::askToken() {
    Http::cancel(request_);
    request_ = Http::send({.url = getStringFromConfig(settings_.s("verify"), true)}, then(&PayAne::tokenCame));
}

// The web server has checked the token, or hasn't answered. Then it is asked again several times.
void PayAne::tokenCame(const HttpAnswer& answer) {
    if (!answer.ok()) {
        ++failures_;
        if (failures_ < maxRequests) return askToken();
    }
    reply_ = answer.ok() ? parseJson(answer.body).value_or(Value()) : Value();
    bool isGenuine = reply_.s("code") == "0";
    if (isGenuine) return accept();
    Log::log("the token was refused", answer.error);
    refused_();
}

// The account is verified.
void PayAne::accept() {
    if (settings_["userid"].truthy()) userID = getStringFromConfig(settings_.s("userid"));
    verified_();
}

// Replaces names in parentheses, such as "(version)" or "(config.pid)", by their values.
std::string PayAne::getStringFromConfig(std::string_view text, bool isAddress) const {
    const Value known = Value::object({{"version", Application::version},
                                       {"channel", MobileConfig::channel()},
                                       {"gamename", Application::name},
                                       {"isp", ServerConfig::isp},
                                       {"applicationid", Application::id},
                                       {"config", MobileConfig::config},
                                       {"aneobj", login_},
                                       {"webobj", reply_}});
    std::string result;
    size_t position = 0;
    while (position < text.size()) {
        size_t end = text[position] == '(' ? text.find(')', position) : text.npos;
        std::string_view name = end == text.npos ? "" : text.substr(position + 1, end - position - 1);
        Value value = known;  // "config.pid" is the field "pid" in the object "config"
        for (std::string_view part : split(name, '.')) value = Value(value[part]);
        if (value.isNull()) {  // no known name begins here, so the character is copied
            result += text[position];
            ++position;
            continue;
        }
        bool isFromConfig = name.starts_with("config.");  // such a value can be a whole address, which isn't encoded
        bool needsEncoding = isAddress && !isFromConfig;
        result += needsEncoding ? urlEncode(value.s()) : value.s();
        position = end + 1;
    }
    return result;
}
