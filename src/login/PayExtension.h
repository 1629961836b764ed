#pragma once
#include "base/value.h"

#include <string_view>
#include <vector>

// What the game says to the channel's module. Its answers come as statuses, which PayAne hears.
struct PayExtension {
    // Some actions have no params at all: null leaves them out.
    static void tell(std::string_view action, const Value& params = Value::object());

    static void init();
    // Each is "name:value"; others say nothing to the module.
    static void setInvokeArguments(const std::vector<std::string>& arguments);
    static void login(const Value& type = nullptr);

    // What else it takes. The game has no occasion for it; scripts and later callers may.
    static void onCreate() { tell("onCreate"); }
    static void onStart() { tell("onStart"); }
    static void onStop() { tell("onStop"); }
    static void onNewIntent() { tell("onNewIntent"); }
    static void getLoginRecord() { tell("getLoginRecord"); }
    static void enterUserCenter() { tell("pay_function_usercenter"); }
    static void addFloatball() { tell("pay_function_add_floatball"); }
    static void gameLogout() { tell("pay_function_game_logout"); }
    static void SelectServer() { tell("CHOSE_SERVER", nullptr); }
    static void createRole(const std::string& id, const std::string& name, const std::string& zone, int32_t faction);
    static void handleIntent(const Value& intent) { tell("handleIntent", Value::object({{"intent", intent}})); }
    static void onActivityResult(int32_t request, int32_t result, const Value& intent);
    static void onChat(const std::string& type, const std::string& text, const std::string& toId,
                       const std::string& toName, const std::string& toGuild);
    // These have a function of their own in the module.
    static void checkGameUpdate();
    static void willEnterForeground();
    static void openurl(const std::string& url);
};
