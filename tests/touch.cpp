#include "interface.h"
#include "picturesUI.h"
#include "velm/Dialog.h"
#include "velm/Taps.h"
#include "velm/UIMouseMgr.h"

namespace {

// A window with buttons. `heard` gets the name of each tapped button, and "v" for each tap that reaches the window
// itself.
struct Touch : Interface {
    picturesUI& view = screen.add<picturesUI>();
    std::string heard;

    // Two quick taps on the same place, and then so many frames.
    void doubleTap(DevicePoint place, int framesAfter = 30) {
        for (int frames : {12, framesAfter}) {
            press(place.x, place.y);
            release(place.x, place.y);
            frame(frames);
        }
    }

    Touch() {
        for (UIBase3D* part : std::initializer_list<UIBase3D*>{&view.one, &view.two, &view.three, &view.off})
            part->clickHandler(view.then([heard = &heard, part] { *heard += part->name; }));
        view.one.name = "1";
        view.two.name = "2";
        view.three.name = "3";
        view.off.name = "off";
        view.addEventListener(UIEvent::click, view.then([heard = &heard] { *heard += "v"; }));
        frame();
    }
};

// A tap counts for the button on which the finger was both pressed and released, and then for the window around it.
TEST_F(Touch, ATapNeedsPressAndReleaseOnTheSame) {
    tap(view.one);
    EXPECT_EQ(heard, "1v") << "first the button, then the window";
    heard.clear();
    drag(view.one.devicePlace(70, 24), view.two.devicePlace(70, 24), 2);
    EXPECT_EQ(heard, "v") << "only the window contains both places";
    heard.clear();
    tap(view.off);
    EXPECT_EQ(heard, "v") << "the tap goes through a disabled button to the window";
    heard.clear();
    tap(1000, 600);
    EXPECT_EQ(heard, "");
    view.two.removeSelf();
}

// The skin of a button has its states one below the other. The button reacts only where one state is drawn.
TEST_F(Touch, AButtonIsAsHighAsOneOfItsStates) {
    for (const char* skin : {"png.comp.button1", "png.comp.button2", "png.comp.button3"}) {
        auto button = make<Button>();
        button->stateNum(skin[15] - '0');
        button->skin(skin);
        EXPECT_EQ(button->uirect->height, button->height()) << skin << " must not react below the button";
    }
}

TEST_F(Touch, EachFingerHasItsOwnPress) {
    DevicePoint one = view.one.devicePlace(70, 24), two = view.two.devicePlace(70, 24);
    press(one.x, one.y, 1);
    press(two.x, two.y, 2);
    EXPECT_TRUE(view.one.isDown && view.two.isDown);
    release(one.x, one.y, 1);
    release(two.x, two.y, 2);
    EXPECT_EQ(heard, "1v2v");
}

// handle() returns true for input of the interface. All other input moves the player in the world.
TEST_F(Touch, TheWorldGetsWhatNoComponentTakes) {
    DevicePoint one = view.one.devicePlace(70, 24);
    auto at = [](Input::Kind kind, DevicePoint p) { return Input{kind, 1, float(p.x), float(p.y)}; };
    EXPECT_FALSE(UI3D::handle(at(Input::Press, {1000, 600})));
    EXPECT_FALSE(UI3D::handle(at(Input::Move, one))) << "the finger belongs to the world until it is lifted";
    EXPECT_FALSE(UI3D::handle(at(Input::Release, one)));
    EXPECT_TRUE(UI3D::handle(at(Input::Press, one)));
    EXPECT_TRUE(UI3D::handle(at(Input::Release, {1000, 600})));
    auto& grey = screen.add<Button>("png.comp.button1");
    grey.setPosition(980, 590);
    grey.disabled(true);
    frame();
    EXPECT_TRUE(UI3D::handle(at(Input::Press, {1000, 600})))
        << "a tap on a disabled button must not let the player walk there";
}

// A window in the middle of the screen that closes with a tap on its button.
struct Notice : Dialog {
    Button& ok = add<Button>("png.comp.button1");
    Notice() {
        closeOther = false;
        click(ok, [this] { close(); });
    }
};

// Players often tap twice. The second tap must not hit a button that has appeared only because of the first one.
TEST_F(Touch, ADoubleTapIsOneTap) {
    DevicePoint middle{640, 360};
    auto tapTwice = [&] { doubleTap(middle, 0); };
    auto lower = make<Notice>(), upper = make<Notice>();
    auto open = [&](auto... notices) { (notices->show(), ...), frame(60); };

    // Two notices lie one above the other. A double tap closes only the upper one.
    open(lower, upper);
    tapTwice();
    EXPECT_TRUE(!upper->isPopup() && lower->isPopup()) << "the second tap was meant for the upper notice, too";
    frame(30);
    tapTwice();
    EXPECT_FALSE(lower->isPopup());
    EXPECT_TRUE(UI3D::handle({Input::Press, 1, 640, 360}))
        << "a tap right afterwards doesn't let the player walk there either";
    UI3D::handle({Input::Release, 1, 640, 360});

    // The first tap opens a notice with a question. The second one must not answer it.
    open(lower);
    upper->ok.clickHandler({});
    lower->ok.clickHandler(lower->then([upper = upper.get()] { upper->show(); }));
    upper->ok.clickHandler(upper->then([heard = &heard] { *heard += "yes"; }));
    tapTwice();
    EXPECT_EQ(heard, "") << "the player hasn't read the question yet";
    frame(6);
    tapTwice();
    EXPECT_EQ(heard, "") << "further quick taps are still meant for the first notice";
    frame(30);
    tapTwice();
    EXPECT_EQ(heard, "yesyes") << "both taps were meant for the button that was there before";

    // Buttons that close a window may be `quick`: they take the second tap, too.
    auto one = make<Notice>(), two = make<Notice>();
    one->ok.quick(true);
    two->ok.quick(true);
    open(one, two);
    tapTwice();
    EXPECT_TRUE(!one->isPopup() && !two->isPopup()) << "quick buttons close both notices";
    open(lower);
    upper->ok.quick(true);
    heard.clear();
    tapTwice();
    EXPECT_EQ(heard, "") << "but not a quick button of the window that the first tap has opened";
    upper->close();
    upper->ok.quick(false);

    // A tap beside the upper window closes it. Under the finger is now a button of the window below.
    auto wide = make<Notice>();
    auto& beside = wide->add<Button>("png.comp.button1");
    beside.setPosition(0, 200);
    beside.clickHandler(wide->then([heard = &heard] { *heard += "beside"; }));
    upper->ok.scale(2);
    open(wide, upper);
    heard.clear();
    DevicePoint below = beside.devicePlace(20, 20);
    doubleTap(below);
    EXPECT_FALSE(upper->isPopup());
    EXPECT_EQ(heard, "") << "the first tap closes the window, the second one does nothing";
    open(upper);
    for (int taps = 3; taps; --taps) {
        press(below.x, below.y);
        release(below.x, below.y);
        frame(15);
    }
    EXPECT_EQ(heard, "beside") << "a third tap is meant for the button, which the player has seen all the time";
    DevicePoint ground = wide->devicePlace(300, 220);
    wide->uirect = Rectangle{0, 0, 400, 300};
    open(upper);
    heard.clear();
    press(ground.x, ground.y);
    release(ground.x, ground.y);
    frame(6);
    EXPECT_FALSE(upper->isPopup());
    press(below.x, below.y);
    release(below.x, below.y);
    EXPECT_EQ(heard, "beside") << "the first tap was elsewhere, so this one is meant for the button";
    // Taps::waited() says that the player has waited for what appears now, so he must read it first.
    wide->close();
    below = view.one.devicePlace(70, 24);
    tap(view.one);
    frame(30);
    heard.clear();
    view.one.visible(false);
    Taps::waited();
    press(below.x, below.y);
    release(below.x, below.y);
    EXPECT_EQ(heard, "") << "the player hasn't seen yet what appeared after his waiting";
    view.one.visible(true);
}

// A tap can change the label of its button, for example from "mount" to "dismount". The second tap of a double tap must
// not carry out the new label, unless only a number in it has changed.
TEST_F(Touch, WhatAButtonSaysByThenIsntMeant) {
    DevicePoint at = view.one.devicePlace(70, 24);
    view.one.clickHandler(view.then([this] {
        view.one.label("dismount");
        heard += "t";
    }));
    view.one.label("mount");
    frame(30);
    doubleTap(at);
    EXPECT_EQ(heard, "tv");
    view.one.clickHandler(view.then([this] {
        view.one.label("draw (2)");
        heard += "d";
    }));
    view.one.label("draw (3)");
    frame(30);
    heard.clear();
    doubleTap(at);
    EXPECT_EQ(heard, "dvdv") << "only the number has changed";
    view.one.clickHandler(view.then([this] {
        bool begins = view.one.label() != "stop";
        view.one.label(begins ? "stop" : "go on and on");
        Taps::appeared(view.one);
        heard += begins ? "begins " : "stops ";
    }));
    heard.clear();
    for (int taps = 4; taps; --taps) {
        press(at.x, at.y);
        release(at.x, at.y);
        frame(12);
    }
    EXPECT_EQ(heard, "begins vstops v") << "an action that costs something all the time can be stopped at once";
}

// The label of a button changes without a tap. A tap right afterwards was meant for the old label, so it does nothing.
TEST_F(Touch, WhatAButtonSaysByItselfIsReadFirst) {
    DevicePoint at = view.one.devicePlace(70, 24);
    view.one.label("begin");
    frame(30);
    view.one.label("leave");
    press(at.x, at.y);
    release(at.x, at.y);
    EXPECT_EQ(heard, "") << "the player wanted to begin, not to leave";
    frame(30);
    press(at.x, at.y);
    view.one.label("begin");
    release(at.x, at.y);
    EXPECT_EQ(heard, "") << "the label has changed while the finger was down";
    frame(30);
    press(at.x, at.y);
    view.one.label("begin (3)");
    release(at.x, at.y);
    EXPECT_EQ(heard, "1v") << "only the number in the label has changed";
}

// A button opens a panel and closes it again. A double tap does only one of both.
TEST_F(Touch, ADoubleTapOpensAndDoesntCloseAgain) {
    view.one.clickHandler(view.then([this] { view.two.visible(!view.two.visible()); }));
    DevicePoint at = view.one.devicePlace(70, 24);
    for (bool isOpen : {false, true}) {
        doubleTap(at);
        EXPECT_EQ(view.two.visible(), isOpen);
    }
}

TEST_F(Touch, ADoubleTapTicksABoxOnce) {
    DevicePoint at = view.check.devicePlace(10, 10);
    for (bool isHeard : {false, true}) {
        bool was = view.check.selected();
        if (isHeard) view.check.clickHandler(view.then([] {}));
        doubleTap(at);
        EXPECT_NE(view.check.selected(), was) << (isHeard ? "with a listener" : "without a listener");
    }
}

// The first draw was free, the next one costs something. The button says so with Taps::appeared(): quick further taps
// do nothing until the player had time to read the price.
TEST_F(Touch, WhoTapsOnAndOnReadsAPriceFirst) {
    view.one.clickHandler(view.then([this] {
        heard += heard.empty() ? "free " : "paid ";
        Taps::appeared(view.one, 1000);
    }));
    DevicePoint at = view.one.devicePlace(70, 24);
    auto tapAfter = [&](int frames) {
        frame(frames);
        press(at.x, at.y);
        release(at.x, at.y);
    };
    for (int taps = 3; taps; --taps) tapAfter(20);
    EXPECT_EQ(heard, "free v");
    tapAfter(30);
    EXPECT_EQ(heard, "free vpaid v") << "after a pause the player has read the price";
}

// A window that opens by itself takes no taps for half a second, because the player wanted to tap something else.
TEST_F(Touch, WhatComesByItselfTakesNoTapAtFirst) {
    auto offer = make<Notice>();
    tap(view.one);
    heard.clear();
    offer->show();
    frame();
    press(640, 360);
    release(640, 360);
    EXPECT_TRUE(offer->isPopup()) << "the player wanted to tap what was there before";
    frame(30);
    press(640, 360);
    release(640, 360);
    EXPECT_FALSE(offer->isPopup());
}

// The explanation of a button is hidden with the button.
TEST_F(Touch, ATipGoesWithWhatItIsAbout) {
    for (Button* button : {&view.one, &view.two}) button->toolTip("what it does");
    tap(view.two);
    EXPECT_TRUE(TipManager::isShowTips);
    view.one.clickHandler(view.then([this] { view.one.visible(false); }));
    tap(view.one);
    EXPECT_FALSE(TipManager::isShowTips) << "the button has hidden itself";
}

// The tapped window is deleted while the mouse still points at it. The next move of the mouse must not use it.
TEST_F(Touch, AWindowMayEndBetweenAClickAndTheNextMoveOfTheMouse) {
    auto question = make<Dialog>();
    auto& yes = question->add<Button>("png.comp.button1", "yes");
    yes.clickHandler(yes.then([dialog = question.get()] { dialog->close(); }));
    question->show();
    frame(30);
    std::weak_ptr<Node3D> shown = question;
    DevicePoint at = yes.devicePlace(20, 20);
    question.reset();
    press(at.x, at.y, 0);
    for (Input::Kind kind : {Input::Release, Input::Move}) window.happen({kind, 0, float(at.x), float(at.y)});
    frame();
    EXPECT_TRUE(shown.expired());
}

// Compares selected and pressed buttons with a picture. A pressed button is drawn smaller.
TEST_F(Touch, ButtonsGiveWay) {
    view.two.selected(true);
    view.three.setSize(200, 60);
    DevicePoint one = view.one.devicePlace(1, 1), three = view.three.devicePlace(70, 24);
    tap(view.check);
    heard.clear();
    press(one.x, one.y, 1);
    press(three.x, three.y, 2);
    frame();
    expectPicture("pressed");
    release(one.x, one.y, 1);
    EXPECT_EQ(heard, "1v") << "a press at the edge counts, although the pressed button is smaller";
    release(three.x, three.y, 2);
}

}  // namespace
