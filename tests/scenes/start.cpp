#include "Play.h"

namespace {

TEST_F(Play, ThereIsSomethingToLookAtFromTheStart) {
    start();
    seconds(0.5);
    picture("splash");
}

TEST_F(Play, AnAccountFromTheCommandLineLogsInByItself) {
    start(Value::object({{"userid", "test1"}}));
    until("the gate knows the account", [&] { return server->accounts["test1"].gate != nullptr; });
}

TEST_F(Play, DevelopersHideWhatTheyDoNotNeed) {
    start(Value::object({{"debug", 1}}));
    waitFor("MobileDebugPanel");
    picture("debug");
}

}  // namespace
