/*
 * Sends a named text with the local time and the player's account to the report server, or nothing
 * if no server is configured.
 */
#include "app/Bug.h"

#include "app/MobileConfig.h"
#include "platform/Http.h"

#include <ctime>

namespace {

std::string reportTime() {
    time_t now = std::time(nullptr);
    char text[32];
    // The minus signs drop the leading zero of month and day, so March is 3 and not 03.
    std::strftime(text, sizeof text, "%Y/%-m/%-d %H:%M:%S", std::localtime(&now));
    return text;
}

}  // namespace

void Bug::sendBug(const std::string& name, const std::string& text, bool send) {
    std::string server = MobileConfig::config.s("reportserver");
    if (!send || server.empty()) return;
    // No slash is inserted, so the configured address has to end with one.
    Http::send({.url = server + "servertool/data_list2.aspx",
                .query = Value::object({{"account", userid},
                                        {"time", reportTime()},
                                        {"type", name},
                                        {"text", text},
                                        {"oid", pid},
                                        {"sid", isp}})});
}
