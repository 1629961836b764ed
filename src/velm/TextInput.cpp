#include "velm/TextInput.h"

#include "base/text.h"
#include "engine/text/TextField.h"
#include "platform/Window.h"
#include "velm/HeXie.h"
#include "velm/Image.h"
#include "velm/Properties.h"
#include "velm/StageObj.h"
#include "velm/UIMouseMgr.h"

namespace {

constexpr int blinkTime = 500;  // milliseconds
constexpr uint32_t selectionColor = 0x4A78C8;
std::weak_ptr<Node3D> focusedField;

std::string utf8(std::u32string_view text) {
    std::string bytes;
    for (char32_t c : text) appendCharacter(bytes, c);
    return bytes;
}

}  // namespace

TextInput::TextInput(std::string_view text) : caret_(add<Image>("1")) {
    caret_.visible(false);
    caret_.mouseEnabled = false;
    setSize(width(), height());
    if (!text.empty()) this->text(text);
}

static const Properties<TextInput> textInputProperties{
    {"restrict", &TextInput::restrict, &TextInput::restrict},
    {"maxChars", &TextInput::maxChars, &TextInput::maxChars},
    {"asPassword", &TextInput::asPassword, &TextInput::asPassword},
    {"editable", &TextInput::editable, &TextInput::editable},
};
// Attributes that layout documents also set on labels, where they have no effect. A Label with textType="input" has
// become a TextInput by then. "font" is ignored, because the game has a single font.
static const Properties<UILabel> fieldProperties{
    {"textType",
     +[](UILabel& label, std::string_view type) {
         if (auto* field = dynamic_cast<TextInput*>(&label)) field->editable(type == "input");
     }},
    {"multiline",
     +[](UILabel& label, std::string_view on) {
         if (auto* field = dynamic_cast<TextInput*>(&label)) field->multiline(toFlag(on));
     }},
    {"font", +[](UILabel&, std::string_view) {}},
};

void TextInput::resized() {
    Label::resized();
    uirect = Rectangle{0, 0, width(), height()};
    scrollRect(*uirect);
}

void TextInput::show(std::string_view text) {
    editor_.text(characters(text));
    isTyped_ = false;
    Label::show(text);
    callLater(&TextInput::arrange);
}

void TextInput::asPassword(bool on) {
    asPassword_ = on;
    fill();
}

void TextInput::editable(bool on) {
    editable_ = on;
    if (!on) blur();
}

std::string TextInput::drawn() const {
    std::u32string text = editor_.text();
    text.insert(editor_.caret(), composing_);
    if (asPassword_) return utf8(std::u32string(text.size(), U'●'));
    // TextField would break the line at a backslash with an "n". The player has typed these two characters himself, so
    // a similar character is drawn for the backslash.
    for (size_t at = text.find(U"\\n"); at != text.npos; at = text.find(U"\\n", at)) text[at] = U'＼';
    bool isByPlayer = isTyped_ || focused() == this;
    return HeXie::active() && !isByPlayer ? HeXie::hexie(utf8(text)) : utf8(text);
}

TextInput* TextInput::focused() { return static_cast<TextInput*>(focusedField.lock().get()); }

void TextInput::focus() {
    TextInput* previous = focused();
    if (previous == this || !editable_) return;
    if (previous) previous->blur();
    focusedField = self();
    UIMouseMgr::stage.add(UIEvent::mouseDown, then(&TextInput::pressed));
    caret_.color(color());
    fill();  // with the text as the player has typed it, see drawn()
    blink();
    callLater(&TextInput::arrange);
    sendEvent(UIEvent::focusIn);
}

void TextInput::blur() {
    if (focused() != this) return;
    focusedField.reset();
    UIMouseMgr::stage.remove(UIEvent::mouseDown, then(&TextInput::pressed));
    clearTimer(&TextInput::blink);
    caret_.visible(false);
    std::u32string unfinished = std::exchange(composing_, {});
    editor_.moveTo(editor_.caret());  // ends the selection
    if (window) window->stopTextInput();
    // An input method may have shown letters for which the player hasn't chosen a character yet. They stay in the text.
    if (!unfinished.empty()) {
        editor_.insert(unfinished);
        edited();
    }
    fill();
    arrange();
    sendEvent(UIEvent::focusOut);
}

void TextInput::pressed(const UIMouseEvent& event) {
    if (event.hit != this) blur();
}

bool TextInput::handle(const Input& input) {
    TextInput* field = focused();
    // KeyUp isn't for the field: the game must be told when a key is released that was pressed before the field got the
    // focus.
    bool isTyping = input.kind == Input::Text || input.kind == Input::Composing || input.kind == Input::KeyDown;
    if (!field || !isTyping) return false;
    field->type(input);
    return true;
}

// Handles typed text and keys. While an input method composes a character, it uses the keys itself.
void TextInput::type(const Input& input) {
    if (input.kind == Input::Composing) {
        composing_ = characters(input.text);
        fill();
        callLater(&TextInput::arrange);
    } else if (input.kind == Input::Text) {
        composing_.clear();
        editor_.insert(characters(input.text));
        edited();
    } else if (input.kind == Input::KeyDown && composing_.empty()) {
        press(input);
    }
}

// Handles the keys that don't type a character. With Control the deleting keys work on whole words.
void TextInput::press(const Input& input) {
    constexpr int backwards = -1, forwards = 1;
    switch (input.key) {
        case Key::Left:
        case Key::Right:
        case Key::Up:
        case Key::Down:
        case Key::Home:
        case Key::End: moveCaret(input); break;
        case Key::Backspace: editor_.erase(backwards, input.control); return edited();
        case Key::Delete: editor_.erase(forwards, input.control); return edited();
        case Key::Enter: return pressEnter();
        case Key::Escape:
        case Key::Back: return blur();
        default:
            if (input.control) shortcut(input.key);
    }
    callLater(&TextInput::arrange);
}

// Handles the arrows, Home and End. With Control the arrows go to the next word, and Home and End to the begin and end
// of the whole text instead of the line. With Shift the caret selects what it passes.
void TextInput::moveCaret(const Input& input) {
    constexpr double farLeft = -1e6, farRight = 1e6;
    bool isControl = input.control, select = input.shift;
    double line = nativeText.getCaret(editor_.caret()).y;
    switch (input.key) {
        case Key::Left: return editor_.step(-1, isControl, select);
        case Key::Right: return editor_.step(1, isControl, select);
        case Key::Up: return moveLines(-1, select);
        case Key::Down: return moveLines(1, select);
        case Key::Home: return editor_.moveTo(isControl ? 0 : placeAt(farLeft, line), select);
        case Key::End: return editor_.moveTo(isControl ? editor_.text().size() : placeAt(farRight, line), select);
        default: break;
    }
}

void TextInput::pressEnter() {
    if (enter_.alive()) return enter_();
    if (!editor_.multiline) return blur();
    editor_.insert(U"\n");
    edited();
}

// Handles a letter that is pressed together with Control: selects all, copies, cuts or pastes.
void TextInput::shortcut(Key key) {
    auto letter = static_cast<char>(key);  // the key of a letter has the code of the capital
    switch (letter) {
        case 'A': editor_.selectAll(); break;
        case 'C': copy(); break;
        case 'X':
            copy();
            editor_.insert(U"");  // deletes the selection
            edited();
            break;
        case 'V':
            if (!window) break;
            editor_.insert(characters(window->clipboard()));
            edited();
            break;
        default: break;
    }
}

// Copies the selection to the clipboard, unless it is a password.
void TextInput::copy() const {
    if (window && !asPassword_ && !editor_.selection().empty()) window->clipboard(utf8(editor_.selection()));
}

// The player has changed the text.
void TextInput::edited() {
    isTyped_ = true;
    Label::show(utf8(editor_.text()));
    callLater(&TextInput::arrange);
    sendEvent(UIEvent::change);
}

// Moves the caret up or down by a number of lines.
void TextInput::moveLines(int lines, bool select) {
    Rectangle caret = nativeText.getCaret(editor_.caret());
    editor_.moveTo(placeAt(caret.x, caret.y + lines * (caret.height + leading())), select);
}

// The text position that is nearest to this point. The distance to the line counts more than the one within the line.
size_t TextInput::placeAt(double x, double y) const {
    constexpr double lineWeight = 1e4;
    size_t nearest = 0;
    double leastDistance = INFINITY;
    for (size_t place = 0; place <= editor_.text().size(); ++place) {
        Rectangle caret = nativeText.getCaret(place);
        double toLine = std::max({caret.y - y, y - caret.bottom(), 0.0});  // 0 within the height of the line
        double withinLine = std::abs(caret.x - x);
        double distance = toLine * lineWeight + withinLine;
        if (distance >= leastDistance) continue;
        leastDistance = distance;
        nearest = place;
    }
    return nearest;
}

// A press places the caret, and a moving finger selects text. A double click selects a word.
void TextInput::receive(const UIMouseEvent& event) {
    bool isPressed = event.type == UIEvent::mouseDown && UIMouseMgr::isTap(event.touchPointID);
    if (isPressed && editable_) {
        focus();
        pointTo(event.touchPointID, event.shift);
        UIMouseMgr::stage.add(UIEvent::mouseMove, then(&TextInput::select));
        UIMouseMgr::stage.add(UIEvent::mouseUp, then(&TextInput::endSelect));
    } else if (event.type == UIEvent::doubleClick) {
        editor_.selectWord(editor_.caret());
        callLater(&TextInput::arrange);
    }
    Label::receive(event);
}

// Moves the caret to the finger.
void TextInput::pointTo(int finger, bool select) {
    UIPoint at = mouse(finger);
    editor_.moveTo(placeAt(at.x + left_, at.y + top_), select);
    callLater(&TextInput::arrange);
}

void TextInput::select(const UIMouseEvent& event) {
    if (UIMouseMgr::isDown(event.touchPointID)) pointTo(event.touchPointID, true);
}

void TextInput::endSelect() {
    UIMouseMgr::stage.remove(UIEvent::mouseMove, then(&TextInput::select));
    UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&TextInput::endSelect));
}

// Scrolls the text, and places the caret and the marks, after a change of the text, the caret or the selection.
void TextInput::arrange() {
    constexpr double caretWidth = 2, underline = 2, background = 0;
    bool isFocused = focused() == this, isComposing = !composing_.empty();
    size_t composedEnd = editor_.caret() + composing_.size();  // the composed characters are drawn behind the caret
    Rectangle caret = nativeText.getCaret(composedEnd);
    keepInView(caret);  // also without the focus, because buttons of the window can change the text as well
    nativeText.setPosition(-left_, -top_);
    caret_.setPosition(caret.x - left_, caret.y - top_);
    caret_.setSize(caretWidth, caret.height);
    for (Image* old : marks_) old->visible(false);
    if (isComposing) mark(editor_.caret(), composedEnd, underline);
    else if (isFocused) mark(editor_.first(), editor_.last(), background);
    if (isFocused && !isComposing) openKeyboard();
}

// The new scroll offset, with which the text from `from` to `to` is visible in a field of this size.
static double scrolledTo(double offset, double from, double to, double fieldSize) {
    return std::max(0.0, std::clamp(offset, to - fieldSize, from));
}

void TextInput::keepInView(const Rectangle& caret) {
    left_ = scrolledTo(left_, caret.x - 2, caret.x + 4, width());
    top_ = scrolledTo(top_, caret.y - 2, caret.bottom() + 2, height());
}

// The area that a part of the text covers, as a rectangle for each line.
std::vector<Rectangle> TextInput::linesOf(size_t from, size_t to) const {
    std::vector<Rectangle> lines;
    for (size_t place = from; place < to; ++place) {
        auto character = nativeText.getCharBoundaries(static_cast<int>(place));
        if (!character) continue;
        bool beginsLine = lines.empty() || lines.back().y != character->y;
        if (beginsLine) lines.push_back(*character);
        else lines.back().width = character->right() - lines.back().x;
    }
    return lines;
}

// Marks a part of the text: with a coloured background, or with an underline of the thickness `underline` if it isn't
// 0.
void TextInput::mark(size_t from, size_t to, double underline) {
    std::vector<Rectangle> lines = linesOf(from, to);
    while (marks_.size() < lines.size()) marks_.push_back(&makeMark());
    for (size_t i = 0; i < lines.size(); ++i) {
        const Rectangle& line = lines[i];
        double top = underline ? line.bottom() : line.y, height = underline ? underline : line.height;
        marks_[i]->visible(true);
        marks_[i]->setPosition(line.x - left_, top - top_);
        marks_[i]->setSize(line.width, height);
    }
}

Image& TextInput::makeMark() {
    auto mark = make<Image>("1");
    mark->color(selectionColor);
    mark->mouseEnabled = false;
    addAt(mark, 0);
    return *mark;
}

void TextInput::blink() {
    caret_.visible(!caret_.visible());
    doLoop(blinkTime, &TextInput::blink);
}

// Opens the keyboard of the device. It also gets the position of the caret, beside which an input method shows the
// characters to choose from.
void TextInput::openKeyboard() const {
    if (!window) return;
    DevicePoint from = devicePlace(caret_.x(), caret_.y()),
                to = devicePlace(caret_.x() + 2, caret_.y() + caret_.height());
    window->startTextInput(toInt(from.x), toInt(from.y), toInt(to.x - from.x), toInt(to.y - from.y));
}
