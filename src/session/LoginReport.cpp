#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "gamedata/UserData.h"
#include "login/TamselUtil.h"
#include "platform/Http.h"
#include "script/registry.h"
#include "world/entities/events.h"
#include "world/events.h"

namespace {

constexpr int pause = 200;  // milliseconds until the service is asked about the chat

// The service that keeps the accounts hears who has come, with each of the first scenes. Nobody waits for its answer.
// The channel hears of each new level; who was too low to chat may do so from now on.
struct LoginReport : Owner {
    int left = 3;
    int32_t lvl = myself().lvl;

    LoginReport() {
        addEvent(Events::minmapChangeid, [this](int32_t) {
            if (left > 0) {
                --left;
                send();
            }
            if (!TamselUtil::canTalk) doOnce(pause, [] { TamselUtil::getTalkLevel(myself().lvl, "onEnterScene"); });
        });
        addEvent(Events::playerlvlup, [this] {
            bool hasRisen = lvl < myself().lvl;
            lvl = myself().lvl;
            if (!hasRisen) return;
            TamselUtil::setRoleData();
            doOnce(pause, [] { TamselUtil::getTalkLevel(myself().lvl, "level"); });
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

const Controller<LoginReport> loginReport;

}  // namespace
