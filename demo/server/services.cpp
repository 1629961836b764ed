// The pages of the web server that the client reads: the list of servers, the notices and the latest version.
#include "base/value.h"
#include "gamedata/Definitions.h"
#include "Server.h"
#include "Web.h"

namespace services {

using namespace demo;

constexpr const char* address = "127.0.0.1";

// The list of servers that the player can choose. All of them lead into the same world. "my_service" is the time at
// which the player's account was last on the server; the client preselects the latest one.
const OnPage servers("phonetool/GetServerList.aspx", [](Server& server, const Value& query) -> Value {
    Value ports = server.ports(), servers = Value::list();
    auto account = server.accounts.find(query.s("account"));
    for (int32_t isp : Account::servers) {
        int32_t lastLogin = 0;  // 0: the account has no characters there
        if (account)
            for (const auto& role : account->rolesOf(isp)) lastLogin = std::max(lastLogin, role->lastLoginTime);
        servers.push(Value::object({
            {"Name", table("qufu_show")[isp]},
            {"ID", isp},
            {"OperatorsId", 9},
            {"open_time", 1600000000000.0 + isp},
            {"my_service", lastLogin},
            {"server_statue", 0},
            {"login_type", "true"},
            {"isp", isp},
            {"server", address},
            {"port", ports["login"]},
            {"chatserver", address},
            {"chatport", ports["chat"]},
            {"time", "0"},
            {"flag", "demo"},
            {"vd", 0},
            {"res", "http://" + std::string(address) + ":" + ports.s("web") + "/"},
        }));
    }
    return servers;
});

Value notice(const char* title, const char* text) {
    return Value::object({{"Title", title}, {"Context", text}, {"time", "2026-12-20 10:00"}});
}
const OnPage notices("phonetool/Notice.aspx", [](Server&) -> Value {
    return std::vector<Value>{
        notice(
            "欢迎来到演示世界",
            "<font color='#FFD24A' size='24'>各位勇士：</font>\n\n欢迎来到演示世界！这里的一切都在你自己的电脑上运行，"
            "角色会保存下来，明天还可以继续冒险。\n\n<font color='#80FB5E'>祝你旅途愉快！</font>"),
        notice("新手指引",
               "一、选择服务器，点击<font color='#FFD24A'>进入游戏</font>。\n二、选择性别和职业，取一个响亮的名字。\n"
               "三、点击地面行走，点击怪物战斗。\n四、战士近身搏斗，法师远程施法，道士召唤助手。")};
});

// The version for updates. The answer is empty, because this server offers no update.
const OnPage version("servertool/Version_upd2.aspx", [](Server&) { return Value::object(); });

const OnPage chatPermission("servertool/forChat.aspx", [](Server&) { return Value::object({{"ischat", 0}}); });
const OnPage token("phonetool/token.aspx", [](Server&) { return Value::object({{"code", 0}}); });

// The client reports errors, logins and new characters to these pages. The reports aren't stored.
Value emptyAnswer(Server&) { return Value::object(); }
const OnPage errors("phonetool/senderror.aspx", emptyAnswer), logins("phonetool/Account_login.aspx", emptyAnswer),
    creations("test_data/create_log.aspx", emptyAnswer);

}  // namespace services
