#include "interface.h"
#include "picturesUI.h"
#include "velm/Dialog.h"
#include "velm/Taps.h"
#include "velm/UIMouseMgr.h"

namespace {

struct Touch : Interface {
    picturesUI& view = screen.add<picturesUI>();
    std::string heard;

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

TEST_F(Touch, ATapNeedsPressAndReleaseOnTheSame) {
    tap(view.one);
    EXPECT_EQ(heard, "1v") << "the button, then what it stands in";
    heard.clear();
    drag(view.one.devicePlace(70, 24), view.two.devicePlace(70, 24), 2);
    EXPECT_EQ(heard, "v") << "only what both stand in";
    heard.clear();
    tap(view.off);
    EXPECT_EQ(heard, "v") << "a disabled one lets it through to the window behind";
    heard.clear();
    tap(1000, 600);
    EXPECT_EQ(heard, "");
    view.two.removeSelf();
}

TEST_F(Touch, AButtonIsAsHighAsOneOfItsStates) {
    for (const char* skin : {"png.comp.button1", "png.comp.button2", "png.comp.button3"}) {
        auto button = make<Button>();
        button->stateNum(skin[15] - '0');
        button->skin(skin);
        EXPECT_EQ(button->uirect->height, button->height()) << skin << " takes no finger below it";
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
    EXPECT_TRUE(UI3D::handle(at(Input::Press, {1000, 600}))) << "who taps a grey button doesn't want to walk there";
}

// What lies in the middle of the screen, and closes with a tap.
struct Notice : Dialog {
    Button& ok = add<Button>("png.comp.button1");
    Notice() {
        closeOther = false;
        click(ok, [this] { close(); });
    }
};

TEST_F(Touch, ADoubleTapIsOneTap) {
    DevicePoint middle{640, 360};
    auto tapTwice = [&] {
        for (int pause : {12, 0}) {
            press(middle.x, middle.y);
            release(middle.x, middle.y);
            frame(pause);
        }
    };
    auto lower = make<Notice>(), upper = make<Notice>();
    auto open = [&](auto... notices) { (notices->show(), ...), frame(60); };
    open(lower, upper);
    tapTwice();
    EXPECT_TRUE(!upper->isPopup() && lower->isPopup()) << "the second one was for the upper one as well";
    frame(30);
    tapTwice();
    EXPECT_FALSE(lower->isPopup());
    EXPECT_TRUE(UI3D::handle({Input::Press, 1, 640, 360})) << "nor does he want to walk there";
    UI3D::handle({Input::Release, 1, 640, 360});

    open(lower);
    upper->ok.clickHandler({});
    lower->ok.clickHandler(lower->then([upper = upper.get()] { upper->show(); }));
    upper->ok.clickHandler(upper->then([heard = &heard] { *heard += "yes"; }));
    tapTwice();
    EXPECT_EQ(heard, "") << "nobody has read what came up there";
    frame(6);
    tapTwice();
    EXPECT_EQ(heard, "") << "who taps on and on means what lay there when he began";
    frame(30);
    tapTwice();
    EXPECT_EQ(heard, "yesyes") << "the same button, which lies there still";

    auto one = make<Notice>(), two = make<Notice>();
    one->ok.quick(true);
    two->ok.quick(true);
    open(one, two);
    tapTwice();
    EXPECT_TRUE(!one->isPopup() && !two->isPopup()) << "crosses are meant for it";
    open(lower);
    upper->ok.quick(true);
    heard.clear();
    tapTwice();
    EXPECT_EQ(heard, "") << "but not that of the window which the first tap has opened";
    upper->close();
    upper->ok.quick(false);

    auto wide = make<Notice>();
    auto& beside = wide->add<Button>("png.comp.button1");
    beside.setPosition(0, 200);
    beside.clickHandler(wide->then([heard = &heard] { *heard += "beside"; }));
    upper->ok.scale(2);
    open(wide, upper);
    heard.clear();
    DevicePoint below = beside.devicePlace(20, 20);
    for (int pause : {12, 30}) {
        press(below.x, below.y);
        release(below.x, below.y);
        frame(pause);
    }
    EXPECT_FALSE(upper->isPopup());
    EXPECT_EQ(heard, "") << "a tap beside a window only closes that, and the second one does nothing";
    open(upper);
    for (int taps = 3; taps; --taps) {
        press(below.x, below.y);
        release(below.x, below.y);
        frame(15);
    }
    EXPECT_EQ(heard, "beside") << "who goes on means the button that he has seen there all the time";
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
    EXPECT_EQ(heard, "beside") << "his first tap was for the ground of the window";
    wide->close();
    below = view.one.devicePlace(70, 24);
    tap(view.one);
    frame(30);
    heard.clear();
    view.one.visible(false);
    Taps::waited();
    press(below.x, below.y);
    release(below.x, below.y);
    EXPECT_EQ(heard, "") << "he has waited long for what came there";
    view.one.visible(true);
}

// Such as one that mounts, and dismounts when the answer has come: both taps were for the first.
TEST_F(Touch, WhatAButtonSaysByThenIsntMeant) {
    DevicePoint at = view.one.devicePlace(70, 24);
    auto tapTwice = [&] {
        for (int pause : {12, 30}) {
            press(at.x, at.y);
            release(at.x, at.y);
            frame(pause);
        }
    };
    view.one.clickHandler(view.then([this] {
        view.one.label("dismount");
        heard += "t";
    }));
    view.one.label("mount");
    frame(30);
    tapTwice();
    EXPECT_EQ(heard, "tv");
    view.one.clickHandler(view.then([this] {
        view.one.label("draw (2)");
        heard += "d";
    }));
    view.one.label("draw (3)");
    frame(30);
    heard.clear();
    tapTwice();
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
    EXPECT_EQ(heard, "begins vstops v") << "what takes something with each moment can be stopped in a hurry";
}

TEST_F(Touch, WhatAButtonSaysByItselfIsReadFirst) {
    DevicePoint at = view.one.devicePlace(70, 24);
    view.one.label("begin");
    frame(30);
    view.one.label("leave");
    press(at.x, at.y);
    release(at.x, at.y);
    EXPECT_EQ(heard, "") << "he was about to begin";
    frame(30);
    press(at.x, at.y);
    view.one.label("begin");
    release(at.x, at.y);
    EXPECT_EQ(heard, "") << "it has changed under his finger";
    frame(30);
    press(at.x, at.y);
    view.one.label("begin (3)");
    release(at.x, at.y);
    EXPECT_EQ(heard, "1v") << "only a number has";
}

TEST_F(Touch, ADoubleTapOpensAndDoesntCloseAgain) {
    view.one.clickHandler(view.then([this] { view.two.visible(!view.two.visible()); }));
    DevicePoint at = view.one.devicePlace(70, 24);
    for (bool isOpen : {false, true}) {
        for (int pause : {12, 30}) {
            press(at.x, at.y);
            release(at.x, at.y);
            frame(pause);
        }
        EXPECT_EQ(view.two.visible(), isOpen);
    }
}

TEST_F(Touch, ADoubleTapTicksABoxOnce) {
    DevicePoint at = view.check.devicePlace(10, 10);
    for (bool isHeard : {false, true}) {
        bool was = view.check.selected();
        if (isHeard) view.check.clickHandler(view.then([] {}));
        for (int pause : {12, 30}) {
            press(at.x, at.y);
            release(at.x, at.y);
            frame(pause);
        }
        EXPECT_NE(view.check.selected(), was) << (isHeard ? "one that does something" : "a mere tick");
    }
}

// The first one was free.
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
    EXPECT_EQ(heard, "free vpaid v") << "he has looked, and means it";
}

TEST_F(Touch, WhatComesByItselfTakesNoTapAtFirst) {
    auto offer = make<Notice>();
    tap(view.one);
    heard.clear();
    offer->show();
    frame();
    press(640, 360);
    release(640, 360);
    EXPECT_TRUE(offer->isPopup()) << "he taps far from his last tap, but it wasn't for this";
    frame(30);
    press(640, 360);
    release(640, 360);
    EXPECT_FALSE(offer->isPopup());
}

TEST_F(Touch, ATipGoesWithWhatItIsAbout) {
    for (Button* button : {&view.one, &view.two}) button->toolTip("what it does");
    tap(view.two);
    EXPECT_TRUE(TipManager::isShowTips);
    view.one.clickHandler(view.then([this] { view.one.visible(false); }));
    tap(view.one);
    EXPECT_FALSE(TipManager::isShowTips) << "it has closed its window";
}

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
    EXPECT_EQ(heard, "1v") << "also at its edge, from which the picture shrinks";
    release(three.x, three.y, 2);
}

}  // namespace
