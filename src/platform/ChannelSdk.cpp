#include "platform/ChannelSdk.h"

#include "base/clock.h"
#include "base/lists.h"
#include "base/report.h"

namespace {

struct Reaction {
    const char* action;
    std::vector<const char*> statuses;
};
const Reaction reactions[] = {
    {"pay_function_init", {"PayInit"}},
    {"pay_function_login", {"PayLogin", "PAY_Client", "PAY_RenZheng"}},
    {"open_renzheng", {"PAY_RenZheng"}},
    {"pay_function_logout", {"PayLogout"}},
};
const Reaction leaving{"pay_function_exit", {"PayExit"}};
constexpr std::string_view ofService[] = {"open_kefu", "open_tiwen", "open_svip"};

struct Status {
    double due;
    std::string name, level;
};
std::vector<Status> coming;
Callback listener;

void answer(const char* status, std::string_view field, const Value& value) {
    Value changed = ChannelSdk::answers[status];
    if (changed.isNull()) return;
    changed.set(field, value);
    ChannelSdk::answers.set(status, changed);
}

void react(const Reaction& reaction) {
    for (const char* name : reaction.statuses) {
        const Value& answer = ChannelSdk::answers[name];
        if (answer.isNull()) continue;
        coming.push_back({CacheTimer::time + ChannelSdk::delay, name, toJson(answer)});
        if (answer.s("code") != "1") return;  // a refused login has no customer and no real name
    }
}

}  // namespace

Value ChannelSdk::answers = Value::object({
    {"PayInit", Value::object({{"code", "1"}})},
    {"PayLogin",
     Value::object(
         {{"code", "1"}, {"userId", "demo"}, {"token", "demo"}, {"pid", "9"}, {"gid", "1"}, {"ischeck", true}})},
    {"PAY_Client", Value::object({{"code", "1"}, {"cf", 1}, {"cnum", 0}})},
    {"PAY_RenZheng", Value::object({{"code", "1"},
                                    {"user_type", 1},
                                    {"gift_qualification", 0},
                                    {"anti_addiction", 0},
                                    {"anti_exp_switch", 0},
                                    {"anti_tips_switch", 0},
                                    {"anti_item_switch", 0}})},
    {"PayLogout", Value::object({{"code", "1"}})},
    {"PayExit", Value::object({{"code", "1"}})},
});

void ChannelSdk::call(const std::string& function, const std::string& argument) {
    if (function != "ANEUtils") return;
    Value action = parseJson(argument).value_or(Value());
    if (asked) asked(action);
    if (action.s("action") == "open_renzheng") answer("PAY_RenZheng", "user_type", 1);  // he fills in the form
    if (action.s("action") == leaving.action) question();
    if (has(ofService, action.s("action"))) service();
    for (const Reaction& reaction : reactions)
        if (action.s("action") == reaction.action) react(reaction);
}

void ChannelSdk::leave() { react(leaving); }

void ChannelSdk::sell(const std::string& account) {
    answer("PayLogin", "userId", account);
    for (const char* limit : {"anti_addiction", "gift_qualification", "anti_tips_switch"})
        answer("PAY_RenZheng", limit, 1);
    answer("PAY_RenZheng", "user_type", 0);
    answer("PAY_Client", "svip", 1);
}

void ChannelSdk::listen(const Callback& status) { listener = status; }

void ChannelSdk::poll() {
    for (size_t i = 0; i < coming.size();) {
        if (coming[i].due > CacheTimer::time) {
            ++i;
            continue;
        }
        Status status = std::move(coming[i]);
        coming.erase(coming.begin() + static_cast<ptrdiff_t>(i));
        guarded("channel", [&] { listener(status.name, status.level); });
    }
}
