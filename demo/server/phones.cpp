// Binds a phone number to an account, for which the player gets a gift. The demo world can't send text messages, so the
// verification code comes by the game's own mail.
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
constexpr char veil = 90;  // answers are XORed with this byte, which is "accountveil" in the client's configuration

struct Phones {
    static constexpr const char* saved = "phones";
    std::map<std::string, std::string> bound;  // the phone number of an account
    std::map<std::string, std::string> codes;  // by account: the phone number, directly followed by the code sent to it
    std::map<std::string, int32_t> sent;       // by account: the second in which its last code was sent
};

struct Guesses {
    static constexpr bool passes = true;
    int32_t wrong = 0;  // wrong codes that the player has entered since the last code was sent
};

// Encrypts an answer as the client expects it.
Value veiled(const Value& answer) {
    std::string text = toJson(answer);
    for (char& byte : text) byte = static_cast<char>(byte ^ veil);
    return base64(text);
}
Value refuse(const char* reason) { return veiled(Value::object({{"code", 0}, {"msg", reason}})); }
Value answerYesOrNo(bool isYes) { return veiled(Value::object({{"code", int32_t{isYes}}})); }

// Sends a new code by mail, at most one a minute. `code` and `sentAt` are saved for the account.
Value sendCode(Role& role, const std::string& phone, std::string& code, int32_t& sentAt) {
    constexpr size_t digitsOfPhone = 11;
    constexpr int32_t secondsBetweenCodes = 60;
    if (phone.size() != digitsOfPhone) return refuse("请输入正确的手机号");
    int32_t now = role.server.seconds();
    if (now < sentAt + secondsBetweenCodes) return refuse("请稍后再试");
    sentAt = now;
    role.get<Guesses>().wrong = 0;
    std::string sixDigits = std::to_string(100000 + pick(900000));
    code = phone + sixDigits;
    role.get<Mailbox>().send({.title = "验证码", .text = "您的验证码是" + sixDigits + "，请勿告诉他人。"});
    return answerYesOrNo(true);
}
void sendGift(Role& role) {
    const Value& row = table("other_activity")[activity][0];
    std::vector<ItemCount> items;
    for (int i = 0; i < static_cast<int>(row["award_items"].size()); ++i)
        items.push_back({row["award_items"][i].i(), row["award_num"][i].i()});
    role.get<Mailbox>().send({.title = "绑定手机", .text = "感谢您绑定手机，请查收礼包。", .items = items});
}
// Binds the phone if the player has entered the code that was sent to it. After five wrong codes he has to ask for a
// new code.
Value bindPhone(Role& role, Phones& phones, const std::string& account, const Value& query) {
    constexpr int32_t mostWrong = 5;
    std::string phone = query.s("username");
    std::string& sentCode = phones.codes[account];
    bool isCorrect = !sentCode.empty() && sentCode == phone + query.s("code");
    if (!isCorrect) {
        int32_t wrong = ++role.get<Guesses>().wrong;
        if (wrong >= mostWrong) sentCode.clear();
        return refuse("验证码不正确");
    }
    phones.codes.erase(account);
    phones.bound[account] = phone;
    sendGift(role);
    return answerYesOrNo(true);
}

// Answers the requests with which the client binds a phone. "ac" names the action: "checkbind" asks whether the account
// has a phone, "checkcode" asks for a verification code, and the last one sends the code that the player has entered.
// "logininfo" only reports that somebody has logged in.
const OnPage binding("sdkapi.php", [](Server& server, const Value& query) -> Value {
    std::string name = query.s("userid"), action = query.s("ac");
    if (action == "logininfo") return answerYesOrNo(true);
    auto& phones = server.get<Phones>();
    if (action == "checkbind") return answerYesOrNo(phones.bound.contains(name));
    const Account* account = server.accounts.find(name);
    bool isPlaying = account && account->gate && account->gate->role;
    if (!isPlaying) return refuse("请先进入游戏");
    if (phones.bound.contains(name)) return refuse("这个账号已经绑定了手机");
    Role& role = *account->gate->role;
    if (action == "checkcode") return sendCode(role, query.s("username"), phones.codes[name], phones.sent[name]);
    return bindPhone(role, phones, name, query);
});
const OnActivity page(activity, OnActivity::never);

}  // namespace phones
