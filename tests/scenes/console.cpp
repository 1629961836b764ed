#include "config/Config.h"
#include "gamedata/DateUtil.h"
#include "gamedata/UserData.h"
#include "platform/Http.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"
#include "world/entities/ThingSprite.h"

namespace {

struct Console : Play, Owner {
    ~Console() override { Config::isDebug = false; }

    // As a developer does it: into the chat.
    void say(const std::string& order) {
        if (!UIopenManager::isOpen("mobileChat")) {
            UIopenManager::Open({"mobileChat"});
            seconds(.5);
        }
        type("liaotian/lab_input", order);
        tap("liaotian/but_6");
    }
    std::string fetch(const std::string& url) {
        std::optional<HttpAnswer> answer;
        answered = &answer;
        Http::send({.url = url}, then([this](const HttpAnswer& came) { *answered = came; }));
        until("there is an answer", [&] { return answer.has_value(); });
        return answer->ok() ? answer->body : answer->error;
    }
    std::optional<HttpAnswer>* answered = nullptr;
};

TEST_F(Console, OrdersAreFollowedAndNeverSaid) {
    enterGame();
    say("@show");
    until(
        "it tells the version", [&] { return isToldOf("客户端:2020/12/8 服务器:2027"); }, 3);
    say("@shownum");
    until(
        "the server has told", [&] { return isToldOf("服务器人数 1"); }, 5);
    say("@fps");
    say("@adduser 3");
    seconds(5);
    EXPECT_TRUE(session<ThingSprite>().getThing({AnKind::T_THING, 1002}));
    picture("console");
    say("@adduser 0");
    EXPECT_FALSE(session<ThingSprite>().getThing({AnKind::T_THING, 1002}));
    for (const char* order : {"@Show", "@", "@ show", "@mapdata", "@vis2d", "@skilleff", "@addtex", "@add",
                              "@color 0 127 40 1", "@maxtex 1", "@rtt 1", "@starts", "@addeff 5", "@showfight 17"}) {
        say(order);
        seconds(.2);
    }
    EXPECT_FALSE(isToldOf("@")) << "none of it was said";
    say("@color 0 127 0 1");  // the scenes of later tests are seen as they are
    say("@level 12");
    say("@day 20");
    until(
        "the server has followed", [] { return myself().lvl == 12 && DateUtil::kfDayNum() == 19; }, 5);
}

TEST_F(Console, FilesAreShownToDevelopersOnly) {
    enterGame();
    say("@debug");
    EXPECT_EQ(fetch("http://127.0.0.1:8060/app/").find("application.json"), std::string::npos);
    Config::isDebug = true;
    say("@debug");
    EXPECT_NE(fetch("http://127.0.0.1:8060/app/").find("application.json"), std::string::npos);
}

}  // namespace
