#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "gamedata/UserData.h"
#include "platform/Http.h"
#include "script/registry.h"
#include "world/events.h"

namespace {

// The service that keeps the accounts hears who has come, with each of the first scenes. Nobody waits for its answer.
struct LoginReport : Owner {
    int left = 3;

    LoginReport() {
        addEvent(Events::minmapChangeid, [this](int32_t) {
            if (left > 0) --left, send();
        });
    }
    static void send() {
        const Value& config = MobileConfig::config;
        Http::send({.url = config.s("accountserver", config.s("server")) + "sdkapi.php",
                    .query = Value::object({{"uid", ServerConfig::userID},
                                            {"ac", "logininfo"},
                                            {"pid", config["pid"]},
                                            {"rolename", myself().nickname},
                                            {"roleid", std::to_string(myself().id)},
                                            {"serverid", ServerConfig::isp},
                                            {"appid", MobileConfig::appid()}})});
    }
};

const Controller<LoginReport> entered;

}  // namespace
