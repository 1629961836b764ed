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

// Parts of the question windows.
constexpr const char *acceptButton = "but_1", *refuseButton = "but_2", *dontAskAgainBox = "denglu";

struct PackageAlerts : Kit {
    static inline std::string carriedOut;  // the names of the orders that the player's answers have carried out

    PackageAlerts() { carriedOut.clear(); }
    static Order orderNamed(const std::string& name) {
        return {[](const std::string& name) { carriedOut += name; }, name};
    }
    void answer(Dialog* question, const char* button) {
        frame();
        ASSERT_TRUE(question);
        tap(*question->getComp(button));
    }
    // The texts of the messages that are on the screen now, from the top, with a space behind each.
    std::string messagesShown() {
        std::string texts;
        for (auto& message : dialogs.getTextBox().getChildByName("NewsErrAlert")->children())
            texts += static_cast<UILabel&>(*message->getChildAt(1)).text() + " ";
        return texts;
    }
};

// Shows a window of each kind side by side, and some messages, and checks that texts fit and nothing overlaps.
TEST_F(PackageAlerts, Look) {
    auto showAt = [&](Dialog& window, double x, double y) {
        window.setPosition(x, y);
        screen.addChild(window);
    };
    auto notice = make<SystemAlert>("服务器正在维护，请稍后再试。", screen.then([] {}));
    showAt(*notice, 20, 420);
    HuiMangestAlert("你的队伍已经集合完毕，是否立即前往？", {}, {}, "立即前往");
    showAt(*shownHuiMangestAlert(), 20, 130);
    MyAlert("确定要花费 <font color='#ffc617'>100</font> 元宝复活吗？", {}, {.id = 5});
    showAt(*shownMyAlert(), 460, 130);
    auto longText = []() -> Asking {
        std::string text;
        for (int rule = 1; rule < 9; ++rule) text += "第" + std::to_string(rule) + "条：请遵守游戏规则。\n";
        return {text};
    };
    MessageAlert(longText, {.closable = false});
    showAt(*shownMessageAlert(), 870, 130);
    dialogs.closeAll();
    alertView(Banner::WL_Boss, 10);
    Alert("背包已满");
    Alert("获得 <font color='#ffc617'>铁剑</font>");
    NewErrFangDa::push("攻城战即将开始");
    seconds(0.8);
    for (const std::string& blemish : blemishes(screen)) ADD_FAILURE() << blemish;
    keepPicture("alerts");
}

// An order is carried out when the player accepts the question. MessageAlert() replaces a question that is still
// open, but not that of MyAlert(), which has a window of its own.
TEST_F(PackageAlerts, AskAndCallWhenThePlayerAgrees) {
    MessageAlert("?", orderNamed("yes "));
    answer(shownMessageAlert(), acceptButton);
    MessageAlert("?", orderNamed("yes "), {.cancel = true, .refused = orderNamed("no ")});
    answer(shownMessageAlert(), refuseButton);
    MyAlert("?", orderNamed("yes "));
    MessageAlert("first", orderNamed("lost "));
    MessageAlert("second", orderNamed("second "), {.closable = false});
    answer(shownMessageAlert(), acceptButton);
    answer(shownMyAlert(), acceptButton);
    EXPECT_EQ(carriedOut, "yes no second yes ");
    EXPECT_FALSE(shownMessageAlert() || shownMyAlert());
}

// A question from another player or from the server doesn't cover the question that the player's own tap has opened.
TEST_F(PackageAlerts, QuestionsOfOthersWaitUntilThePlayerHasAnsweredHisOwn) {
    MessageAlert("the player's", orderNamed("the player's "));
    MyAlert("another player's", orderNamed("another player's"));
    NoticeAlert("first notice");
    NoticeAlert("second notice");
    EXPECT_FALSE(shownMyAlert());
    answer(shownMessageAlert(), acceptButton);
    seconds(0.5);
    answer(shownMyAlert(), acceptButton);
    EXPECT_EQ(carriedOut, "the player's another player's");
    for (int noticesLeft = 2; noticesLeft; --noticesLeft) {
        seconds(0.5);
        answer(shownMyAlert(), acceptButton);
    }
    EXPECT_FALSE(shownMyAlert());
}

// MyAlert() also asks questions that other players have caused, for example with an invitation. They are shown one
// after the other. A question that is shown or waiting already isn't added a second time.
TEST_F(PackageAlerts, AQuestionThatIsAskedAgainWhileItWaitsIsShownOnce) {
    auto askAbout = [](const std::string& name) {
        MyAlert({[](const std::string& name) -> Asking { return {name + "?", orderNamed(name)}; }, name});
    };
    for (const char* name : {"Anna", "Anna", "Bela", "Anna", "Bela"}) askAbout(name);
    answer(shownMyAlert(), acceptButton);
    seconds(.5);
    EXPECT_FALSE(shownMyAlert()) << "the player gets some seconds to play before the next question";
    seconds(5);
    answer(shownMyAlert(), acceptButton);
    seconds(6);
    EXPECT_FALSE(shownMyAlert());
    EXPECT_EQ(carriedOut, "AnnaBela");

    // The player taps something that opens a question, which is shown at once. As long as Asker::current is set, the
    // game knows that a tap is the reason for what it does.
    Asker tapped(screen.self());
    MyAlert("own", orderNamed(" own"));
    Asker::current.reset();

    // Another player causes the question about Bela again. It has been answered before, so it is added to the waiting
    // questions, and shown some seconds after the player's own one.
    askAbout("Bela");
    answer(shownMyAlert(), acceptButton);
    seconds(6);
    answer(shownMyAlert(), acceptButton);
    EXPECT_EQ(carriedOut, "AnnaBela ownBela");
}

// A question has a box "don't ask again". If the player has ticked it and accepted a price, the question isn't shown
// again for any price up to twice as high. If the question has no price, it isn't shown again with the same text.
TEST_F(PackageAlerts, ATickHoldsForWhatHeHasAgreedTo) {
    myself().yb = 10000;
    std::string textsAsked;
    // Asks the question. If it is shown, the player ticks "don't ask again" and accepts.
    auto offer = [&](const std::string& text, const Price& price = {}) {
        auto question = [](const std::string& text, const Price& price) -> Asking {
            return price.amount ? paying(price, text, orderNamed("+")) : Asking{text, orderNamed("+")};
        };
        MessageAlert({question, text, price}, {.id = 70});
        if (!shownMessageAlert()) return;
        textsAsked += text + " ";
        frame();
        tap(*shownMessageAlert()->getComp(dontAskAgainBox));
        answer(shownMessageAlert(), acceptButton);
    };
    // 5 is asked, so 1 and 10 aren't. 11 is more than twice 5.
    for (int ingots : {5, 1, 10, 11, 22, 8700, 5000}) offer(std::to_string(ingots), {MoneyUtil::Yuanbao, ingots});
    // A price can also be a number of items. The tick for one kind of item doesn't count for another kind.
    constexpr int32_t bronzeKey = 210210621, goldenKey = 210210623;
    offer("bronze", {bronzeKey, 1});
    offer("two", {bronzeKey, 2});
    offer("golden", {goldenKey, 1});
    for (const char* text : {"for 20", "for 20", "for 8700", "for 20"}) offer(text);
    EXPECT_EQ(textsAsked, "5 11 8700 bronze golden for 20 for 8700 ");
    constexpr size_t offers = 7 + 3 + 4;
    EXPECT_EQ(carriedOut.size(), offers) << "each order is carried out, with or without a question";
}

// A Deal makes the question before an order from the costs of the order. The costs take the place of "{0}" in the
// text, or stand at its beginning. For an everyday order there is no question if it costs only coins and materials.
TEST_F(PackageAlerts, AQuestionNamesAllCosts) {
    constexpr int32_t iron = 210300002;
    const Price ingots{MoneyUtil::Yuanbao, 20}, coins{MoneyUtil::Money, 500}, threeIrons{iron, 3};
    struct Case {
        Deal deal;
        std::string words, question;  // `question` is empty if the order is carried out without a question
    };
    for (const Case& c : std::vector<Case>{
             {{{ingots, threeIrons, threeIrons}}, "花费{0}元宝？", "花费20元宝、" + Price(iron, 6).text() + "？"},
             {{{coins}}, "刷新？", "花费500金币，刷新？"},
             {{{threeIrons}}, "{0}个{1}？", "3个" + threeIrons.name() + "？"},
             {{.costs = {coins, threeIrons}, .isEveryday = true}, "{0}？", ""},
             {{.costs = {coins, ingots}, .isEveryday = true}, "{0}？", "500金币、20元宝？"},
             {{.costs = {coins}, .note = "没用。", .isEveryday = true}, "{0}？", "没用。500金币？"},
             {{{{MoneyUtil::Yuanbao, 0}}}, "{0}？", ""},
             {{.costs = {{MoneyUtil::Yuanbao, 0}}, .note = "没用。"}, "确定花费{0}买吗？", "没用。确定买吗？"}})
        EXPECT_EQ(c.deal.asking(c.words, orderNamed("")).text, c.question);
}

// A recipe of the foundry takes one or two kinds of items. The coins ("copper") and ingots ("gold") of its row are paid
// only if there is no second item. The item with the id 1 stands for ingots.
TEST_F(PackageAlerts, TheCostsOfARecipeAreAddedUp) {
    addRows("foundry", R"({"9": {"1": {"item_id": [210300002], "amount": [2], "copper": 100},
        "2": {"item_id": [210300002], "amount": [2], "copper": 100, "gold": 60},
        "3": {"item_id": [210300002, 1], "amount": [2, 50], "copper": 100},
        "4": {"item_id": [210300002, 210300002], "amount": [2, 3], "gold": 60}}})");
    const std::string iron = Price(210300002, 1).name();
    const std::string prices[] = {iron + "x6、300金币", iron + "x6、180元宝", iron + "x6、150元宝", iron + "x15"};
    constexpr int32_t testKind = 9, times = 3;  // each recipe is made three times
    for (int32_t recipe = 1; recipe <= 4; ++recipe) {
        const Deal deal{HeChengGan::costs(HeChengGan::kind(testKind)[recipe], times)};
        EXPECT_EQ(deal.price(), prices[recipe - 1]);
    }
}

// A question can have a box "don't ask again". The tick counts for the character and the currency for which the player
// has accepted the question, also after a new login.
TEST_F(PackageAlerts, RememberAYesOfACharacterUntilTheProgramEnds) {
    constexpr int questionId = 7;
    myself().gift = myself().yb = 1000;
    // Asks a question. If it is shown, the player ticks "don't ask again" and taps the button.
    auto ask = [&](const char* button, int32_t currency = MoneyUtil::AllMoney) {
        auto buying = [](int32_t currency) { return paying({currency, 1}, "?", orderNamed("yes ")); };
        MessageAlert({buying, currency}, {.cancel = true, .id = questionId});
        if (!shownMessageAlert()) return;
        frame();
        tap(*shownMessageAlert()->getComp(dontAskAgainBox));
        answer(shownMessageAlert(), button);
    };
    ask(refuseButton);
    EXPECT_FALSE(noTishi(questionId)) << "the tick isn't remembered when the player refuses";
    ask(acceptButton);
    ask("no button: the question isn't shown");
    EXPECT_EQ(carriedOut, "yes yes ");
    ask(refuseButton, MoneyUtil::Yuanbao);
    EXPECT_EQ(carriedOut, "yes yes ") << "the tick was for another currency";
    game = nullptr;
    game = std::make_unique<Session>();
    EXPECT_TRUE(noTishi(questionId)) << "the tick still counts after a new login";
    myself().id = 2;
    EXPECT_FALSE(noTishi(questionId)) << "the tick counts for one character only";
}

// The question whether to revive the hero isn't asked again if the player has ticked "don't ask again", even if he has
// refused. Other questions ignore the tick when he refuses.
TEST_F(PackageAlerts, TheTickOfFallenHeroesCountsWithANoAsWell) {
    for (bool isTicked : {false, true}) {
        MessageAlert("?", orderNamed("yes"), {.cancel = true, .id = Again::FallenHero});
        frame();
        if (isTicked) tap(*shownMessageAlert()->getComp(dontAskAgainBox));
        answer(shownMessageAlert(), refuseButton);
        EXPECT_EQ(noTishi(Again::FallenHero), isTicked);
    }
}

// A question can have a countdown. When it ends, the question counts as accepted. Here a second question replaces the
// first one, whose order is never carried out.
TEST_F(PackageAlerts, AcceptByThemselvesWhenTheirCountdownEnds) {
    MessageAlert("?", orderNamed("old "), {.seconds = 1});
    MessageAlert("?", orderNamed("new "), {.seconds = 1});
    seconds(1.9);
    EXPECT_EQ(carriedOut, "");
    seconds(0.2);
    EXPECT_EQ(carriedOut, "new ");
    EXPECT_FALSE(shownMessageAlert());
}

// The price may change while the question is shown. An order for another price than the player has read isn't sent.
TEST_F(PackageAlerts, CarryOutAnOrderOnlyForThePriceThatThePlayerHasRead) {
    static int price;
    price = 20;
    myself().yb = 100;
    auto questionWithPrice = []() -> Asking {
        if (!price) {
            Alert("gone");
            return Asking();
        }
        return paying({MoneyUtil::Yuanbao, price}, "{0}?", orderNamed("bought for " + std::to_string(price)));
    };
    // The price changes immediately before the player accepts, so that the window can't show the new price in time.
    auto acceptAfterChange = [&](int newPrice) {
        MessageAlert(questionWithPrice);
        frame();
        UIBase3D& accept = *shownMessageAlert()->getComp(acceptButton);
        price = newPrice;
        accept.receive({.type = UIEvent::click, .hit = &accept, .target = &accept});
    };
    acceptAfterChange(30);
    EXPECT_EQ(carriedOut, "") << "the player has read another price";
    EXPECT_TRUE(shownMessageAlert()->getComp(refuseButton)->visible());
    answer(shownMessageAlert(), acceptButton);
    EXPECT_EQ(carriedOut, "bought for 30");

    const std::string notEnoughIngots = language(-1407);
    acceptAfterChange(200);
    EXPECT_FALSE(shownMessageAlert()) << "the player can't pay 200";
    EXPECT_EQ(messagesShown(), notEnoughIngots + " ");

    price = 30;
    acceptAfterChange(0);
    EXPECT_FALSE(shownMessageAlert());
    seconds(.3);
    EXPECT_EQ(messagesShown(), notEnoughIngots + " gone ");
    EXPECT_EQ(carriedOut, "bought for 30");
}

// A question can be a function that returns its present text and order. Its window calls the function again and again
// while it is open. An empty result closes the window.
TEST_F(PackageAlerts, AnOpenQuestionShowsTheNewPriceAndClosesWhenTheOfferIsGone) {
    static int price;
    price = 20;
    myself().yb = 100;
    MessageAlert([]() -> Asking {
        if (!price) {
            Alert("gone");
            return Asking();
        }
        return paying({MoneyUtil::Yuanbao, price}, "{0}?", orderNamed("bought for " + std::to_string(price)));
    });
    price = 30;
    seconds(.5);
    answer(shownMessageAlert(), acceptButton);
    EXPECT_EQ(carriedOut, "bought for 30") << "the question shows the new price";

    MessageAlert("?", orderNamed(" and more"));
    seconds(.5);
    EXPECT_TRUE(shownMessageAlert()) << "a question whose text never changes stays open";

    MessageAlert([]() -> Asking {
        if (price) return {"?", orderNamed("-")};
        Alert("gone");
        return {};
    });
    price = 0;
    seconds(.5);
    EXPECT_FALSE(shownMessageAlert());
    EXPECT_EQ(messagesShown(), "gone ") << "the message comes once";
}

// The player has ticked "don't ask again" for a price of 20. A question for 50 is shown, and while it is open the price
// falls to 30. A new question for 30 would be skipped, but the open one still waits for his answer.
TEST_F(PackageAlerts, AnOpenQuestionIsntAcceptedByAnEarlierTick) {
    static int price;
    price = 20;
    myself().yb = 1000;
    auto ask = [&] {
        auto questionWithPrice = []() -> Asking {
            return paying({MoneyUtil::Yuanbao, price}, "{0}?", orderNamed(std::to_string(price) + " "));
        };
        MessageAlert(questionWithPrice, {.id = 71});
        frame();
    };
    ask();
    tap(*shownMessageAlert()->getComp(dontAskAgainBox));
    answer(shownMessageAlert(), acceptButton);
    price = 50;
    ask();
    price = 30;
    seconds(.5);
    EXPECT_EQ(carriedOut, "20 ") << "30 is below twice the price that he has ticked, but he hasn't answered yet";
    answer(shownMessageAlert(), acceptButton);
    EXPECT_EQ(carriedOut, "20 30 ");
}

// Messages appear one after the other in a stack of four lines, and each disappears after some seconds.
TEST_F(PackageAlerts, TextsPassByOneAfterTheOther) {
    Alert("");
    Alert("购买操作成功");  // "bought": this text is never shown
    // The third "a" is ignored, because the second one is still waiting.
    for (const char* text : {"a", "a", "a", "b", "c", "d"}) Alert(text);
    EXPECT_EQ(messagesShown(), "a ");
    seconds(0.8);
    EXPECT_EQ(messagesShown(), "a a b c ");
    seconds(0.6);
    EXPECT_EQ(messagesShown(), "a b c d ") << "no more than four";
    Alert("d");
    seconds(2.1);
    EXPECT_EQ(messagesShown(), "b c d ");
    Alert("d");
    EXPECT_EQ(messagesShown(), "b c d d ") << "a text may come again some seconds later";

    // AlertCode() shows the text for an error code of the server.
    constexpr int32_t refusal = -1103;
    ErrorUtil::langs.set(std::to_string(refusal), "refused");
    AlertCode(refusal);
    seconds(0.3);
    EXPECT_EQ(messagesShown(), "c d d refused ");

    // When all messages have disappeared, the next one is shown at once.
    seconds(8);
    Alert("alone");
    seconds(3.1);
    Alert("soon after it");
    seconds(0.2);
    EXPECT_EQ(messagesShown(), "soon after it ");

    for (int number = 0; number < 100; ++number) Alert(std::to_string(number));
    seconds(8.2);
    EXPECT_EQ(messagesShown(), "96 97 98 99 ") << "of many waiting messages only the last are shown";
}

}  // namespace
