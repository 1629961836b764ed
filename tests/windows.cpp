#include "interface.h"
#include "treeRowUI.h"
#include "velm/DragManager.h"
#include "velm/Tween.h"
#include "velm/UIMouseMgr.h"
#include "windowUI.h"

namespace {

// A row of the tree, indented by `x`.
struct TreeRow : treeRowUI {
    void dataSource(const Value& record) override {
        label.text(record.s("label"));
        label.x(record.d("x"));
    }
};
const Registered<TreeRow> treeRow;

// A window with tabs, pages and all kinds of choices.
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

// Tabs, choices, a list that opens, and a slider.
TEST_F(Windows, SwitchTheirPages) {
    open(0);
    EXPECT_EQ(view.pages.selectedIndex(), 0);
    open(0);
    EXPECT_TRUE(view.tab.items()[0]->selected()) << "a second tap doesn't deselect the tab";

    // A group of buttons and a list that opens. The third row of the list is "道士" (Taoist).
    tap(*view.sex.items()[1]);
    EXPECT_EQ(view.sex.selectedValue(), "2");
    tap(view.faction);
    frame();
    expectPicture("window");
    DevicePoint third = view.faction.devicePlace(70, 48 * 3 + 24);
    tap(third.x, third.y);
    EXPECT_EQ(view.faction.label(), "道士");

    // A list of 30 rows is higher than the screen.
    std::string labels = "0";
    for (int i = 1; i < 30; ++i) labels += "," + std::to_string(i);
    view.faction.labels(labels);
    tap(view.faction);
    frame();
    drag(third, {third.x, third.y - 1500}, 5);
    frame(30);
    tap(third.x, StageObj::startHeight - 10);
    EXPECT_EQ(view.faction.label(), "29") << "a long list can be scrolled by dragging";

    drag(view.volume.devicePlace(10, 6), view.volume.devicePlace(500, 6), 3);
    EXPECT_EQ(view.volume.value(), 100);
}

constexpr EventOf<> news{"news"};  // an event of the tests

// A window and a page in it, which both count the events that they get.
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

// A hidden window gets no events. When it is shown again, it is drawn once if it has missed any.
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
    EXPECT_EQ(reader->drawn, 2) << "drawn once for all missed events";
    SendEvent(news);
    EXPECT_EQ(reader->page.heard, 2);
}

// The tree lists only the rows in open branches. New data keeps the branches open that were open before.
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
    EXPECT_EQ(view.tree.list.length(), 5) << "the open branch stays open";
    frame(2);
    expectPicture("tree");
    view.tree.xml("<all><a label='药' isOpen='true'><b label='伤药'/></a></all>");
    EXPECT_EQ(view.tree.list.length(), 2) << "this branch is new, so it opens as the data says";
}

// The explanation of a component ("tip") is hidden by the next press, by a new window, and when all windows close.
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
    EXPECT_FALSE(TipManager::isShowTips) << "the explanation would hide the new window";
    UIMouseMgr::stage.send(UIEvent::showTip, std::string("of this one"));
    dialogs.closeAll();
    EXPECT_FALSE(TipManager::isShowTips) << "the explained component is closed";
}

// The component under the finger gets a dragged item. The source is told the end of each drag, also beside a target.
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
    EXPECT_EQ(heard, "gem..") << "the second item was dropped beside the target";
    EXPECT_FALSE(TipManager::isShowTips) << "a drag doesn't count as a tap";
}

// A new window closes the previous one, but a popup lies above it and takes all taps.
TEST_F(Windows, GiveWayToEachOther) {
    std::string closed;
    dialogs.addEventListener(UIEvent::DialogClose,
                             view.then([closed = &closed](const std::string& name) { *closed += name + " "; }));
    std::string reason = "?";
    view.closeHandler(view.then([reason = &reason](const std::string& type) { *reason = type; }));
    auto other = make<windowUI>(), question = make<windowUI>(), last = make<windowUI>();
    other->name = "bag";
    question->name = "sure?";
    last->name = "really?";
    other->show();
    EXPECT_EQ(closed, "shop ");
    EXPECT_EQ(reason, "other");
    question->popup(0.4);
    last->popup(0.7);
    frame();
    tap(330, 160);
    EXPECT_TRUE(other->isPopup()) << "taps don't reach windows behind a popup";
    last->close();
    Tween::to(*question, 0.2, {.y = 0, .alpha = 0.5});
    frame(20);
    expectPicture("popup");
    tap(dynamic_cast<UIBase3D&>(*question->getChildByName("close")));
    EXPECT_EQ(closed, "shop really? sure? ");
    dialogs.closeAll();
    EXPECT_FALSE(other->isPopup());
}

// A popup may open a window, which lies above it. The popup stays until it is answered.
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
    EXPECT_TRUE(view.isPopup()) << "a later popup blocks the window, although it lies elsewhere";
    later->close();
    frame();
    tap(close);
    EXPECT_TRUE(question->isPopup());
    EXPECT_FALSE(view.isPopup());
    question->show();
    frame();
    tap(10, 10);
    EXPECT_TRUE(UIMouseMgr::getObjectsUnderPoint().empty()) << "shown as a window, the popup no longer blocks the rest";
}

}  // namespace
