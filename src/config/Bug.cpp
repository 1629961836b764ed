#include "config/Bug.h"

#include "base/calendar.h"
#include "config/MobileConfig.h"
#include "platform/Http.h"

void Bug::sendBug(const std::string& name, const std::string& text, bool send) {
    std::string server = MobileConfig::config.s("reportserver");
    if (!send || server.empty()) return;
    Http::send({.url = server + "servertool/data_list2.aspx",
                .query = Value::object({{"account", userid},
                                        {"time", timeText("%Y/%-m/%-d %H:%M:%S")},
                                        {"type", name},
                                        {"text", text},
                                        {"oid", pid},
                                        {"sid", isp}})});
}
