/*
 * Builds shared interface components and common windows on a test screen, taps and types as a
 * player would, and compares what they show or send. One fixture supplies sample items. The other
 * builds on it, replaces the source of the mall's offers and the follower of links, and fixes the
 * tables and the date. A test fetches its window through `session`, fills it, lets frames or
 * seconds pass, acts, and then reads the window or `heard`, to which the handlers append. The two
 * Look tests search the whole screen for blemishes instead.
 */
#include "arrangement.h"
#include "config/GlobalConfig.h"
#include "engine/sprites/Image3D.h"
#include "features/chat/TweenItemPanel.h"
#include "features/mall/window/messages.h"
#include "features/mall/window/ShopBuyView.h"
#include "features/tooltips/MobileSplitView.h"
#include "gamedata/DateUtil.h"
#include "gamedata/DragVO.h"
#include "gamedata/Prompts.h"
#include "gamedata/ShopVo.h"
#include "gamedata/UserData.h"
#include "Instead.h"
#include "kit.h"
#include "screens/panels/DayAlertView.h"
#include "screens/panels/events.h"
#include "screens/panels/KuaiSuGouMaiView.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/CrosswiseBraceView.h"
#include "screens/widgets/DescLable.h"
#include "screens/widgets/EffectFly.h"
#include "screens/widgets/events.h"
#include "screens/widgets/ListItemPanel.h"
#include "screens/widgets/PageUIControl.h"
#include "screens/widgets/ProPanlView.h"
#include "screens/widgets/ProView.h"
#include "screens/widgets/ShaiXuanView.h"
#include "screens/widgets/ToolFlyUtlis.h"
#include "screens/widgets/UIeffadd.h"
#include "screens/widgets/UserViewer.h"
#include "velm/App.h"

namespace {

struct PackageWidgets : Kit {
    static constexpr int32_t potion = 210200001, sword = 101100002, armour = 102100001;

    // Items of different kinds, qualities and counts.
    static std::vector<Hooks::Item> items(int count) {
        std::vector<Hooks::Item> items;
        for (int i = 0; i < count; ++i) {
            // Every third item, from the first on, is a sword and the others are potions. So
            // items(4) gives a sword, two potions and a sword, with counts 1 to 4 and numbers
            // 20001 to 20004, and items(1)[0] is a single sword.
            auto item = std::make_shared<PropsVO>(i % 3 ? potion : sword, 20001 + i);
            // Colours repeat after seven items, so the lists of 13 and 23 items contain each value
            // from 0 to 6.
            item->color = i % 7;
            item->counts = i + 1;
            items.push_back(item);
        }
        return items;
    }
};

// Puts the common components onto the screen, checks that nothing overlaps or is cut off, and keeps a picture.
TEST_F(PackageWidgets, Look) {
    auto& bag = screen.add<ListItemPanel>("beibao", ListItemPanel::Look{5, 10});
    bag.setPosition(10, 10);
    bag.setData(items(23));
    auto& pages = screen.add<TweenItemPanel>("chat", 5, 2, 0);
    pages.setPosition(10, 480);
    pages.setData(items(13));

    auto& attributes = screen.add<ProPanlView>();
    attributes.setPosition(420, 10);
    attributes.setSize(380, 150);
    // The second list has values for 0 and 2 but none for 8 and 12, so lines with and without a
    // counterpart are drawn together.
    attributes.setData({{0, "1000"}, {2, "100 - 200"}, {8, "10 - 20"}, {12, "5"}}, {{0, "1200"}, {2, "150 - 300"}});
    double y = 170;
    for (int add : {0, 1, 2}) {
        auto& line = screen.add<ProView>();
        // `y` grows before it is used: the lines stand at 200, 230 and 260, between the panel that
        // ends at 160 and the text at 300.
        y += 30;
        line.setPosition(420, y);
        line.dataSource({"攻击:", "100 - 200", "", add});
    }
    auto& text = screen.add<DescLable>();
    text.setPosition(420, 300);
    text.setText("击杀地图上的怪物有机会获得<font color='#ffc617'>神装碎片</font>，收集齐全后可以合成神装。");
    auto& power = screen.add<ClipText>();
    power.setPosition(420, 400);
    power.text("1234567890");
    auto& slider = screen.add<CrosswiseBraceView>();
    slider.setPosition(440, 460);
    slider.value(0.4);

    for (int gender : {1, 2}) {
        UsData player;
        player.gender = gender;
        player.eqvoarr = {std::make_shared<EquipVO>(sword), std::make_shared<EquipVO>(armour)};
        auto& figure = screen.add<UserViewer>();
        // Gender 1 stands at x = 920 and gender 2 at 1090, both with the same equipment.
        figure.setPosition(750 + gender * 170, 250);
        figure.setData(&player);
    }

    auto& button = screen.add<Button>("png.comp.btn.btn_tongyong", "筛选");
    button.setPosition(850, 560);
    auto& filter = screen.add<ShaiXuanView>(&button);
    filter.array(parseJson(R"([{"job": 0}, {"job": 1}, {"cid": 210200001}, {"lvl": 60, "isDown": true}])").value());
    frame(10);
    // ADD_FAILURE doesn't end the test, so each blemish is reported and the picture is kept even
    // then.
    for (const std::string& blemish : blemishes(screen)) ADD_FAILURE() << blemish;
    keepPicture("widgets");
}

// Items that fly into the bag and flashing effects are removed when they end. Then the red dot of a slot.
TEST_F(PackageWidgets, WhatFliesOrFlashesLeavesByItself) {
    auto& grid = screen.add<BaseBoxpanel>(4, 1);
    std::vector<Hooks::Item> rewards = items(4);
    // An empty reward keeps its slot in the grid but has no icon, so only three of the four slots
    // send something flying.
    rewards[1] = nullptr;
    grid.setData(rewards);
    frame();
    Node3D& top = dialogs.getTopBox();
    ToolFlyUtlis::flyBuyitemArr(grid.getitemArr(), {900, 600});
    // Nothing here holds on to the result. What it puts into the top box has to stay there until
    // the flight ends.
    EffectFly({640, 360}, {900, 600});
    UIeffadd::playOnceEff("feirubeibao", grid, 35, 35);
    EXPECT_EQ(top.numChildren(), 4) << "three icons and the effect of EffectFly";
    // Counted after the flash was added to the grid, so this number includes it and must drop by
    // one when the flash ends.
    int slots = grid.numChildren();
    seconds(1.5);
    EXPECT_EQ(grid.numChildren(), slots - 1);
    // 2.5 seconds have passed in total; by now the icons and the flying effect must have left the
    // top box.
    seconds(1);
    EXPECT_EQ(top.numChildren(), 0);

    UIBase3D& slot = *grid.getitemArr()[0];
    // Hiding a dot that was never shown creates none.
    EXPECT_EQ(showTishi(slot, false), nullptr);
    UIBase3D* dot = showTishi(slot, true);
    slot.gray(true);
    // The cast to a reference throws if the first child isn't a picture, so a changed structure of
    // the dot can't pass unnoticed.
    EXPECT_FALSE(dynamic_cast<Image3D&>(*dot->children().front()).gray)
        << "the red dot keeps its colour on a disabled slot";
    // Hiding keeps the dot for later: the next call with `true` must return the same pointer,
    // although it asks for another place and look.
    showTishi(slot, false);
    EXPECT_FALSE(hasTarget(slot));
    EXPECT_EQ(showTishi(slot, true, 5, 6, "quan"), dot) << "a component has only one red dot, which keeps its look";
    removeTishi(slot);
    EXPECT_FALSE(hasTarget(slot));
}

// Common windows: where an item can be bought or found, how many pieces the player wants, and what opens next. The mall
// has `stock` pieces of the items. `heard` lists the links that were followed.
struct PackageWindows : PackageWidgets {
    // Each handler adds a space after its entry, so one comparison checks the content, number and
    // order of what was sent.
    std::string heard;
    static constexpr int32_t soldOut = 210200002, forVips = 210200010, notForSale = 210200011;
    // Static because the replacement for `offerOf` captures nothing. It therefore outlives a test,
    // and the constructor has to set it again.
    static inline int32_t stock;
    Instead others;

    // Sets up what the mall sells, two lists of ways to an item, and the preview of what opens on the next days. It is
    // the third day of the server.
    PackageWindows() {
        stock = 5;
        others.answer(KuaiSuGouMaiView::offerOf, [](int32_t cid) {
            auto entry = std::make_shared<ShopVo>();
            entry->cid = cid;
            entry->MoneyType = 1;
            entry->money = 20;
            entry->vip = cid == forVips;
            entry->cnt = cid == soldOut ? 0 : stock;
            // A null offer means that the mall doesn't sell the item, which leaves it out of the
            // list. An offer whose `cnt` is 0 stays in the list.
            return cid == notForSale ? nullptr : std::shared_ptr<const ShopVo>(entry);
        });
        static std::string* followed;
        // Assigned apart from the declaration, because a static is initialised only once and would
        // otherwise still point to the string of the first fixture.
        followed = &heard;
        others.answer(Prompts::exeStr, [](const std::string& link) { *followed += link + " "; });
        // "tried" has three ways, separated by |, and four items; "lingfu" has a single way and no
        // items. The tests need both shapes of the window.
        addRows("chanchu", R"({"tried": {"get": "首领|任务|充值", "item": [210200001, 210200002, 210200010, 210200011]},
                               "lingfu": {"get": "商城"}})");
        // Only the third row suits a player of level 30 on the third day. Its two paths belong to
        // the two values of `kaiqitime` by position: 王城 to 2, which is reached, and 神兵 to 7, which
        // isn't.
        addRows("yugao", R"({"info": [
            {"level": 60, "time_type": 1, "time_value": [1, 9], "path": "无"},
            {"level": 1, "time_type": 2, "time_value": [1, 9], "path": "无"},
            {"level": 1, "time_type": 1, "time_value": [2, 5], "path": "<mb>wang,王城,0</mb>|<mb>bing,神兵,0</mb>", "img": "png.comp.mianban|png.comp.mianban",
             "but": "第三天开启攻城战，占领王城可得丰厚奖励。|第七天开启神兵。", "kaiqitime": [2, 7]}
        ]})");
        DateUtil::openData().opendate = 20240301;
        // The day of the opening is the first, so two days are added for the third. The sum is in
        // seconds and the clock takes milliseconds.
        GlobalConfig::serverTime((DateUtil::getOpenD() + 2 * 86400) * 1000);
        myself().lvl = 30;
    }
    // Runs after every test of this fixture, also after those that never call App::init.
    ~PackageWindows() override {
        App::dispose();
        GlobalConfig::restTime();
    }
};

// Puts the windows onto the screen, checks that nothing overlaps or is cut off, and keeps a picture.
TEST_F(PackageWindows, Look) {
    auto put = [&](Dialog& window, double x, double y) {
        screen.addChild(window);
        // The position is set last, since showing a window may have centred it already.
        window.setPosition(x, y);
    };
    session<KuaiSuGouMaiView>().showKuaiJie("tried");
    put(session<KuaiSuGouMaiView>(), 10, 10);
    ShopVo entry;
    entry.cid = potion;
    entry.MoneyType = 1;
    entry.money = 20;
    session<ShopBuyView>().showData(entry);
    put(session<ShopBuyView>(), 500, 10);
    session<MobileSplitView>().showData(items(1)[0], {}, 7);
    put(session<MobileSplitView>(), 500, 330);
    App::init({});
    session<DayAlertView>().cheak();
    put(session<DayAlertView>(), 930, 10);
    session<DayAlertView>().scale(0.6);
    frame(10);
    for (const std::string& blemish : blemishes(screen)) ADD_FAILURE() << blemish;
    keepPicture("common windows");
}

// The window with the ways to an item sells the item itself and has links to places that give it.
TEST_F(PackageWindows, LeadToWhereSomethingCanBeHad) {
    auto& popup = session<KuaiSuGouMaiView>();
    // Writes into the same string as the followed links, so the order of both is checked: first
    // the numbers 2, 3 and 4, then the link.
    screen.addEvent(Events::s_shenmilist,
                    [heard = &heard](std::optional<int32_t> shop) { *heard += std::to_string(*shop) + " "; });
    popup.showKuaiJie("unknown");
    EXPECT_FALSE(popup.isPopup());
    popup.showKuaiJie("tried");
    frame();
    EXPECT_EQ(popup.shopList.length(), 3) << "the mall doesn't sell one of the four items";
    EXPECT_FALSE(popup.shopList.getCell(0)->disabled());
    // The stock changes without notice to the window, which asks for the offers again only on the
    // event.
    stock = 0;
    SendEvent(Events::updateBangYuanShangCheng, {});
    EXPECT_TRUE(popup.shopList.getCell(0)->disabled()) << "other players have bought the last pieces";
    tap(popup.linkButton2);
    EXPECT_EQ(heard, "2 3 4 任务 ");
    EXPECT_FALSE(popup.isPopup());

    popup.showKuaiJie("lingfu");
    frame();
    EXPECT_TRUE(popup.isPopup());
    EXPECT_GT(popup.linkButton1.x(), 100) << "a single link is centred";
    EXPECT_FALSE(popup.linkButton2.visible() || popup.shopGroundImage.visible());
    double y = popup.y();
    popup.showKuaiJie("tried");
    // No frame passes in between, so `showKuaiJie` itself has to set the new height and position.
    EXPECT_LT(popup.y(), y) << "the window is higher now, and still centred";
    // The place is given relative to the window and converted to the screen. A tap inside keeps
    // the window open, the one at (10, 700) lies outside and closes it.
    tap(popup.devicePlace(20, 60).x, popup.devicePlace(20, 60).y);
    EXPECT_TRUE(popup.isPopup());
    tap(10, 700);
    EXPECT_FALSE(popup.isPopup());
}

// The window for a purchase sends the command of the shop that sells the item.
TEST_F(PackageWindows, BuyWhereItIsSold) {
    // Two pieces at 20 cost 40, exactly what the player has in either currency, so a higher count
    // or price would change the results.
    myself().yb = 40;
    session<UserData>().hcData.gongxian = 40;
    auto& window = session<ShopBuyView>();
    Owner shops;
    shops.addEvent(Events::s_buy_shangcheng,
                   [heard = &heard](const ShopVo& v) { *heard += "mall" + std::to_string(v.conts) + " "; });
    shops.addEvent(Events::s_buynpcshop,
                   [heard = &heard](const ShopVo& v) { *heard += "npc" + std::to_string(v.conts) + " "; });
    shops.addEvent(Events::s_buyh_shop,
                   [heard = &heard](const ShopVo& v) { *heard += "guild" + std::to_string(v.conts) + " "; });
    shops.addEvent(Events::S_buyPro, [heard = &heard](int id, int count, int) {
        *heard += "auction" + std::to_string(id + count) + " ";
    });
    struct Case {
        int type, MoneyType, id, cnt;
        const char* heard;
        bool open;
    };
    // `type` 6 leads to the mall, whose window stays open. With type 0, currency 8 leads to the
    // guild, and otherwise an `id` leads to the auction, which hears 50 + 2 = 52. With a `cnt` of
    // 1 the guild gets no command, but the window is closed all the same.
    for (const Case& c : {Case{6, 1, 0, 0, "mall2 ", true},
                          {0, 1, 0, 0, "npc2 ", false},
                          {0, 1, 50, 0, "auction52 ", false},
                          {0, 8, 0, 2, "guild2 ", false},
                          {0, 8, 0, 1, "", false}}) {
        heard.clear();
        ShopVo entry;
        entry.cid = potion;
        entry.money = 20;
        // Must not reach the shops: the window counts for itself, and they hear 2 after one tap on
        // the button for more.
        entry.conts = 9;
        entry.type = c.type;
        entry.MoneyType = c.MoneyType;
        entry.id = c.id;
        entry.cnt = c.cnt;
        window.showData(entry);
        frame();
        tap(window.moreButton);
        tap(window.buyButton);
        EXPECT_EQ(heard, c.heard);
        EXPECT_EQ(window.isPopup(), c.open) << c.heard;
    }
}

// The player splits a pile of items. He can type at most as many as there are.
TEST_F(PackageWindows, CountsStayInTheirBounds) {
    auto& window = session<MobileSplitView>();
    // Static, so that the callback can set it without a capture.
    static int32_t chosen;
    auto ask = [&] {
        window.showData(
            items(1)[0], [](int32_t count) { chosen = count; }, 7);
    };
    // The limit comes from here and not from the item, whose own count is 1.
    window.setMaxNum(7);
    ask();
    frame();
    tap(window.moreButton);
    EXPECT_EQ(window.countInput.text(), "7");
    // Backspace removes the 7, and 99 is cut down to the limit of 7. The next Backspace then
    // leaves an empty field for the 3.
    tap(window.countInput);
    key(Key::Backspace);
    type("99");
    EXPECT_EQ(window.countInput.text(), "7");
    key(Key::Backspace);
    type("3");
    tap(window.okButton);
    EXPECT_EQ(chosen, 3);
    // Shown again, the window must suggest 7 and not the 3 that was typed before.
    ask();
    frame();
    tap(window.countInput);
    tap(window.okButton);
    EXPECT_EQ(chosen, 7) << "without typing the suggested number counts";
}

// The preview shows one after the other what opens in the next days.
TEST_F(PackageWindows, TellWhatComesNext) {
    App::init({});
    auto& preview = session<DayAlertView>();
    preview.cheak();
    EXPECT_EQ(preview.goButton.label(), "王城") << "entries for a higher level or after a merge of servers are skipped";
    EXPECT_TRUE(preview.goButton.visible());
    // Each entry stays for about three seconds: after 3.1 the second one is shown, and after 6.1
    // the first one returns.
    seconds(3.1);
    EXPECT_EQ(preview.goButton.label(), "神兵");
    EXPECT_FALSE(preview.goButton.visible()) << "the button is hidden until the day on which it opens";
    EXPECT_FALSE(preview.nextButton.visible());
    seconds(3);
    EXPECT_EQ(preview.goButton.label(), "王城");
    tap(preview.goButton);
    // The link is passed on whole, with its tags but without the | that separated it from the
    // next; the label is only its middle part.
    EXPECT_EQ(heard, "<mb>wang,王城,0</mb> ");
}

}  // namespace
