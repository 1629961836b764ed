#include "base/text.h"
#include "engine/text/TextField.h"
#include "interface.h"
#include "screens/widgets/ShopNumControl.h"
#include "textsUI.h"
#include "velm/Dialog.h"
#include "velm/HeXie.h"

namespace {

struct Typing : Interface {
    textsUI& view = screen.add<textsUI>();
    Typing() { frame(3); }
};

TEST_F(Typing, StandWhereTheyBelong) { expectPicture("texts"); }

TEST_F(Typing, IsReadAsItWasGiven) {
    HeXie::ts(true);
    view.name.text("没有");
    EXPECT_EQ(view.name.text(), "没有");
    EXPECT_EQ(view.name.nativeText.text(), "冇有");
    tap(view.name);
    type("没");
    view.name.blur();
    EXPECT_EQ(view.name.nativeText.text(), "没有没") << "a player's own words stay";
    HeXie::clear();
}

TEST_F(Typing, WhatAButtonAddsIsSeen) {
    TextInput& line = view.name;
    line.maxChars(0);
    auto expectEndInView = [&] {
        frame(2);
        double end = line.nativeText.x() + line.nativeText.getCaret(characters(line.text()).size()).x;
        EXPECT_GT(end, 0) << line.text();
        EXPECT_LT(end, line.width()) << line.text();
    };
    tap(line);
    type("一句话比输入框长得多，所以只看得见它的末尾，前面的都在左边");
    line.blur();
    line.text(line.text() + "[屠龙刀]");
    expectEndInView();
    line.text("");
    line.text("青溪村(20,20)");
    expectEndInView();
}

// A shop's list may come meanwhile, and says again how many there are.
TEST_F(Typing, ACountIsLeftAloneWhileItIsTyped) {
    auto &more = screen.add<Button>("png.comp.button1"), &less = screen.add<Button>("png.comp.button1");
    more.y(600);
    less.y(660);
    ShopNumControl count{more, less, view.count};
    tap(view.count);
    type("5");
    count.setNum(1);
    type("2");
    EXPECT_EQ(view.count.text(), "52");
    view.count.blur();
    EXPECT_EQ(count.getNum(), 52);
    tap(view.count);
    type("5");
    count.setNum(1);
    view.count.blur();
    EXPECT_EQ(count.getNum(), 5) << "what one reads there is what counts";
    tap(view.count);
    type("500");
    EXPECT_EQ(view.count.text(), "99") << "as many as there are";
    view.count.blur();
    tap(view.count);
    type("0");
    EXPECT_EQ(count.getNum(), 1) << "the least that one can buy";
    view.count.blur();
    count.emptied = 0;
    tap(view.count);
    type("0");
    EXPECT_EQ(count.getNum(), 0) << "who has typed that there are none means it";
    type("5");
    EXPECT_EQ(view.count.text(), "5");
}

TEST_F(Typing, GoesToTheFieldThatWasTapped) {
    EXPECT_FALSE(UI3D::handle({.kind = Input::KeyDown, .key = Key(66)})) << "nobody types: the key is the game's";
    int changes = 0;
    view.name.addEventListener(UIEvent::change, view.then([changes = &changes] { ++*changes; }));
    tap(view.name);
    EXPECT_TRUE(UI3D::handle({.kind = Input::KeyDown, .key = Key(66)}));
    type("剑客");
    type("abc 你好");
    EXPECT_EQ(view.name.text(), "剑客abc 你好");
    EXPECT_EQ(changes, 2);
    key(Key::Left);
    key(Key::Left);
    key(Key::Backspace, false, true);
    EXPECT_EQ(view.name.text(), "剑客你好") << "the word before the caret, with its blank";
    type("12345678901234567890");
    EXPECT_EQ(view.name.text(), "剑客1234567890你好") << "no more than the limit";
    key(Key(65), false, true);
    type("C:\\new");
    EXPECT_EQ(view.name.text(), "C:\\new");
    EXPECT_EQ(view.name.nativeText.text().find('\n'), std::string::npos) << "it stays on its line";
    key(Key(65), false, true);
    type("剑客1234567890你好");
    tap(view.count);
    type("7a8-9b0123");
    EXPECT_EQ(view.count.text(), "78901");
    tap(view.letter);
    type("第一行");
    key(Key::Enter);
    type("第二行");
    key(Key::Up);
    key(Key::Home);
    type("- ");
    EXPECT_EQ(view.letter.text(), "- 第一行\n第二行");
    tap(view.secret);
    type("secret");
    key(Key(65), false, true);
    key(Key(67), false, true);
    EXPECT_EQ(window.clipboard(), "") << "a password is never copied";
    tap(view.name);
    key(Key(65), false, true);
    key(Key(88), false, true);
    EXPECT_EQ(window.clipboard(), "剑客1234567890你好");
    key(Key(86), false, true);
    key(Key(86), false, true);
    EXPECT_EQ(view.name.text(), "剑客1234567890你好");
    happen({.kind = Input::Composing, .text = "nihao"});
    EXPECT_EQ(view.name.text(), "剑客1234567890你好") << "not chosen yet";
    drag(view.letter.devicePlace(60, 10), view.letter.devicePlace(20, 30), 3);
    expectPicture("typing");
    EXPECT_EQ(TextInput::focused(), &view.letter);
    tap(20, 700);
    EXPECT_EQ(TextInput::focused(), nullptr);
}

TEST_F(Typing, ADoubleTapOpensAWindowAndNotTheKeyboard) {
    auto window = make<Dialog>();
    auto& field = window->add<TextInput>();
    auto& opener = screen.add<Button>("png.comp.button1");
    opener.setPosition(600, 340);
    opener.clickHandler(opener.then([window = window.get()] { window->show(); }));
    frame();
    for (int taps = 2; taps; --taps) {
        press(640, 360);
        release(640, 360);
        frame(12);
    }
    EXPECT_TRUE(window->isPopup());
    EXPECT_NE(TextInput::focused(), &field) << "the second tap wasn't for what has come there";
    frame(30);
    tap(640, 360);
    EXPECT_EQ(TextInput::focused(), &field);
}

}  // namespace
