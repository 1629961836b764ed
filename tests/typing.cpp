#include "base/text.h"
#include "engine/text/TextField.h"
#include "interface.h"
#include "screens/widgets/ShopNumControl.h"
#include "textsUI.h"
#include "velm/Dialog.h"
#include "velm/HeXie.h"

namespace {

// A window with all kinds of text fields.
struct Typing : Interface {
    textsUI& view = screen.add<textsUI>();
    Typing() { frame(3); }
    // Presses this letter with the control key: A selects all, C copies, X cuts and V pastes.
    void control(char letter) { key(Key(letter), false, true); }
};

TEST_F(Typing, StandWhereTheyBelong) { expectPicture("texts"); }

// With HeXie::ts the game shows traditional characters. text() still returns the text as it was set, and what the
// player types himself isn't changed.
TEST_F(Typing, IsReadAsItWasGiven) {
    HeXie::ts(true);
    view.name.text("没有");
    EXPECT_EQ(view.name.text(), "没有");
    EXPECT_EQ(view.name.nativeText.text(), "冇有");
    tap(view.name);
    type("没");
    view.name.blur();
    EXPECT_EQ(view.name.nativeText.text(), "没有没") << "the typed character isn't converted";
    HeXie::clear();
}

// Buttons add names of items and places to a line that is too long for its field. The end of the line must be visible.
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

// The player types how many pieces he buys. If the server's list arrives meanwhile and sets the count again, his digits
// must stay.
TEST_F(Typing, ACountIsLeftAloneWhileItIsTyped) {
    auto &more = screen.add<Button>("png.comp.button1"), &less = screen.add<Button>("png.comp.button1");
    more.y(600);
    less.y(660);

    // The list sets the count to 1 after the first digit.
    ShopNumControl count{more, less, view.count};
    tap(view.count);
    type("5");
    count.setNum(1);
    type("2");
    EXPECT_EQ(view.count.text(), "52") << "the typed digits stay";
    view.count.blur();
    EXPECT_EQ(count.getNum(), 52);
    tap(view.count);
    type("5");
    count.setNum(1);
    view.count.blur();
    EXPECT_EQ(count.getNum(), 5) << "the count is the number in the field";

    // The player can buy from 1 to 99 pieces.
    tap(view.count);
    type("500");
    EXPECT_EQ(view.count.text(), "99") << "the largest possible count";
    view.count.blur();
    tap(view.count);
    type("0");
    EXPECT_EQ(count.getNum(), 1) << "the smallest possible count";
    view.count.blur();
    count.emptied = 0;
    tap(view.count);
    type("0");
    EXPECT_EQ(count.getNum(), 0) << "with `emptied` the player may type 0";
    type("5");
    EXPECT_EQ(view.count.text(), "5");
}

// Types into fields with different rules: a limited name, a number, a letter of several lines and a password.
TEST_F(Typing, GoesToTheFieldThatWasTapped) {
    EXPECT_FALSE(UI3D::handle({.kind = Input::KeyDown, .key = Key(66)}))
        << "without a focused field the key belongs to the game";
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
    EXPECT_EQ(view.name.text(), "剑客你好")
        << "Ctrl and Backspace delete the word before the caret and the space behind it";
    type("12345678901234567890");
    EXPECT_EQ(view.name.text(), "剑客1234567890你好") << "the text is cut off at the limit";
    control('A');
    type("C:\\new");
    EXPECT_EQ(view.name.text(), "C:\\new");
    EXPECT_EQ(view.name.nativeText.text().find('\n'), std::string::npos)
        << "a backslash with an n is no line break in a field of one line";
    control('A');
    type("剑客1234567890你好");
    // A field for numbers takes only digits.
    tap(view.count);
    type("7a8-9b0123");
    EXPECT_EQ(view.count.text(), "78901");
    // Enter begins a new line in a letter.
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
    control('A');
    control('C');
    EXPECT_EQ(window.clipboard(), "") << "a password is never copied";
    tap(view.name);
    control('A');
    control('X');
    EXPECT_EQ(window.clipboard(), "剑客1234567890你好");
    control('V');
    control('V');
    EXPECT_EQ(view.name.text(), "剑客1234567890你好");
    happen({.kind = Input::Composing, .text = "nihao"});
    EXPECT_EQ(view.name.text(), "剑客1234567890你好") << "the input method's text isn't confirmed yet";
    drag(view.letter.devicePlace(60, 10), view.letter.devicePlace(20, 30), 3);
    expectPicture("typing");
    EXPECT_EQ(TextInput::focused(), &view.letter);
    tap(20, 700);
    EXPECT_EQ(TextInput::focused(), nullptr);
}

// A button opens a window with a text field under the finger. The second tap must not focus the field.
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
    EXPECT_NE(TextInput::focused(), &field) << "the second tap was meant for the button";
    frame(30);
    tap(640, 360);
    EXPECT_EQ(TextInput::focused(), &field);
}

}  // namespace
