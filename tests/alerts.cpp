#include "screens/Deal.h"

#include "arrangement.h"
#include "features/items/synthesis/HeChengGan.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "kit.h"
#include "screens/alerts/SystemAlert.h"
#include "screens/alerts/Toasts.h"
#include "velm/Asker.h"
#include "velm/UILabel.h"
#include "velm/UIMouseMgr.h"

namespace {

struct PackageAlerts : Kit {
    static inline std::string said;

    PackageAlerts() { said.clear(); }
    static Order say(const std::string& what) {
        return {[](const std::string& what) { said += what; }, what};
    }
    void answer(Dialog* question, const char* part) {
        frame();
        ASSERT_TRUE(question);
        tap(*question->getComp(part));
    }
    // The lines of a stack, from the top.
    std::string lines(const char* stack = "NewsErrAlert") {
        std::string all;
        for (auto& line : dialogs.getTextBox().getChildByName(stack)->children())
            all += static_cast<UILabel&>(*line->getChildAt(1)).text() + " ";
        return all;
    }
};

TEST_F(PackageAlerts, Look) {
    auto put = [&](Dialog& window, double x, double y) {
        window.setPosition(x, y);
        screen.addChild(window);
    };
    auto notice = make<SystemAlert>("服务器正在维护，请稍后再试。", screen.then([] {}));
    put(*notice, 20, 420);
    HuiMangestAlert("你的队伍已经集合完毕，是否立即前往？", {}, {}, "立即前往");
    put(*shownHuiMangestAlert(), 20, 130);
    MyAlert("确定要花费 <font color='#ffc617'>100</font> 元宝复活吗？", {}, {.id = 5});
    put(*shownMyAlert(), 460, 130);
    auto rules = []() -> Asking {
        std::string all;
        for (int i = 1; i < 9; ++i) all += "第" + std::to_string(i) + "条：请遵守游戏规则。\n";
        return {all};
    };
    MessageAlert(rules, {.closable = false});
    put(*shownMessageAlert(), 870, 130);
    dialogs.closeAll();
    alertView(Banner::WL_Boss, 10);
    Alert("背包已满");
    Alert("获得 <font color='#ffc617'>铁剑</font>");
    NewErrFangDa::push("攻城战即将开始");
    seconds(0.8);
    for (const std::string& blemish : blemishes(screen)) ADD_FAILURE() << blemish;
    keepPicture("alerts");
}

TEST_F(PackageAlerts, AskAndCallWhenThePlayerAgrees) {
    MessageAlert("?", say("yes "));
    answer(shownMessageAlert(), "but_1");
    MessageAlert("?", say("yes "), {.cancel = true, .refused = say("no ")});
    answer(shownMessageAlert(), "but_2");
    MyAlert("?", say("yes "));
    MessageAlert("first", say("lost "));
    MessageAlert("second", say("second "), {.closable = false});
    answer(shownMessageAlert(), "but_1");
    answer(shownMyAlert(), "but_1");
    EXPECT_EQ(said, "yes no second yes ");
    EXPECT_FALSE(shownMessageAlert() || shownMyAlert());
}

TEST_F(PackageAlerts, WhatOthersAskWaitsForHisAnswer) {
    MessageAlert("his own", say("his own "));
    MyAlert("theirs", say("theirs"));
    NoticeAlert("news");
    NoticeAlert("more");
    EXPECT_FALSE(shownMyAlert());
    answer(shownMessageAlert(), "but_1");
    seconds(0.5);
    answer(shownMyAlert(), "but_1");
    EXPECT_EQ(said, "his own theirs");
    for (int news = 2; news; --news) {
        seconds(0.5);
        answer(shownMyAlert(), "but_1");
    }
    EXPECT_FALSE(shownMyAlert());
}

TEST_F(PackageAlerts, WhoAsksTheSameAgainHasAskedOnce) {
    auto ask = [](const std::string& name) {
        MyAlert({[](const std::string& name) -> Asking { return {name + "?", say(name)}; }, name});
    };
    for (const char* name : {"Anna", "Anna", "Bela", "Anna", "Bela"}) ask(name);
    answer(shownMyAlert(), "but_1");
    seconds(.5);
    EXPECT_FALSE(shownMyAlert()) << "between two questions he plays";
    seconds(5);
    answer(shownMyAlert(), "but_1");
    seconds(6);
    EXPECT_FALSE(shownMyAlert());
    EXPECT_EQ(said, "AnnaBela");

    Asker asker(screen.self());
    MyAlert("his own", say(" his own"));
    Asker::current.reset();
    ask("Bela");
    answer(shownMyAlert(), "but_1");
    seconds(6);
    answer(shownMyAlert(), "but_1");
    EXPECT_EQ(said, "AnnaBela his ownBela") << "another question stood there, not that of before";
}

// Up to twice the sum that he has read; where there is none, for the same text.
TEST_F(PackageAlerts, ATickHoldsForWhatHeHasAgreedTo) {
    myself().yb = 10000;
    std::string asked;
    auto offer = [&](const std::string& text, const Price& price = {}) {
        auto asking = [](const std::string& text, const Price& price) -> Asking {
            return price.amount ? paying(price, text, say("+")) : Asking{text, say("+")};
        };
        MessageAlert({asking, text, price}, {.id = 70});
        if (!shownMessageAlert()) return;
        asked += text + " ";
        frame();
        tap(*shownMessageAlert()->getComp("denglu"));
        answer(shownMessageAlert(), "but_1");
    };
    for (int ingots : {5, 1, 10, 11, 22, 8700, 5000}) offer(std::to_string(ingots), {MoneyUtil::Yuanbao, ingots});
    constexpr int32_t bronzeKey = 210210621, goldenKey = 210210623;
    offer("bronze", {bronzeKey, 1});
    offer("two", {bronzeKey, 2});
    offer("golden", {goldenKey, 1});
    for (const char* text : {"for 20", "for 20", "for 8700", "for 20"}) offer(text);
    EXPECT_EQ(asked, "5 11 8700 bronze golden for 20 for 8700 ");
    EXPECT_EQ(said.size(), 14u) << "asked or not, all of it is done";
}

TEST_F(PackageAlerts, HeReadsWhatGoes) {
    constexpr int32_t iron = 210300002;
    const Price ingots{MoneyUtil::Yuanbao, 20}, coins{MoneyUtil::Money, 500}, some{iron, 3};
    struct Case {
        Deal deal;
        std::string words, asked;
    };
    for (const Case& one : std::vector<Case>{
             {{{ingots, some, some}}, "花费{0}元宝？", "花费20元宝、" + Price(iron, 6).text() + "？"},
             {{{coins}}, "刷新？", "花费500金币，刷新？"},
             {{{some}}, "{0}个{1}？", "3个" + some.name() + "？"},
             {{.costs = {coins, some}, .isEveryday = true}, "{0}？", ""},
             {{.costs = {coins, ingots}, .isEveryday = true}, "{0}？", "500金币、20元宝？"},
             {{.costs = {coins}, .note = "没用。", .isEveryday = true}, "{0}？", "没用。500金币？"},
             {{{{MoneyUtil::Yuanbao, 0}}}, "{0}？", ""},
             {{.costs = {{MoneyUtil::Yuanbao, 0}}, .note = "没用。"}, "确定花费{0}买吗？", "没用。确定买吗？"}})
        EXPECT_EQ(one.deal.asking(one.words, say("")).text, one.asked);
}

// Money counts only where there is no second thing, which may be money itself.
TEST_F(PackageAlerts, WhatARecipeTakesIsOneSum) {
    addRows("foundry", R"({"9": {"1": {"item_id": [210300002], "amount": [2], "copper": 100},
        "2": {"item_id": [210300002], "amount": [2], "copper": 100, "gold": 60},
        "3": {"item_id": [210300002, 1], "amount": [2, 50], "copper": 100},
        "4": {"item_id": [210300002, 210300002], "amount": [2, 3], "gold": 60}}})");
    const std::string sums[] = {"300金币", "180元宝", "150元宝", ""}, iron = Price(210300002, 6).name();
    for (int32_t recipe = 1; recipe <= 4; ++recipe) {
        std::string price = Deal{HeChengGan::costs(HeChengGan::kind(9)[recipe], 3)}.price();
        const std::string& sum = sums[recipe - 1];
        EXPECT_EQ(price, sum.empty() ? iron + "x15" : iron + "x6、" + sum);
    }
}

TEST_F(PackageAlerts, RememberAYesOfACharacterUntilTheProgramEnds) {
    myself().gift = myself().yb = 1000;
    auto ask = [&](const char* button, int32_t currency = MoneyUtil::AllMoney) {
        auto buying = [](int32_t currency) { return paying({currency, 1}, "?", say("yes ")); };
        MessageAlert({buying, currency}, {.cancel = true, .id = 7});
        if (!shownMessageAlert()) return;
        frame();
        tap(*shownMessageAlert()->getComp("denglu"));
        answer(shownMessageAlert(), button);
    };
    ask("but_2");
    EXPECT_FALSE(noTishi(7)) << "a no is no standing yes";
    ask("but_1");
    ask("-");
    EXPECT_EQ(said, "yes yes ");
    ask("but_2", MoneyUtil::Yuanbao);
    EXPECT_EQ(said, "yes yes ") << "coins aren't ingots";
    game = nullptr;
    game = std::make_unique<Session>();
    EXPECT_TRUE(noTishi(7)) << "he has logged in anew, and is asked again";
    myself().id = 2;
    EXPECT_FALSE(noTishi(7)) << "somebody else plays";
}

TEST_F(PackageAlerts, TheTickOfFallenHeroesCountsWithANoAsWell) {
    for (bool isTicked : {false, true}) {
        MessageAlert("?", say("yes"), {.cancel = true, .id = Again::FallenHero});
        frame();
        if (isTicked) tap(*shownMessageAlert()->getComp("denglu"));
        answer(shownMessageAlert(), "but_2");
        EXPECT_EQ(noTishi(Again::FallenHero), isTicked);
    }
}

TEST_F(PackageAlerts, CountDownToAYes) {
    MessageAlert("?", say("old "), {.seconds = 1});
    MessageAlert("?", say("new "), {.seconds = 1});
    seconds(1.9);
    EXPECT_EQ(said, "");
    seconds(0.2);
    EXPECT_EQ(said, "new ");
    EXPECT_FALSE(shownMessageAlert());
}

// The game goes on behind a question.
TEST_F(PackageAlerts, DoOnlyWhatHeHasRead) {
    static int price;
    price = 20;
    myself().yb = 100;
    auto buying = []() -> Asking {
        if (!price) {
            Alert("gone");
            return Asking();
        }
        return paying({MoneyUtil::Yuanbao, price}, "{0}?", say("bought for " + std::to_string(price)));
    };
    auto sayYes = [&](int becomes) {
        MessageAlert(buying);
        frame();
        UIBase3D& yes = *shownMessageAlert()->getComp("but_1");
        price = becomes;
        yes.receive({.type = UIEvent::click, .hit = &yes, .target = &yes});  // at once
    };
    sayYes(30);
    EXPECT_EQ(said, "") << "he has read another price";
    EXPECT_TRUE(shownMessageAlert()->getComp("but_2")->visible());
    answer(shownMessageAlert(), "but_1");
    EXPECT_EQ(said, "bought for 30");
    sayYes(200);
    EXPECT_FALSE(shownMessageAlert()) << "he can't pay that";
    EXPECT_EQ(lines(), language(-1407) + " ");
    price = 30;
    sayYes(0);
    EXPECT_FALSE(shownMessageAlert());
    seconds(.3);
    EXPECT_EQ(lines(), language(-1407) + " gone ");
    EXPECT_EQ(said, "bought for 30");
}

TEST_F(PackageAlerts, AQuestionGoesWithWhatItIsAbout) {
    static int price;
    price = 20;
    myself().yb = 100;
    MessageAlert([]() -> Asking {
        if (!price) {
            Alert("gone");
            return Asking();
        }
        return paying({MoneyUtil::Yuanbao, price}, "{0}?", say("bought for " + std::to_string(price)));
    });
    price = 30;
    seconds(.5);
    answer(shownMessageAlert(), "but_1");
    EXPECT_EQ(said, "bought for 30") << "he reads the new price";
    MessageAlert("?", say(" and more"));
    seconds(.5);
    EXPECT_TRUE(shownMessageAlert());
    MessageAlert([]() -> Asking {
        if (price) return {"?", say("-")};
        Alert("gone");
        return {};
    });
    price = 0;
    seconds(.5);
    EXPECT_FALSE(shownMessageAlert());
    EXPECT_EQ(lines(), "gone ") << "he is told once";
}

TEST_F(PackageAlerts, ATickDoesNothingUntilHeTaps) {
    static int price;
    price = 20;
    myself().yb = 1000;
    auto ask = [&] {
        auto buying = []() -> Asking {
            return paying({MoneyUtil::Yuanbao, price}, "{0}?", say(std::to_string(price) + " "));
        };
        MessageAlert(buying, {.id = 71});
        frame();
    };
    ask();
    tap(*shownMessageAlert()->getComp("denglu"));
    answer(shownMessageAlert(), "but_1");
    price = 50;
    ask();
    price = 30;
    seconds(.5);
    EXPECT_EQ(said, "20 ") << "it has become cheaper than what he has ticked";
    answer(shownMessageAlert(), "but_1");
    EXPECT_EQ(said, "20 30 ");
}

TEST_F(PackageAlerts, TextsPassByOneAfterTheOther) {
    Alert("");
    Alert("购买操作成功");
    for (const char* text : {"a", "a", "a", "b", "c", "d"}) Alert(text);
    EXPECT_EQ(lines(), "a ");
    seconds(0.8);
    EXPECT_EQ(lines(), "a a b c ");
    seconds(0.6);
    EXPECT_EQ(lines(), "a b c d ") << "no more than four";
    Alert("d");
    seconds(2.1);
    EXPECT_EQ(lines(), "b c d ");
    Alert("d");
    EXPECT_EQ(lines(), "b c d d ") << "it may come again when the first has gone";
    ErrorUtil::langs.set("-1103", "refused");
    AlertCode(-1103);
    seconds(0.3);
    EXPECT_EQ(lines(), "c d d refused ");
    seconds(8);
    Alert("alone");
    seconds(3.1);
    Alert("soon after it");
    seconds(0.2);
    EXPECT_EQ(lines(), "soon after it ");
    for (int i = 0; i < 100; ++i) Alert(std::to_string(i));
    seconds(8.2);
    EXPECT_EQ(lines(), "96 97 98 99 ") << "what is old is no news";
}

}  // namespace
