#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "gamedata/UserData.h"
#include "login/TamselUtil.h"
#include "platform/Http.h"
#include "script/registry.h"
#include "world/entities/events.h"
#include "world/events.h"

namespace {

constexpr int pause = 200;  // milliseconds until the account service is asked whether the player may chat

// Reports the player's role to the service that keeps the accounts, in each of the first three scenes. The channel that
// sells the game is told of each new level. The channel only lets the player chat from a certain level on, so the
// client asks again each time whether he may.
struct LoginReport : Owner {
    int reportsLeft = 3;
    int32_t lvl = myself().lvl;

    // Reports the login in the first scenes, and each new level.
    LoginReport() {
        addEvent(Events::minmapChangeid, [this](int32_t) {  // the player has entered another scene
            if (reportsLeft > 0) {
                --reportsLeft;
                send();
            }
            if (!TamselUtil::canTalk) doOnce(pause, [] { TamselUtil::getTalkLevel(myself().lvl, "onEnterScene"); });
        });
        addEvent(Events::playerlvlup, [this] {  // his level has changed
            bool hasRisen = lvl < myself().lvl;
            lvl = myself().lvl;
            if (!hasRisen) return;
            TamselUtil::setRoleData();
            doOnce(pause, [] { TamselUtil::getTalkLevel(myself().lvl, "level"); });
        });
    }
    // Sends the report. The client doesn't need an answer.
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
