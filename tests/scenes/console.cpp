#include "config/Config.h"
#include "gamedata/DateUtil.h"
#include "gamedata/UserData.h"
#include "platform/Http.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"
#include "world/entities/ThingSprite.h"

namespace {

// Developers type commands such as "@level 12" into the chat.
struct Console : Play, Owner {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto chatWindow = "mobileChat";
    static constexpr auto sendButton = "liaotian/but_6";
    static constexpr auto chatInput = "liaotian/lab_input";

    ~Console() override { Config::isDebug = false; }

    void say(const std::string& order) {
        if (!UIopenManager::isOpen(chatWindow)) {
            UIopenManager::Open({chatWindow});
            seconds(.5);
        }
        type(chatInput, order);
        tap(sendButton);
    }
    // Loads a page, and returns its text or the error.
    std::string fetch(const std::string& url) {
        std::optional<HttpAnswer> answer;
        answered = &answer;
        Http::send({.url = url}, then([this](const HttpAnswer& came) { *answered = came; }));
        until("there is an answer", [&] { return answer.has_value(); });
        return answer->ok() ? answer->body : answer->error;
    }
    std::optional<HttpAnswer>* answered = nullptr;  // where fetch() expects the answer
};

TEST_F(Console, CommandsAreCarriedOutAndNotSentToOtherPlayers) {
    enterGame();
    say("@show");
    until(
        "the chat shows the version", [&] { return isToldOf("客户端:2020/12/8 服务器:2027"); }, 3);
    say("@shownum");
    until(
        "the chat shows the number of players on the server", [&] { return isToldOf("服务器人数 1"); }, 5);

    // "@adduser 3" shows three more players, whose ids begin with 1000.
    constexpr ThingKey thirdPlayer{AnKind::T_THING, 1002};
    say("@fps");
    say("@adduser 3");
    seconds(5);
    EXPECT_TRUE(session<ThingSprite>().getThing(thirdPlayer));
    picture("console");
    say("@adduser 0");
    EXPECT_FALSE(session<ThingSprite>().getThing(thirdPlayer));

    // Misspelled commands and commands for the graphics
    for (const char* order : {"@Show", "@", "@ show", "@mapdata", "@vis2d", "@skilleff", "@addtex", "@add",
                              "@color 0 127 40 1", "@maxtex 1", "@rtt 1", "@starts", "@addeff 5", "@showfight 17"}) {
        say(order);
        seconds(.2);
    }
    EXPECT_FALSE(isToldOf("@")) << "no command is shown as a message of the chat";
    say("@color 0 127 0 1");  // resets the colours for the next tests
    say("@level 12");
    say("@day 20");
    until(
        "the server has changed the level and the day, which the client counts from 0",
        [] { return myself().lvl == 12 && DateUtil::kfDayNum() == 19; }, 5);
}

TEST_F(Console, AWebPageShowsTheFilesToDevelopersOnly) {
    const std::string page = "http://127.0.0.1:8060/app/", file = "application.json";
    enterGame();
    say("@debug");
    EXPECT_EQ(fetch(page).find(file), std::string::npos);
    Config::isDebug = true;
    say("@debug");
    EXPECT_NE(fetch(page).find(file), std::string::npos);
}

}  // namespace
