#include "base/value.h"
#include "Server.h"
#include "Web.h"

using namespace demo;

namespace {

constexpr const char* address = "127.0.0.1";

const OnPage servers("phonetool/GetServerList.aspx", [](Server& server) -> Value {
    Value ports = server.ports();
    return std::vector<Value>{Value::object({
        {"Name", "演示一服"},
        {"ID", 1},
        {"OperatorsId", 9},
        {"open_time", 1600000000000.0},
        {"server_statue", 0},
        {"login_type", "true"},
        {"isp", 1},
        {"server", address},
        {"port", ports["login"]},
        {"chatserver", address},
        {"chatport", ports["chat"]},
        {"time", "0"},
        {"flag", "demo"},
        {"vd", 0},
        {"res", "http://" + std::string(address) + ":" + ports.s("web") + "/"},
    })};
});

const OnPage notices("phonetool/Notice.aspx", [](Server& server) -> Value {
    return std::vector<Value>{Value::object(
        {{"Title", "欢迎"}, {"Context", "欢迎来到演示世界。"}, {"time", static_cast<double>(server.now())}})};
});

// Nothing is newer than what was built with this server.
const OnPage version("servertool/Version_upd2.aspx", [](Server&) { return Value::object(); });

const OnPage chatPermission("servertool/forChat.aspx", [](Server&) { return Value::object({{"ischat", 0}}); });
const OnPage token("phonetool/token.aspx", [](Server&) { return Value::object({{"code", 0}}); });

// Reports that nobody here reads.
Value thanks(Server&) { return Value::object(); }
const OnPage errors("phonetool/senderror.aspx", thanks), logins("phonetool/Account_login.aspx", thanks),
    creations("test_data/create_log.aspx", thanks);

}  // namespace
