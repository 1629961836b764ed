#include "Play.h"

namespace {

TEST_F(Play, TheLoadingScreenShowsFromTheStart) {
    start();
    seconds(0.5);
    picture("loading");
}

TEST_F(Play, AnAccountFromTheCommandLineLogsInByItself) {
    start(Value::object({{"userid", "test1"}}));
    until("the gate knows the account", [&] { return server->accounts["test1"].gate != nullptr; });
}

}  // namespace
