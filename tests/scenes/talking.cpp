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

// Collects all lines that the client gets from the chat.
struct ChatListener : Owner {
    std::vector<ChatObjVO> heard;

    ChatListener() {
        addEvent(Events::MobileZhuKongChat, [this](const ChatObjVO& line) { heard.push_back(line); });
    }
};

// The chat: texts, voice messages and notices of the server.
struct Talking : Play {
    // Components of the windows that the tests use
    static constexpr auto guildOfferWindow = "tuijian";
    static constexpr auto chatWindow = "mobileChat";
    static constexpr auto chatInput = "mobileChat/lab_input";
    static constexpr auto sendButton = "mobileChat/but_6";
    static constexpr auto shareCellButton = "mobileChat/but_dingwei";
    static constexpr auto moreButton = "mobileChat/btn_biaoqing";
    static constexpr auto voiceButton = "mobileChat/btn_yuyin";
    static constexpr auto guildChannelTab = "mobileChat/but_hanghui";
    static constexpr auto worldChannelTab = "mobileChat/but_shijie";
    static constexpr auto nearbyChannelTab = "mobileChat/but_fujin";
    static constexpr auto closeChatButton = "mobileChat/but_guanbi";
    static constexpr auto bagTab = "liaotian_jia/but_beibao";
    static constexpr auto equipmentTab = "liaotian_jia/but_zhuangbei";
    static constexpr auto potionInChat = "liaotian_jia/210200001";
    static constexpr auto equipmentInChat = "liaotian_beibao";
    static constexpr auto quickVoiceButton = "liaotian_xia/btn_yuying";
    static constexpr auto quickGuildChannelButton = "liaotian_xia_list/btn_hh";
    static constexpr auto guildOffer = "tishi_hanghuituijian";
    static constexpr auto noGuildLabel = "tishi_hanghuituijian/lab_wu";
    static constexpr auto offeredGuildLabel = "tishi_hanghuituijian/lab_tj";
    static constexpr auto acceptGuildOfferButton = "tishi_hanghuituijian/btn_1";
    static constexpr auto newSkillNotice = "xinjineng";
    static constexpr auto newGuildWindow = "chuanghui_chuanghui";
    static constexpr auto closeNewGuildButton = "chuanghui_chuanghui/close";
    static constexpr auto guildNameInput = "chuanghui_chuanghui/lab_name";
    static constexpr auto confirmNewGuildButton = "chuanghui_chuanghui/btn_chuangjian";
    static constexpr auto foundGuildButton = "chuanghui_xinjian/btn_chuangjian";
    static constexpr auto guildWindow = "hanghui";
    static constexpr auto guildNameLabel = "hanghui_xinxi/lab_name";
    static constexpr auto newLeaderWindow = "chengweihuizhang";
    static constexpr auto closeNewLeaderButton = "chengweihuizhang/btn_queding";

    // Waits until the player is in the chat. The returned list gets all lines that come afterwards.
    std::vector<ChatObjVO>& enterChat(const demo::Role& role) {
        until(
            "the player is in the chat", [&] { return role.chat; }, 5);
        return session<ChatListener>().heard;
    }
};

TEST_F(Talking, ANewLoginAsksAgainWhetherThePlayerMayChat) {
    TamselUtil::canTalk = true;  // another account, which was logged in before, could chat
    server->pages["servertool/forChat.aspx"] = Value::object({{"ischat", 1}});
    enterGame();
    until("the client knows that this account can't chat", [] { return !TamselUtil::canTalk; });
}

TEST_F(Talking, ThePlayerSendsTextsItemsAndEquipment) {
    enterGame();
    until(
        "the player is in the chat", [&] { return server->accounts["test1"].roles[0]->chat; }, 5);
    open(chatWindow);
    waitFor(chatWindow);
    type(chatInput, "大家好/01");
    press(Key::Enter);
    EXPECT_EQ(text(chatInput), "");
    seconds(1);
    tap(shareCellButton);
    tap(sendButton);
    seconds(1);

    // The player adds an item and a worn piece of equipment to his text.
    tap(moreButton);
    seconds(.2);
    picture("chat_faces");
    tap(bagTab);
    seconds(.2);
    tap(potionInChat);
    picture("chat_items");
    seconds(.5);
    EXPECT_EQ(text(chatInput), "[金创药]");
    tap(equipmentTab);
    seconds(.2);
    picture("chat_equipment");
    DevicePoint weapon = the(equipmentInChat).devicePlace(40, 90);
    touch(Input::Press, weapon);
    touch(Input::Release, weapon);
    EXPECT_EQ(text(chatInput), "[金创药][" + myself().eqvoarr[0]->name + "]");
    tap(sendButton);
    seconds(1);
    picture("chat_shown");

    // A voice message is recorded while the button is held. A short tap records nothing.
    tap(voiceButton);
    seconds(.5);
    EXPECT_FALSE(session<ChatVoice>().isRecord());

    // A player without a guild can't write to the guild channel. His text stays in the field.
    tap(moreButton);
    tap(guildChannelTab);
    type(chatInput, "有人吗");
    tap(sendButton);
    seconds(.2);
    picture("chat_window");
    EXPECT_EQ(text(chatInput), "有人吗");
    tap(closeChatButton);
    waitForEnd(chatWindow);
    picture("chat_strip");
}

TEST_F(Talking, ATextThatWasntSentComesBackIntoTheInputField) {
    enterGame();
    const auto& heard = enterChat(role());

    // The player writes to somebody who isn't in the game: first words, then an item. Both come back into the field.
    UIopenManager::Open({.type = chatWindow, .action = MenuParams::OPEN, .tag = std::string("不在的人")});
    seconds(1);
    const std::string words = "在吗", item = "[金创药]";
    for (const std::string& typed : {words, item}) {
        if (typed == words) type(chatInput, typed);
        else {
            tap(moreButton);
            tap(bagTab);
            tap(potionInChat);
        }
        tap(sendButton);
        EXPECT_EQ(text(chatInput), "");
        seconds(1);
        EXPECT_EQ(text(chatInput), typed);
        the<UILabel>(chatInput).text("");
    }

    // The player sends a text to all players. The item that he had added to his last text isn't sent with it.
    tap(worldChannelTab);
    type(chatInput, "算了");
    tap(sendButton);
    until("the text is sent", [&] { return !heard.empty() && heard.back().cont == "算了"; });
    EXPECT_TRUE(heard.back().Flauntarr.empty());

    // The connection is lost before the server has got the next text, so the text comes back into the field.
    server->held.insert(sayToWorld);
    seconds(1);
    type(chatInput, "都在吗");
    tap(sendButton);
    EXPECT_EQ(text(chatInput), "");
    expectLog(connectionError);
    server->drop(demo::Door::Chat);
    until("the text is in the field again", [&] { return text(chatInput) == "都在吗"; });
}

TEST_F(Talking, AVoiceMessageIsSentOnlyWhenTheFingerIsLiftedOverItsButton) {
    enterGame();
    const auto& heard = enterChat(role());
    // Holds a button of the chat, so that the client records. Returns the place of the finger.
    auto hold = [&](const std::string& button) {
        waitFor(button);
        UIBase3D& part = the(button);
        until("the last voice message is sent", [&] { return !part.disabled(); });
        DevicePoint place = part.devicePlace(part.width() / 2, part.height() / 2);
        touch(Input::Press, place);
        seconds(1);
        EXPECT_TRUE(session<ChatVoice>().isRecord());
        return place;
    };
    hold(quickVoiceButton);
    for (Input::Kind kind : {Input::Move, Input::Release}) touch(kind, {4, 4});  // lifted elsewhere, which cancels it
    EXPECT_FALSE(session<ChatVoice>().isRecord());
    open(chatWindow);
    tap(nearbyChannelTab);
    touch(Input::Release, hold(voiceButton));
    until("the voice message is sent", [&] { return !heard.empty(); });
    EXPECT_EQ(heard[0].type, ChatObjVO::Near);
    hold(voiceButton);
    UIopenManager::closeDialog(chatWindow);
    seconds(.5);
    EXPECT_FALSE(session<ChatVoice>().isRecord()) << "closing the window cancels the message";
}

TEST_F(Talking, ThePlayerIsToldWhenAVoiceMessageCouldntBeSent) {
    makeGuild(enterGrown(20));
    const auto& heard = enterChat(role());
    tap(quickVoiceButton);
    seconds(.5);
    tap(quickGuildChannelButton);
    // Holds a button for some seconds. Returns the place of the finger.
    auto hold = [&](const char* button, double time = 1) {
        DevicePoint place = the(button).devicePlace(20, 20);
        touch(Input::Press, place);
        seconds(time);
        return place;
    };
    auto speak = [&] { touch(Input::Release, hold(quickVoiceButton)); };
    auto expectLines = [&](size_t lines) {
        until("this number of lines has come", [&] { return heard.size() == lines; });
        EXPECT_EQ(heard.back().type, ChatObjVO::Guild);
    };
    // Sets the web address at which voice messages are stored.
    auto storeAt = [](const Value& url) {
        Value store = MobileConfig::config["voice"];
        store.set("url", url);
        MobileConfig::config.set("voice", store);
    };

    // The first voice message is sent to a web server that doesn't answer. The second message needn't wait for that.
    auto silent = std::make_unique<ServerSocket>(0);
    storeAt("http://127.0.0.1:" + std::to_string(silent->port()));
    speak();
    storeAt({});
    speak();
    expectLines(1);
    silent.reset();
    until("the player is told that the first message wasn't sent", [] { return isToldOf("语音没有发送成功"); });

    // The player sends a text and a voice message from the window of the chat.
    open(chatWindow);
    tap(guildChannelTab);
    type(chatInput, "大家好");
    tap(sendButton);
    touch(Input::Release, hold(voiceButton, .3));  // the server accepts two lines only with a pause between them
    expectLines(3);
    tap(closeChatButton);
    waitForEnd(chatWindow);
    seconds(1);

    // The connection to the chat server is lost while the player speaks.
    expectLog(connectionError);
    DevicePoint place = hold(quickVoiceButton);
    server->drop(demo::Door::Chat);
    seconds(.5);
    touch(Input::Release, place);
    speak();
    EXPECT_TRUE(isToldOf("与聊天服务器的连接已断开"));  // "the chat isn't connected"
    expectLines(4);
}

TEST_F(Talking, ATapOnASharedPlaceLeadsThePlayerThere) {
    enterGrown(30);
    exeChatLink(std::to_string(MAP_CAMP) + ",20,26,&&dw", {});
    waitForScene(MAP_CAMP);
    until("the player has reached the place", [] { return avatar().pathPosition == Cell{20, 26}; });
}

// Some notices come with a number that their text doesn't use, and a name that it does use. The client must find the
// name.
TEST_F(Talking, NoticesContainNamesBesideNumbersThatTheirTextsDontUse) {
    demo::Role& role = enterGrown(10);
    const auto& heard = enterChat(role);
    auto announce = [&](int32_t notice, const auto&... values) {
        constexpr int32_t inChat = 100;
        role.chat->send(chatNoticeCame, inChat, notice, values...);
        seconds(.2);
        return heard.empty() ? "" : heard.back().cont;
    };
    constexpr int32_t signedUpForSiege = 309, escortHasLeft = 630, newHero = 674;
    auto isIn = [](const std::string& text, const char* name) { return text.find(name) != std::string::npos; };
    EXPECT_TRUE(isIn(announce(signedUpForSiege, 1800000000, std::string("青云阁")), "青云阁"));
    EXPECT_TRUE(isIn(announce(escortHasLeft, int64_t{77}, std::string("逍遥阁")), "逍遥阁"));
    EXPECT_TRUE(isIn(announce(newHero, std::string("云中剑"), int32_t{MAP_CAMP}, int64_t{5}), "云中剑"));
}

TEST_F(Talking, AGuildIsOfferedToPlayersWhoHaveReachedTheLevelForIt) {
    demo::Role& role = enterGrown(9);
    demo::gainExp(role, demo::neededExp(role) + demo::neededBeyond(10));  // to level 11
    waitFor(noGuildLabel);
    seconds(1);
    picture("guild_none_yet");
    waitForEnd(newSkillNotice);
    tap(acceptGuildOfferButton);
    waitFor(newGuildWindow);
    EXPECT_FALSE(isShown(guildOffer));
    tap(closeNewGuildButton);

    // The window says that there is no guild yet, and offers to found one. Meanwhile somebody else founds a guild. When
    // the player accepts, the window shows him this guild instead.
    open(guildOfferWindow);
    waitFor(noGuildLabel);
    makeGuild(server->accounts.createRole(server->accounts["friend"], {"云中鹤", 1, 1}));
    tap(acceptGuildOfferButton);
    waitFor(offeredGuildLabel);
    EXPECT_FALSE(isShown(newGuildWindow));
}

TEST_F(Talking, ThePlayerFoundsAGuild) {
    enterGame();
    auto& role = *server->accounts["test1"].roles[0];
    role.get<demo::Bag>().give(ingot, 500 - role.record.yb);
    role.record.gift = 500000;  // coins
    myself().lvl = 20;
    open(guildWindow);
    waitFor(guildWindow);
    tap(foundGuildButton);
    waitFor(newGuildWindow);
    seconds(.2);
    type(guildNameInput, "青石会");
    tap(confirmNewGuildButton);
    waitFor(messageWindow);
    EXPECT_TRUE(isToldOf("100元宝创建行会“青石会”"));  // "found the guild for 100 ingots?"
    tap(yesButton);
    until("the player has a guild", [&] { return myself().familyId != 0; });
    EXPECT_EQ(role.record.yb, 400);
    waitFor(newLeaderWindow);
    seconds(.2);
    tap(closeNewLeaderButton);
    seconds(1);
    picture("guild_founded");
    EXPECT_EQ(text(guildNameLabel), "青石会");
    EXPECT_EQ(server->get<demo::Guilds>().of(role).posts.size(), 1u);
}

}  // namespace
