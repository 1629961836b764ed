#include "interface.h"
#include "treeRowUI.h"
#include "velm/DragManager.h"
#include "velm/Tween.h"
#include "velm/UIMouseMgr.h"
#include "windowUI.h"

namespace {

struct TreeRow : treeRowUI {
    void dataSource(const Value& record) override {
        label.text(record.s("label"));
        label.x(record.d("x"));
    }
};
const Registered<TreeRow> treeRow;

struct Windows : Interface {
    std::shared_ptr<windowUI> kept = make<windowUI>();
    windowUI& view = *kept;

    Windows() {
        view.name = "shop";
        view.tab.selectHandler(view.pages.setIndexHandler());
        view.show();
        frame();
    }
    void open(int page) { tap(*view.tab.items()[page]); }
};

TEST_F(Windows, SwitchTheirPages) {
    open(0);
    EXPECT_EQ(view.pages.selectedIndex(), 0);
    open(0);
    EXPECT_TRUE(view.tab.items()[0]->selected()) << "a second tap doesn't let it go";
    tap(*view.sex.items()[1]);
    EXPECT_EQ(view.sex.selectedValue(), "2");
    tap(view.faction);
    frame();
    expectPicture("window");
    DevicePoint third = view.faction.devicePlace(70, 48 * 3 + 24);
    tap(third.x, third.y);
    EXPECT_EQ(view.faction.label(), "道士");
    std::string many = "0";
    for (int i = 1; i < 30; ++i) many += "," + std::to_string(i);
    view.faction.labels(many);
    tap(view.faction);
    frame();
    drag(third, {third.x, third.y - 1500}, 5);
    frame(30);
    tap(third.x, StageObj::startHeight - 10);
    EXPECT_EQ(view.faction.label(), "29") << "what doesn't fit is dragged into sight";
    drag(view.volume.devicePlace(10, 6), view.volume.devicePlace(500, 6), 3);
    EXPECT_EQ(view.volume.value(), 100);
}

constexpr EventOf<> news{"news"};

struct ReadingPage : Dialog {
    struct Page : View {
        int heard = 0;
        Page() {
            addEvent(news, [this] { ++heard; });
        }
    };
    int heard = 0, drawn = 0;
    Page& page = add<Page>();
    ReadingPage() {
        addEvent(news, [this] { ++heard; });
        redrawOn(news, &ReadingPage::draw);
    }
    void draw() { ++drawn; }
};

TEST_F(Windows, HearOnlyWhileTheyAreShown) {
    auto reader = make<ReadingPage>();
    reader->show();
    SendEvent(news);
    reader->close();
    for (int i = 0; i < 3; ++i) SendEvent(news);
    EXPECT_EQ(reader->heard, 1);
    EXPECT_EQ(reader->page.heard, 1);
    EXPECT_EQ(reader->drawn, 1);
    reader->show();
    EXPECT_EQ(reader->drawn, 2) << "once for all that it has missed";
    SendEvent(news);
    EXPECT_EQ(reader->page.heard, 2);
}

TEST_F(Windows, ShowATreeByItsOpenBranches) {
    open(2);
    std::string xml =
        "<all><a label='武器' isOpen='true'><b label='剑'><c label='木剑'/></b><b label='刀'/></a><a "
        "label='药'/></all>";
    view.tree.xml(xml);
    EXPECT_EQ(view.tree.list.length(), 4);
    view.tree.open(1, true);
    EXPECT_EQ(view.tree.list.length(), 5);
    EXPECT_EQ(view.tree.list.getItem<Value>(2)->s("label"), "木剑");
    EXPECT_EQ(view.tree.list.getItem<Value>(2)->d("x"), 20);
    view.tree.xml(xml);
    EXPECT_EQ(view.tree.list.length(), 5) << "what was open stays open";
    frame(2);
    expectPicture("tree");
    view.tree.xml("<all><a label='药' isOpen='true'><b label='伤药'/></a></all>");
    EXPECT_EQ(view.tree.list.length(), 2) << "before, it had no branches that could have been closed";
}

TEST_F(Windows, TipsStayUntilTheNextPressOrWindow) {
    tap(view.from);
    frame();
    EXPECT_TRUE(TipManager::isShowTips);
    expectPicture("tip");
    press(10, 10);
    EXPECT_FALSE(TipManager::isShowTips);
    release(10, 10);
    UIMouseMgr::stage.send(UIEvent::showTip, std::string("again"));
    EXPECT_TRUE(TipManager::isShowTips);
    auto other = make<windowUI>();
    other->show();
    EXPECT_FALSE(TipManager::isShowTips) << "it would hide what he is asked";
    UIMouseMgr::stage.send(UIEvent::showTip, std::string("of this one"));
    dialogs.closeAll();
    EXPECT_FALSE(TipManager::isShowTips) << "what it told of has gone";
}

TEST_F(Windows, WhatIsDraggedArrivesUnderTheFinger) {
    std::string heard;
    auto hear = [heard = &heard](const DragEvent& event) { *heard += std::any_cast<std::string>(event.data); };
    auto end = [heard = &heard] { *heard += "."; };
    view.to.addEventListener(UIEvent::dragDrop, view.then(hear));
    view.from.addEventListener(UIEvent::dragComplete, view.then(end));
    for (auto place : {view.to.devicePlace(40, 40), DevicePoint{10, 10}}) {
        DevicePoint from = view.from.devicePlace(20, 20);
        press(from.x, from.y);
        auto image = make<Image>("png.comp.gem");
        DragManager::doDrag(1, view.from, image, std::string("gem"));
        move(place.x, place.y);
        EXPECT_TRUE(image->parent());
        release(place.x, place.y);
        EXPECT_FALSE(image->parent());
    }
    EXPECT_EQ(heard, "gem..") << "the second one fell beside it";
    EXPECT_FALSE(TipManager::isShowTips) << "a drag is no tap";
}

TEST_F(Windows, GiveWayToEachOther) {
    std::string closed;
    dialogs.addEventListener(UIEvent::DialogClose,
                             view.then([closed = &closed](const std::string& name) { *closed += name + " "; }));
    std::string how = "?";
    view.closeHandler(view.then([how = &how](const std::string& type) { *how = type; }));
    auto other = make<windowUI>(), question = make<windowUI>(), last = make<windowUI>();
    other->name = "bag";
    question->name = "sure?";
    last->name = "really?";
    other->show();
    EXPECT_EQ(closed, "shop ");
    EXPECT_EQ(how, "other");
    question->popup(0.4);
    last->popup(0.7);
    frame();
    tap(330, 160);
    EXPECT_TRUE(other->isPopup()) << "behind the veil nothing is reached";
    last->close();
    Tween::to(*question, 0.2, {.y = 0, .alpha = 0.5});
    frame(20);
    expectPicture("popup");
    tap(dynamic_cast<UIBase3D&>(*question->getChildByName("close")));
    EXPECT_EQ(closed, "shop really? sure? ");
    dialogs.closeAll();
    EXPECT_FALSE(other->isPopup());
}

// A popup may stay until it is answered.
TEST_F(Windows, LieAboveThePopupThatHasLedToThem) {
    auto question = make<windowUI>();
    question->from.clickHandler(view.then([this] { view.show(); }));
    question->popup();
    frame();
    tap(question->from);
    frame();
    auto& close = dynamic_cast<UIBase3D&>(*view.getChildByName("close"));
    auto later = make<windowUI>();
    later->popup();
    later->setPosition(2000, 0);
    frame();
    tap(close);
    EXPECT_TRUE(view.isPopup()) << "another popup comes first, wherever it stands";
    later->close();
    frame();
    tap(close);
    EXPECT_TRUE(question->isPopup());
    EXPECT_FALSE(view.isPopup());
    question->show();
    frame();
    tap(10, 10);
    EXPECT_TRUE(UIMouseMgr::getObjectsUnderPoint().empty()) << "it is a window like others now";
}

}  // namespace
