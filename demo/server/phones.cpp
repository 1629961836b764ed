// Binds phones to accounts. There is no phone here, so the code comes by mail.
#include "base/lists.h"
#include "base/text.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "Server.h"
#include "Web.h"

namespace phones {

using namespace demo;

constexpr int32_t activity = 1022;
constexpr char veil = 90;  // "accountveil" of the client's configuration

struct Phones {
    static constexpr const char* saved = "phones";
    std::map<std::string, std::string> bound, codes;  // by the account; a code stands behind the phone that has got it
    std::map<std::string, int32_t> sent;              // when its last code went out
};

struct Guesses {
    static constexpr bool passes = true;
    int32_t wrong = 0;  // at his last code
};

Value veiled(const Value& answer) {
    std::string text = toJson(answer);
    for (char& byte : text) byte = static_cast<char>(byte ^ veil);
    return base64(text);
}
Value refuse(const char* why) { return veiled(Value::object({{"code", 0}, {"msg", why}})); }
Value done(bool on = true) { return veiled(Value::object({{"code", int32_t{on}}})); }

Value sendCode(Role& role, const std::string& phone, std::string& code, int32_t& sent) {
    constexpr size_t digits = 11;
    constexpr int32_t between = 60;
    if (phone.size() != digits) return refuse("请输入正确的手机号");
    if (int32_t now = role.server.seconds(); now < sent + between) return refuse("请稍后再试");
    else sent = now;
    role.get<Guesses>().wrong = 0;
    std::string number = std::to_string(100000 + pick(900000));
    code = phone + number;
    role.get<Mailbox>().send({.title = "验证码", .text = "您的验证码是" + number + "，请勿告诉他人。"});
    return done();
}
Value bindPhone(Role& role, Phones& phones, const std::string& account, const Value& query) {
    constexpr int32_t most = 5;
    std::string& code = phones.codes[account];
    if (code.empty() || code != query.s("username") + query.s("code")) {
        if (++role.get<Guesses>().wrong >= most) code.clear();
        return refuse("验证码不正确");
    }
    phones.codes.erase(account);
    phones.bound[account] = query.s("username");
    const Value& row = table("other_activity")[activity][0];
    std::vector<ItemCount> items;
    for (int i = 0; i < static_cast<int>(row["award_items"].size()); ++i)
        items.push_back({row["award_items"][i].i(), row["award_num"][i].i()});
    role.get<Mailbox>().send({.title = "绑定手机", .text = "感谢您绑定手机，请查收礼包。", .items = items});
    return done();
}

const OnPage binding("sdkapi.php", [](Server& server, const Value& query) -> Value {
    std::string name = query.s("userid"), action = query.s("ac");
    if (action == "logininfo") return done();
    auto& phones = server.get<Phones>();
    if (action == "checkbind") return done(phones.bound.contains(name));
    const Account* account = server.accounts.find(name);
    if (!account || !account->gate || !account->gate->role) return refuse("请先进入游戏");
    if (phones.bound.contains(name)) return refuse("这个账号已经绑定了手机");
    Role& role = *account->gate->role;
    if (action == "checkcode") return sendCode(role, query.s("username"), phones.codes[name], phones.sent[name]);
    return bindPhone(role, phones, name, query);
});
const OnActivity page(activity, OnActivity::never);

}  // namespace phones
