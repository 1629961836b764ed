#include "features/chat/ChatPanel.h"
#include "features/chat/ChatUtil.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "kit.h"
#include "login/events.h"
#include "session/events.h"
#include "velm/ScrollBar.h"
#include "velm/UI3D.h"

namespace {

// A line of the chat as the server sends it, from another player unless `name` is the own one.
ChatObjVO said(const std::string& text, int32_t channel = ChatObjVO::World, const std::string& name = "林小雨") {
    ChatObjVO line;
    line.type = channel;
    line.sendName = name;
    line.cont = text;
    line.id = 7;
    line.sex = 2;
    line.vip = 3;
    return line;
}

struct PackageChat : Kit {
    PackageChat() { myself().nickname = "云中剑"; }
};

// Players can't write markup of their own, for example a link that opens the shop. Only places and items that they
// share with the buttons of the chat become links.
TEST_F(PackageChat, WhatPlayersSayIsTextWhateverItLooksLike) {
    // A player shares an item of his bag, and types another name in brackets himself.
    constexpr int32_t sword = 101000001;
    const std::string swordName = "[" + table("item")[sword].s("name") + "]";
    ChatObjVO sharedItem = said("看" + swordName + "和[假的]");
    sharedItem.isisFlaunt = true;
    sharedItem.Flauntarr = {{12, sword, ""}};  // 12 identifies the item in the link
    ChatObjVO twoEqualItems = sharedItem;
    twoEqualItems.cont = swordName + swordName;
    twoEqualItems.Flauntarr.push_back({13, sword, ""});

    struct {
        ChatObjVO line;
        std::string wanted, unwanted;  // parts of the markup
    } cases[] = {
        // A link that the player has typed.
        {said("<a href='event:open,shangcheng,0'>免费元宝</a>"), "&lt;a href", "<a href"},
        // A place that the player shares, and places in calls for help.
        {said("来这里" + ChatUtil::dingWeiStr(10100, 12, 34)), "event:10100,12,34,", "&lt;"},
        {said("救命|10100|5|6|&&pos|快来"), "event:10100,5,6,", "pos"},
        {said("救命|10100|5|6|&&pos"), "event:10100,5,6,", "pos"},
        // A picture that the player has typed into a place.
        {said("<a href='event:10100,1,2,&&dw'><img src='0'/>x</a>"), "&lt;", "<img"},
        {sharedItem, "event:12", "event:12'>假的"},
        {twoEqualItems, "event:13", "&lt;"},
        // A second line that pretends to come from the system.
        {said("好\\n[系统]:停服"), "&#92;n", "\\n"},
    };
    for (const auto& [line, wanted, unwanted] : cases) {
        std::string markup = ChatUtil::getChatstr(line);
        EXPECT_NE(markup.find(wanted), markup.npos) << markup;
        EXPECT_EQ(markup.find(unwanted), markup.npos) << markup;
    }
    EXPECT_EQ(ChatUtil::voiceOf(ChatUtil::voiceText("http://a/b.flv", 4200))->seconds, 5) << "rounded up";
}

// Shows a notice, lines of several channels with smileys ("/01"), and a voice message. Keeps a picture for a person to
// look at, and checks that the panel scrolls to new lines.
TEST_F(PackageChat, LinesOfAllKinds) {
    auto& panel = UI3D::wrapperMainui().add<ChatPanel>(460, 600);
    panel.setPosition(30, 60);
    auto add = [&](ChatObjVO line) { panel.appendMessage(std::make_shared<const ChatObjVO>(std::move(line))); };
    ChatObjVO notice;
    notice.severType = 1;
    notice.cont = "欢迎" + colored("#33b7f4", "云中剑").markup + "来到青溪村！";
    add(notice);
    add(said("有人一起去打牛头怪王吗？我可以治疗/01 在村口等你们，二十级以上都可以来。"));
    add(said("我在这里 " + ChatUtil::dingWeiStr(10100, 20, 18), ChatObjVO::Near));
    add(said("你好/04/07/23", ChatObjVO::Private));
    add(said("马上来！", ChatObjVO::Private, "云中剑"));
    add(said(ChatUtil::voiceText("http://127.0.0.1/1.flv", 6200), ChatObjVO::Guild));
    frame(10);
    keepPicture("chat_lines");
    for (int i = 0; i < 20; ++i) {
        add(said("第" + std::to_string(i) + "句"));
        frame(5);
    }
    const ScrollBar& bar = *panel.vScrollBar();
    EXPECT_GT(bar.max(), 0);
    EXPECT_EQ(bar.value(), bar.max()) << "the panel scrolls to the newest line";
}

// Adds the lines of the chat below `node` from the oldest to the newest.
void collectLines(const Node3D& node, std::vector<const ChatText*>& lines) {
    for (const auto& child : node.children())
        if (auto* line = dynamic_cast<const ChatText*>(child.get())) lines.push_back(line);
        else collectLines(*child, lines);
}

// The player has scrolled up to read an old line. New lines arrive, and the panel removes its oldest ones. The line
// that the player reads must not move.
TEST_F(PackageChat, WhoReadsWhatWasSaidBeforeKeepsItInSight) {
    auto& panel = UI3D::wrapperMainui().add<ChatPanel>(460, 200);
    panel.maxDeleteNumber = 12;
    auto addLine = [&] {
        panel.appendMessage(std::make_shared<const ChatObjVO>(said("有人吗？")));
        frame(5);
    };
    for (int i = 0; i < 14; ++i) addLine();
    panel.scrollTo(0, panel.vScrollBar()->max() / 2);
    frame(2);

    std::vector<const ChatText*> lines;
    collectLines(panel, lines);
    const ChatText& readLine = *lines[lines.size() / 2];
    EXPECT_TRUE(readLine.visible());
    EXPECT_FALSE(lines.front()->visible()) << "lines out of view are hidden, which saves drawing time";

    double yBefore = readLine.devicePlace(0, 0).y;
    for (int i = 0; i < 3; ++i) addLine();
    EXPECT_NEAR(readLine.devicePlace(0, 0).y, yBefore, 1);
}

// On a new server the client shows made-up announcements: a random player has found a treasure. Each announcement has a
// link to the window that it advertises.
TEST_F(PackageChat, TheLuckOfOthersIsToldWithTheWayThere) {
    const std::string today = std::to_string(DateUtil::kfDayNum() + 1);
    const std::string announcement = R"({"time": 1000, "str": "{0}挖到了宝藏！立即前往：<mb>baozang,寻宝,0</mb>"})";
    addRows("Clientgonggao", ("{\"" + today + "\": " + announcement + "}").c_str());
    struct ChatListener : Owner {
        std::string lines;
    };
    auto& chat = session<ChatListener>();
    chat.addEvent(Events::addchat, [lines = &chat.lines](const ChatObjVO& line) { *lines += line.cont; });
    session().start();
    SendEvent(Events::upyoushangrongyao);
    seconds(1.5);
    keepPicture("announcement");
    EXPECT_EQ(chat.lines.find("{0}"), std::string::npos) << "a random name is filled in";
    EXPECT_NE(chat.lines.find("挖到了宝藏！立即前往：<"), std::string::npos) << chat.lines;
    EXPECT_NE(chat.lines.find("event:open,baozang,0"), std::string::npos) << chat.lines;
    EXPECT_EQ(chat.lines.find("<mb>"), std::string::npos);
}

}  // namespace
