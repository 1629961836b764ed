#include "platform/ChannelSdk.h"

#include "base/files.h"
#include "base/Log.h"
#include "config/GlobalConfig.h"
#include "config/ServerConfig.h"
#include "gamedata/UserData.h"
#include "platform/Application.h"
#include "Play.h"

#include <filesystem>

namespace {

std::vector<std::string> actions;  // what the client has asked the channel's module to do

// Tests the game as it is published by a sales channel. The channel has its own accounts, and the client uses a module
// of the channel to log in.
struct Channel : Play {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto leaveQuestion = "Malert";
    static constexpr auto stayButton = "Malert/取消";
    static constexpr auto leaveButton = "Malert/确定";
    static constexpr auto backButton = "chuangjue/btn_fh";
    static constexpr auto loginWindow = "denglu";
    static constexpr auto loginButton = "denglu/btn_denglu";
    static constexpr auto playButton = "denglu2/clip_game";
    static constexpr auto newsWindow = "gonggao";
    static constexpr auto closeNewsButton = "gonggao/btn_close";

    Channel() {
        ChannelSdk::asked = [](const Value& action) { actions.push_back(action.s("action")); };
    }
    ~Channel() override {
        ChannelSdk::answers = usual;
        ChannelSdk::delay = 0;
        ChannelSdk::asked = nullptr;
        Application::modules.clear();
        actions.clear();
        GlobalConfig::isHasFlaot = false;
    }
    void logIn() {
        start();
        Application::modules = {"channel"};
        waitFor(loginWindow);
    }
    // Closes the news and connects to the selected server, which lists the player's characters.
    void chooseServer() {
        waitFor(newsWindow);
        tap(closeNewsButton);
        tap(playButton);
        waitFor(chooseCharacterWindow);
    }
    const Value usual = ChannelSdk::answers;  // what the module answers unless a test changes it
};

TEST_F(Channel, TheBackButtonLogsThePlayerOut) {
    logIn();
    chooseServer();
    EXPECT_TRUE(server->accounts["demo"].gate);
    EXPECT_EQ(ServerConfig::cm, 1) << "the channel knows the player's real name";

    // The phone opens the game with a link. The client passes the link on to the module.
    game->window.happen({.kind = Input::Opened, .text = "demo://gift"});
    frames(2);
    EXPECT_EQ(actions.back(), "handleOpenURL");

    // The back button leads to the login window, and the module logs the player in again.
    actions.clear();
    tap(backButton);
    waitFor(loginWindow);
    chooseServer();
    EXPECT_EQ(actions, (std::vector<std::string>{"pay_function_logout", "pay_function_init", "pay_function_args",
                                                 "pay_function_login"}));
}

TEST_F(Channel, ACharacterGetsARewardWhenThePlayerHasConfirmedHisRealName) {
    ChannelSdk::answers.set(
        "PAY_RenZheng",
        Value::object({{"code", "1"}, {"user_type", 1}, {"gift_qualification", 1}, {"anti_addiction", 1}}));
    logIn();
    chooseServer();
    tap(enterGameButton);
    until("the character can claim the reward", [] { return hasSession() && session<UserData>().fangAwardState == 1; });
}

TEST_F(Channel, TheBackKeyOfThePhoneAsksBeforeItEndsTheGame) {
    logIn();
    chooseServer();
    press(Key::Back);
    press(Key::Back);
    waitFor(leaveQuestion);
    picture("channel_leaves");
    tap(stayButton);
    waitForEnd(leaveQuestion);
    EXPECT_FALSE(Application::exiting);
    press(Key::Back);
    waitFor(leaveQuestion);
    tap(leaveButton);
    frames(2);
    EXPECT_TRUE(std::exchange(Application::exiting, false));
}

// The module can show a window of its own in which the player changes his account. The game then needs no logout.
TEST_F(Channel, TheBackButtonLeadsToTheServersIfTheChannelHasAnAccountWindow) {
    ChannelSdk::answers.set("PayInit", Value::object({{"code", "1"}, {"hasFloat", true}}));
    logIn();
    chooseServer();
    actions.clear();
    tap(backButton);
    chooseServer();
    EXPECT_TRUE(actions.empty());
    EXPECT_EQ(ServerConfig::cm, 1) << "the player isn't asked for his real name again";
}

TEST_F(Channel, ThePlayerCanTryToLogInAgainAfterEachAnswer) {
    // The login server refuses the account.
    server->pages["phonetool/token.aspx"] = Value::object({{"code", 7}});
    logIn();
    waitFor(messageWindow);
    picture("channel_refused");
    tap(yesButton);
    seconds(1);  // two quick taps would count as one
    server->pages.clear();

    // The module refuses the player, or gives an empty answer.
    for (const char* code : {"0", ""}) {
        actions.clear();
        ChannelSdk::answers.set("PayLogin", *code ? Value::object({{"code", code}}) : Value());
        tap(loginButton);
        seconds(1);
        EXPECT_EQ(actions.size(), 3u) << "the client calls the module again: its start, its parameters and its login";
    }

    // The module answers after three seconds.
    ChannelSdk::answers = usual;
    ChannelSdk::delay = 3000;
    tap(loginButton);
    chooseServer();
}

TEST_F(Channel, TokensAndKeysAreNeitherLoggedNorSaved) {
    static std::string logged;
    static auto before = Log::send;
    Log::send = [](Log::Severity severity, const std::string& line) {
        logged += line;
        before(severity, line);
    };

    // The module answers with a token, and the list of servers contains a key.
    Value login = usual["PayLogin"];
    login.set("token", "hidden-token");
    ChannelSdk::answers.set("PayLogin", login);
    server->pages["phonetool/GetServerList.aspx"] =
        std::vector<Value>{Value::object({{"Name", "一服"},
                                          {"server", "127.0.0.1"},
                                          {"port", server->port(demo::Door::Login)},
                                          {"flag", "hidden-key"},
                                          {"res", "http://127.0.0.1:" + server->ports().s("web") + "/"}})};
    logIn();
    chooseServer();

    // The token and the key are neither in the log nor in the saved files.
    Log::send = before;
    EXPECT_EQ(ServerConfig::flag, "hidden-key");
    EXPECT_EQ(logged.find("hidden"), std::string::npos) << logged;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder + "/storage"))
        EXPECT_EQ(readFile(entry.path()).value_or("").find("hidden-"), std::string::npos) << entry.path();
}

}  // namespace
