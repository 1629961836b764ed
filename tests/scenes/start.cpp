/*
 * Runs the client against a test server and checks what a player meets around the login: the first
 * picture, the automatic login, saved characters and settings, the redrawn scene, the update
 * notice and the debug panel. Whatever the client should find at its start is passed to start() or
 * put on the server before it. The tests of saved state change a value, restart the server or the
 * client, and look again.
 */
#include "Bag.h"
#include "config/Setting.h"
#include "pictures.h"
#include "Play.h"
#include "velm/UILabel.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

// Components of the windows that the tests use
constexpr auto accountPage = "denglu1";
constexpr auto debugPanel = "MobileDebugPanel";
constexpr auto updateNotice = "Malert";
constexpr auto updateText = "Malert/text";
constexpr auto laterUpdateButton = "Malert/取消";

TEST_F(Play, ShowsAPictureAtOnceWhenTheGameStarts) {
    start();
    seconds(0.5);
    picture("splash");
}

TEST_F(Play, LogsInAutomaticallyWithAnAccountFromTheLaunchParameters) {
    start(Value::object({{"userid", "test1"}}));
    until("the gate knows the account", [&] { return server->accounts["test1"].gate != nullptr; });
}

TEST_F(Play, TheServerSavesCharactersWhenItIsRestarted) {
    enterGame();
    role().record.lvl = 7;
    startServer();
    enterGame();
    EXPECT_EQ(role().record.lvl, 7);
}

TEST_F(Play, MusicThatWasSwitchedOffIsStillOffAtTheNextLogin) {
    enterGame();
    FuzhuDatacontrol::arr[FuzhuDatacontrol::musicOpen] = 0;
    // Must be sent before stop(), because the next start has to find the saved setting.
    SendEvent(Events::s_savefuzhudata);  // saves the settings for automatic fights
    stop();
    start();
    waitFor(accountPage);
    EXPECT_EQ(Setting::musicVolume, 0);
}

TEST_F(Play, TheSceneIsDrawnAgainAfterTheGraphicsContextWasLost) {
    enterGame();
    seconds(1);
    auto drawn = [this](const char* name) {
        picture(name);
        return drawnPixels().bytes;
    };
    std::string before = drawn("device_before");
    game->window.loseContext();
    seconds(1);
    std::string after = drawn("device_reset");
    // Ends the test on different sizes, as the loop below uses one index for both pictures.
    ASSERT_EQ(before.size(), after.size());

    // Animations go on, so not every byte is the same.
    size_t similar = 0;
    // Without the casts a signed char would turn the close values 127 and 128 into 127 and -128, a
    // difference of 255 instead of 1.
    for (size_t i = 0; i < before.size(); ++i) similar += std::abs(uint8_t(before[i]) - uint8_t(after[i])) < 30;
    EXPECT_GT(double(similar) / double(before.size()), .85);
}

TEST_F(Play, ALongNoticeOfANewVersionFitsBetweenItsTitleAndItsButtons) {
    std::string news = "新版本";
    for (int i = 1; i <= 12; ++i) news += "\n" + std::to_string(i) + ". 修复了一些已知问题，优化了战斗手感";
    Value newest = Value::object({{"v", "1.0.999999999"}, {"link", "http://127.0.0.1/"}, {"info", news}});
    server->pages["servertool/Version_upd2.aspx"] = Value::object({{"verobj", toJson(newest)}});
    start();
    waitFor(updateNotice);
    seconds(1);
    picture("update_notice");
    const auto& text = the<UILabel>(updateText);
    EXPECT_LE(text.textHeight(), text.height());
    tap(laterUpdateButton);
    waitFor(accountPage);
}

TEST_F(Play, DevelopersGetAPanelWithDebugSettings) {
    start(Value::object({{"debug", 1}}));
    waitFor(debugPanel);
    picture("debug");
}

}  // namespace
