// Sends the errors that the game has caught to the operators' web service.
#include "base/clock.h"
#include "base/lists.h"
#include "base/random.h"
#include "base/report.h"
#include "base/text.h"
#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "platform/Application.h"
#include "platform/DeviceUtils.h"
#include "platform/Http.h"
#include "script/Offer.h"

namespace {

// Decides whether an error is sent to the operators, and remembers it. The same error may occur in each frame, so
// within a minute each error is sent only once, and no more than ten different ones.
bool shouldSend(std::string_view text) {
    struct Sent {
        std::string text;
        double time;
    };
    constexpr double minute = 60000;
    constexpr size_t mostSent = 10;
    static std::vector<Sent> sent;
    drop(sent, [](const Sent& before) { return CacheTimer::time - before.time >= minute; });
    bool isKnown = any(sent, [&](const Sent& before) { return before.text == text; });
    if (isKnown || sent.size() >= mostSent) return false;
    sent.push_back({std::string(text), CacheTimer::time});
    return true;
}

void uploadError(std::string_view text) {
    std::string server = MobileConfig::config.s("server");
    if (server.empty() || !shouldSend(text)) return;
    Value form = Value::object({{"agentName", MobileConfig::config.s("pid")},
                                {"account", ServerConfig::userID},
                                {"appid", MobileConfig::appid()},
                                {"version", MobileConfig::version()},
                                {"aid", Application::id},
                                {"r", static_cast<int32_t>(chance() * 16777215)},
                                {"mem", DeviceUtils::getMemUsed()},
                                {"message", base64(text)},
                                {"os", DeviceUtils::getOsType()}});
    auto add = [&](const char* name, const std::string& value) {
        if (!value.empty()) form.set(name, value);
    };
    add("OS_NAME", DeviceUtils::getModel());
    add("OS_VERSION", DeviceUtils::getOsVersion());
    Http::send({.url = server + "phonetool/senderror.aspx", .form = form});
}

const Answer uploads(uploadReport, uploadError);
const OfferAs ofScripts("Utils.uploadError", [](std::string text) { uploadError(text); });

}  // namespace
