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

constexpr int mostRequests = 10;

void keep(int32_t& value, int32_t told) {
    if (told) value = told;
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

// What the module tells holds the account's token: it never goes into the log.
void PayAne::hear(const std::string& status, const std::string& level) {
    Value answer = parseJson(level).value_or(Value());
    Log::log("channel", status, answer.s("code"));
    if (answer.s("code") != "1") return;
    if (status == "PayInit") started(answer);
    else if (status == "PayLogin") loggedIn(answer);
    else if (status == "PayLogout") SendEvent(Events::restGame);
    else if (status == "PayExit") Application::exiting = true;
    else if (status == "PAY_Client") {
        keep(MobileConfig::cf, answer.i("cf"));
        keep(MobileConfig::cnum, answer.i("cnum"));
        keep(MobileConfig::svip, answer.i("svip"));
        SendEvent(Events::UpDateClient);
    } else if (status == "PAY_RenZheng") {
        ServerConfig::cmObj = answer;
        ServerConfig::cm = answer.i("user_type");
        SendEvent(Events::updatecm);
    }
}

void PayAne::started(const Value& answer) {
    if (answer["appid"].truthy()) MobileConfig::config.set("appid", answer.s("appid"));
    GlobalConfig::isHasFlaot = answer["hasFloat"].truthy();
    ready_();
    PayExtension::setInvokeArguments(Config::invokeArguments);
    PayExtension::login();
}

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

void PayAne::tokenCame(const HttpAnswer& answer) {
    if (!answer.ok() && ++failures_ < mostRequests) return askToken();
    reply_ = answer.ok() ? parseJson(answer.body).value_or(Value()) : Value();
    if (reply_.s("code") == "0") return accept();  // an empty answer vouches for nobody
    Log::log("the token was refused", answer.error);
    refused_();
}

void PayAne::accept() {
    if (settings_["userid"].truthy()) userID = getStringFromConfig(settings_.s("userid"));
    verified_();
}

std::string PayAne::getStringFromConfig(std::string_view text, bool isAddress) const {
    const Value known = Value::object({{"version", Application::version},
                                       {"channel", MobileConfig::channel()},
                                       {"gamename", Application::name},
                                       {"isp", ServerConfig::isp},
                                       {"applicationid", Application::id},
                                       {"config", MobileConfig::config},
                                       {"aneobj", login_},
                                       {"webobj", reply_}});
    std::string filled;
    for (size_t at = 0; at < text.size();) {
        size_t end = text[at] == '(' ? text.find(')', at) : text.npos;
        std::string_view name = end == text.npos ? "" : text.substr(at + 1, end - at - 1);
        Value value = known;
        for (std::string_view part : split(name, '.')) value = Value(value[part]);
        if (value.isNull()) {
            filled += text[at++];
            continue;
        }
        filled += isAddress && !name.starts_with("config.") ? urlEncode(value.s()) : value.s();
        at = end + 1;
    }
    return filled;
}
