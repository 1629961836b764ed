/*
 * Imitates a channel's module with a table of fixed answers. call() picks the reaction to an
 * action and puts its answers into a queue, and poll() later hands those that are due to the
 * listener. So the listener has to be set before the first answer is due. Leaving takes two steps:
 * the action only asks the question, and leave() queues the answer.
 */
#include "platform/ChannelSdk.h"

#include "base/clock.h"
#include "base/lists.h"
#include "base/report.h"

namespace {

// An action, and the names of the answers that the module sends for it.
struct Reaction {
    const char* action;
    std::vector<const char*> answers;
};
const Reaction reactions[] = {
    {"pay_function_init", {"PayInit"}},
    {"pay_function_login", {"PayLogin", "PAY_Client", "PAY_RenZheng"}},
    {"open_renzheng", {"PAY_RenZheng"}},
    {"pay_function_logout", {"PayLogout"}},
};
const Reaction leaving{"pay_function_exit", {"PayExit"}};
constexpr std::string_view serviceActions[] = {"open_kefu", "open_tiwen", "open_svip"};

struct WaitingAnswer {
    double due;  // when it is sent, see CacheTimer::time
    std::string name, json;
};
std::vector<WaitingAnswer> waitingAnswers;
Callback listener;

// Changes one field of an answer, unless a test has removed the answer.
void changeAnswer(const char* name, std::string_view field, const Value& value) {
    Value changed = ChannelSdk::answers[name];
    if (changed.isNull()) return;
    changed.set(field, value);
    ChannelSdk::answers.set(name, changed);
}

// Queues the answers in their listed order and skips those that are null. A failed answer is still
// sent, but ends the list: if "PayLogin" has the code "0", neither "PAY_Client" nor "PAY_RenZheng"
// follows it.
void react(const Reaction& reaction) {
    for (const char* name : reaction.answers) {
        const Value& answer = ChannelSdk::answers[name];
        if (answer.isNull()) continue;
        // The JSON text is made now, so later changes to the answers don't affect what is already
        // waiting.
        waitingAnswers.push_back({CacheTimer::time + ChannelSdk::delay, name, toJson(answer)});
        bool hasFailed = answer.s("code") != "1";
        if (hasFailed) return;  // after a failed login there are no answers about the player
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
    Value call = parseJson(argument).value_or(Value());
    std::string action = call.s("action");
    if (asked) asked(call);
    // A real module would now show a form for the real name. Here the player counts as having filled it in.
    if (action == "open_renzheng") changeAnswer("PAY_RenZheng", "user_type", 1);
    if (action == leaving.action) question();
    if (has(serviceActions, action)) service();
    // This comes after the change of "user_type" above, so that the queued answer already contains
    // it.
    for (const Reaction& reaction : reactions)
        if (action == reaction.action) react(reaction);
}

void ChannelSdk::leave() { react(leaving); }

void ChannelSdk::setAccount(const std::string& account) {
    changeAnswer("PayLogin", "userId", account);
    for (const char* limit : {"anti_addiction", "gift_qualification", "anti_tips_switch"})
        changeAnswer("PAY_RenZheng", limit, 1);
    // Stays 0 until the action "open_renzheng" sets it to 1.
    changeAnswer("PAY_RenZheng", "user_type", 0);
    changeAnswer("PAY_Client", "svip", 1);
}

void ChannelSdk::listen(const Callback& status) { listener = status; }

void ChannelSdk::poll() {
    // The listener may use call(), which can add to the list during this loop. Hence the index
    // instead of an iterator, and the size is read again each time.
    for (size_t i = 0; i < waitingAnswers.size();) {
        if (waitingAnswers[i].due > CacheTimer::time) {
            ++i;
            continue;
        }
        // The answer is taken out before the listener runs, so a nested poll() can't send it
        // twice. The index stays, because the next answer has moved to this place.
        WaitingAnswer answer = std::move(waitingAnswers[i]);
        waitingAnswers.erase(waitingAnswers.begin() + static_cast<ptrdiff_t>(i));
        guarded("channel", [&] { listener(answer.name, answer.json); });
    }
}
