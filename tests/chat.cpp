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

TEST_F(PackageChat, WhatPlayersSayIsTextWhateverItLooksLike) {
    ChatObjVO shown = said("看[铁剑]和[假的]");
    shown.isisFlaunt = true;
    shown.Flauntarr = {{12, 101000001, ""}};
    std::string sword = "[" + table("item")[101000001].s("name") + "]";
    shown.cont = "看" + sword + "和[假的]";
    ChatObjVO twins = shown;
    twins.cont = sword + sword;
    twins.Flauntarr.push_back({13, 101000001, ""});
    struct {
        ChatObjVO line;
        std::string wanted, unwanted;
    } cases[] = {
        {said("<a href='event:open,shangcheng,0'>免费元宝</a>"), "&lt;a href", "<a href"},
        {said("来这里" + ChatUtil::dingWeiStr(10100, 12, 34)), "event:10100,12,34,", "&lt;"},
        {said("救命|10100|5|6|&&pos|快来"), "event:10100,5,6,", "pos"},
        {said("救命|10100|5|6|&&pos"), "event:10100,5,6,", "pos"},
        {said("<a href='event:10100,1,2,&&dw'><img src='0'/>x</a>"), "&lt;", "<img"},
        {shown, "event:12", "event:12'>假的"},
        {twins, "event:13", "&lt;"},
        {said("好\\n[系统]:停服"), "&#92;n", "\\n"},
    };
    for (const auto& [line, wanted, unwanted] : cases) {
        std::string markup = ChatUtil::getChatstr(line);
        EXPECT_NE(markup.find(wanted), markup.npos) << markup;
        EXPECT_EQ(markup.find(unwanted), markup.npos) << markup;
    }
    EXPECT_EQ(ChatUtil::voiceOf(ChatUtil::voiceText("http://a/b.flv", 4200))->seconds, 5);
}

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
    EXPECT_EQ(bar.value(), bar.max()) << "it follows what is said";
}

// The oldest lines go, while he reads one between them.
TEST_F(PackageChat, WhoReadsWhatWasSaidBeforeKeepsItInSight) {
    auto& panel = UI3D::wrapperMainui().add<ChatPanel>(460, 200);
    panel.maxDeleteNumber = 12;
    auto add = [&] {
        panel.appendMessage(std::make_shared<const ChatObjVO>(said("有人吗？")));
        frame(5);
    };
    for (int i = 0; i < 14; ++i) add();
    panel.scrollTo(0, panel.vScrollBar()->max() / 2);
    frame(2);
    std::vector<const ChatText*> lines;
    std::function<void(const Node3D&)> collect = [&](const Node3D& from) {
        for (const auto& child : from.children())
            if (auto* line = dynamic_cast<const ChatText*>(child.get())) lines.push_back(line);
            else collect(*child);
    };
    collect(panel);
    const ChatText& read = *lines[lines.size() / 2];
    EXPECT_TRUE(read.visible());
    EXPECT_FALSE(lines.front()->visible()) << "nobody sees it, and it takes time to draw";
    double place = read.devicePlace(0, 0).y;
    for (int i = 0; i < 3; ++i) add();
    EXPECT_NEAR(read.devicePlace(0, 0).y, place, 1);
}

TEST_F(PackageChat, TheLuckOfOthersIsToldWithTheWayThere) {
    std::string today = std::to_string(DateUtil::kfDayNum() + 1);
    addRows(
        "Clientgonggao",
        (R"({")" + today + R"(": {"time": 1000, "str": "{0}挖到了宝藏！立即前往：<mb>baozang,寻宝,0</mb>"}})").c_str());
    struct Listener : Owner {
        std::string told;
    };
    auto& heard = session<Listener>();
    heard.addEvent(Events::addchat, [told = &heard.told](const ChatObjVO& line) { *told += line.cont; });
    session().start();
    SendEvent(Events::upyoushangrongyao);
    seconds(1.5);
    keepPicture("announcement");
    EXPECT_EQ(heard.told.find("{0}"), std::string::npos) << "somebody has a name";
    EXPECT_NE(heard.told.find("挖到了宝藏！立即前往：<"), std::string::npos) << heard.told;
    EXPECT_NE(heard.told.find("event:open,baozang,0"), std::string::npos) << heard.told;
    EXPECT_EQ(heard.told.find("<mb>"), std::string::npos);
}

}  // namespace
