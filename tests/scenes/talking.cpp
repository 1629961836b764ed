#include "config/MobileConfig.h"
#include "Deeds.h"
#include "features/chat/ChatLinks.h"
#include "features/chat/ChatVoice.h"
#include "features/chat/events.h"
#include "features/chat/messages.h"
#include "gamedata/ChatObjVO.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "Guilds.h"
#include "log.h"
#include "login/TamselUtil.h"
#include "platform/Socket.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"
#include "velm/StageObj.h"
#include "velm/UILabel.h"
#include "world/player/Player.h"

namespace {

// All lines that come while one listens.
struct Ear : Owner {
    std::vector<ChatObjVO> heard;

    Ear() {
        addEvent(Events::MobileZhuKongChat, [this](const ChatObjVO& line) { heard.push_back(line); });
    }
};

struct Talking : Play {
    std::vector<ChatObjVO>& enterChat(const demo::Role& role) {
        until(
            "he is in the chat", [&] { return role.chat; }, 5);
        return session<Ear>().heard;
    }
};

TEST_F(Talking, WhoWasMutedCantChatBecauseAnotherAccountCould) {
    TamselUtil::canTalk = true;
    server->pages["servertool/forChat.aspx"] = Value::object({{"ischat", 1}});
    enterGame();
    until("it is his own leave that counts", [] { return !TamselUtil::canTalk; });
}

TEST_F(Talking, WhatOneSaysComesBackToAll) {
    enterGame();
    until(
        "he is in the chat", [&] { return server->accounts["test1"].roles[0]->chat; }, 5);
    open("mobileChat");
    waitFor("mobileChat");
    type("mobileChat/lab_input", "大家好/01");
    press(Key::Enter);
    EXPECT_EQ(text("mobileChat/lab_input"), "");
    seconds(1);
    tap("mobileChat/but_dingwei");
    tap("mobileChat/but_6");
    seconds(1);
    tap("mobileChat/btn_biaoqing");
    seconds(.2);
    picture("chat_faces");
    tap("liaotian_jia/but_beibao");
    seconds(.2);
    tap("liaotian_jia/210200001");
    picture("chat_items");
    seconds(.5);
    EXPECT_EQ(text("mobileChat/lab_input"), "[金创药]");
    tap("liaotian_jia/but_zhuangbei");
    seconds(.2);
    picture("chat_equipment");
    DevicePoint weapon = the("liaotian_beibao").devicePlace(40, 90);
    touch(Input::Press, weapon);
    touch(Input::Release, weapon);
    EXPECT_EQ(text("mobileChat/lab_input"), "[金创药][" + myself().eqvoarr[0]->name + "]");
    tap("mobileChat/but_6");
    seconds(1);
    picture("chat_shown");
    tap("mobileChat/btn_yuyin");
    seconds(.5);
    EXPECT_FALSE(session<ChatVoice>().isRecord()) << "a tap is no message";
    tap("mobileChat/btn_biaoqing");
    tap("mobileChat/but_hanghui");
    type("mobileChat/lab_input", "有人吗");
    tap("mobileChat/but_6");
    seconds(.2);
    picture("chat_window");
    EXPECT_EQ(text("mobileChat/lab_input"), "有人吗") << "who has no guild can't talk to it, and keeps what he wrote";
    tap("mobileChat/but_guanbi");
    waitForEnd("mobileChat");
    picture("chat_strip");
}

TEST_F(Talking, WhatIsRefusedStaysWritten) {
    enterGame();
    const auto& heard = enterChat(role());
    UIopenManager::Open({.type = "mobileChat", .action = MenuParams::OPEN, .tag = std::string("不在的人")});
    seconds(1);
    for (const char* typed : {"在吗", "[金创药]"}) {
        if (typed[0] != '[') type("mobileChat/lab_input", typed);
        else {
            tap("mobileChat/btn_biaoqing");
            tap("liaotian_jia/but_beibao");
            tap("liaotian_jia/210200001");
        }
        tap("mobileChat/but_6");
        EXPECT_EQ(text("mobileChat/lab_input"), "");
        seconds(1);
        EXPECT_EQ(text("mobileChat/lab_input"), typed);
        the<UILabel>("mobileChat/lab_input").text("");
    }
    tap("mobileChat/but_shijie");
    type("mobileChat/lab_input", "算了");
    tap("mobileChat/but_6");
    until("he is heard", [&] { return !heard.empty() && heard.back().cont == "算了"; });
    EXPECT_TRUE(heard.back().Flauntarr.empty()) << "he has taken its name out again";

    server->held.insert(sayToWorld);
    seconds(1);
    type("mobileChat/lab_input", "都在吗");
    tap("mobileChat/but_6");
    EXPECT_EQ(text("mobileChat/lab_input"), "");
    expectLog("连接错误");
    server->drop(demo::Door::Chat);
    until("what was lost with the link stands there again", [&] { return text("mobileChat/lab_input") == "都在吗"; });
}

TEST_F(Talking, AVoiceIsHeardOnlyWhereItWasSpoken) {
    enterGame();
    const auto& heard = enterChat(role());
    auto press = [&](const std::string& button) {
        waitFor(button);
        UIBase3D& part = the(button);
        until("nothing else is on its way", [&] { return !part.disabled(); });
        DevicePoint place = part.devicePlace(part.width() / 2, part.height() / 2);
        touch(Input::Press, place);
        seconds(1);
        EXPECT_TRUE(session<ChatVoice>().isRecord());
        return place;
    };
    press("liaotian_xia/btn_yuying");
    for (Input::Kind kind : {Input::Move, Input::Release}) touch(kind, {4, 4});  // he thinks better of it
    EXPECT_FALSE(session<ChatVoice>().isRecord());
    open("mobileChat");
    tap("mobileChat/but_fujin");
    touch(Input::Release, press("mobileChat/btn_yuyin"));
    until("it is heard", [&] { return !heard.empty(); });
    EXPECT_EQ(heard[0].type, ChatObjVO::Near);
    press("mobileChat/btn_yuyin");
    UIopenManager::closeDialog("mobileChat");
    seconds(.5);
    EXPECT_FALSE(session<ChatVoice>().isRecord()) << "the window has gone from under his finger";
}

TEST_F(Talking, WhatIsSpokenIsHeardOrHeIsTold) {
    makeGuild(enterGrown(20));
    const auto& heard = enterChat(role());
    tap("liaotian_xia/btn_yuying");
    seconds(.5);
    tap("liaotian_xia_list/btn_hh");
    auto hold = [&](const char* button, double time = 1) {
        DevicePoint place = the(button).devicePlace(20, 20);
        touch(Input::Press, place);
        seconds(time);
        return place;
    };
    const char* strip = "liaotian_xia/btn_yuying";
    auto speak = [&] { touch(Input::Release, hold(strip)); };
    auto isHeard = [&](size_t lines) {
        until("so much is heard", [&] { return heard.size() == lines; });
        EXPECT_EQ(heard.back().type, ChatObjVO::Guild);
    };
    auto storeAt = [](const Value& url) {
        Value store = MobileConfig::config["voice"];
        store.set("url", url);
        MobileConfig::config.set("voice", store);
    };
    auto silent = std::make_unique<ServerSocket>(0);
    storeAt("http://127.0.0.1:" + std::to_string(silent->port()));
    speak();
    storeAt({});
    speak();
    isHeard(1);
    silent.reset();
    until("the other one couldn't be stored", [] { return isToldOf("语音没有发送成功"); });

    open("mobileChat");
    tap("mobileChat/but_hanghui");
    type("mobileChat/lab_input", "大家好");
    tap("mobileChat/but_6");
    touch(Input::Release, hold("mobileChat/btn_yuyin", .3));  // two lines need a pause between them
    isHeard(3);
    tap("mobileChat/but_guanbi");
    waitForEnd("mobileChat");
    seconds(1);

    expectLog("连接错误");
    DevicePoint place = hold(strip);
    server->drop(demo::Door::Chat);
    seconds(.5);
    touch(Input::Release, place);
    speak();
    EXPECT_TRUE(isToldOf("与聊天服务器的连接已断开"));
    isHeard(4);
}

TEST_F(Talking, ASharedPlaceIsReachedFromEverywhere) {
    enterGrown(30);
    exeChatLink(std::to_string(MAP_CAMP) + ",20,26,&&dw", {});
    waitForScene(MAP_CAMP);
    until("he has walked there", [] { return avatar().pathPosition == Cell{20, 26}; });
}

TEST_F(Talking, NoticesNameMoreThanTheirTexts) {
    demo::Role& role = enterGrown(10);
    const auto& heard = enterChat(role);
    auto announce = [&](int32_t notice, const auto&... values) {
        constexpr int32_t inChat = 100;
        role.chat->send(chatNoticeCame, inChat, notice, values...);
        seconds(.2);
        return heard.empty() ? "" : heard.back().cont;
    };
    EXPECT_NE(announce(309, 1800000000, std::string("青云阁")).find("青云阁"), std::string::npos);
    EXPECT_NE(announce(630, int64_t{77}, std::string("逍遥阁")).find("逍遥阁"), std::string::npos);
    EXPECT_NE(announce(674, std::string("云中剑"), int32_t{MAP_CAMP}, int64_t{5}).find("云中剑"), std::string::npos);
}

TEST_F(Talking, WhoIsOldEnoughHearsOfAGuild) {
    demo::Role& role = enterGrown(9);
    demo::gainExp(role, demo::neededExp(role) + demo::neededBeyond(10));  // he is past the level that it takes
    waitFor("tishi_hanghuituijian/lab_wu");
    seconds(1);
    picture("guild_none_yet");
    waitForEnd("xinjineng");
    tap("tishi_hanghuituijian/btn_1");
    waitFor("chuanghui_chuanghui");
    EXPECT_FALSE(isShown("tishi_hanghuituijian"));
    tap("chuanghui_chuanghui/close");

    open("tuijian");
    waitFor("tishi_hanghuituijian/lab_wu");
    makeGuild(server->accounts.createRole(server->accounts["friend"], {"云中鹤", 1, 1}));
    tap("tishi_hanghuituijian/btn_1");
    waitFor("tishi_hanghuituijian/lab_tj");
    EXPECT_FALSE(isShown("chuanghui_chuanghui")) << "he hasn't seen yet that there is one by now";
}

TEST_F(Talking, AGuildIsFoundedAndGrows) {
    enterGame();
    auto& role = *server->accounts["test1"].roles[0];
    role.get<demo::Bag>().give(1, 500 - role.record.yb);
    role.record.gift = 500000;
    myself().lvl = 20;
    open("hanghui");
    waitFor("hanghui");
    tap("chuanghui_xinjian/btn_chuangjian");
    waitFor("chuanghui_chuanghui");
    seconds(.2);
    type("chuanghui_chuanghui/lab_name", "青石会");
    tap("chuanghui_chuanghui/btn_chuangjian");
    waitFor("xinxitishi");
    EXPECT_TRUE(isToldOf("100元宝创建行会“青石会”"));
    tap("xinxitishi/but_1");
    until("he has a guild", [&] { return myself().familyId != 0; });
    EXPECT_EQ(role.record.yb, 400);
    waitFor("chengweihuizhang");
    seconds(.2);
    tap("chengweihuizhang/btn_queding");
    seconds(1);
    picture("guild_founded");
    EXPECT_EQ(text("hanghui_xinxi/lab_name"), "青石会");
    EXPECT_EQ(server->get<demo::Guilds>().of(role).posts.size(), 1u);
}

}  // namespace
