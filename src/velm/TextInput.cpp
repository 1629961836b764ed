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

constexpr int blinkTime = 500;
constexpr uint32_t selectionColor = 0x4A78C8;
std::weak_ptr<Node3D> typing;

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
// A Label with textType="input" is made as a field. All texts are drawn in the game's one font.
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
    // Texts break their lines at these two characters, but here he typed them.
    for (size_t at = text.find(U"\\n"); at != text.npos; at = text.find(U"\\n", at)) text[at] = U'＼';
    if (asPassword_) return utf8(std::u32string(text.size(), U'●'));
    return HeXie::active() && !isTyped_ && focused() != this ? HeXie::hexie(utf8(text)) : utf8(text);
}

TextInput* TextInput::focused() { return static_cast<TextInput*>(typing.lock().get()); }

void TextInput::focus() {
    TextInput* before = focused();
    if (before == this || !editable_) return;
    if (before) before->blur();
    typing = self();
    UIMouseMgr::stage.add(UIEvent::mouseDown, then(&TextInput::pressed));
    caret_.color(color());
    fill();
    blink();
    callLater(&TextInput::arrange);
    sendEvent(UIEvent::focusIn);
}

void TextInput::blur() {
    if (focused() != this) return;
    typing.reset();
    UIMouseMgr::stage.remove(UIEvent::mouseDown, then(&TextInput::pressed));
    clearTimer(&TextInput::blink);
    caret_.visible(false);
    std::u32string typed = std::exchange(composing_, {});  // what was never chosen stays as it was typed
    editor_.moveTo(editor_.caret());
    if (window) window->stopTextInput();
    if (!typed.empty()) {
        editor_.insert(typed);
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
    // Whoever saw a key go down must see it come up again.
    bool typed = input.kind == Input::Text || input.kind == Input::Composing || input.kind == Input::KeyDown;
    if (!field || !typed) return false;
    field->type(input);
    return true;
}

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

void TextInput::press(const Input& input) {
    bool word = input.control, select = input.shift;
    switch (input.key) {
        case Key::Left: editor_.step(-1, word, select); break;
        case Key::Right: editor_.step(1, word, select); break;
        case Key::Up: moveLines(-1, select); break;
        case Key::Down: moveLines(1, select); break;
        case Key::Home: editor_.moveTo(word ? 0 : placeAt(-1e6, nativeText.getCaret(editor_.caret()).y), select); break;
        case Key::End:
            editor_.moveTo(word ? editor_.text().size() : placeAt(1e6, nativeText.getCaret(editor_.caret()).y), select);
            break;
        case Key::Backspace: editor_.erase(-1, word); return edited();
        case Key::Delete: editor_.erase(1, word); return edited();
        case Key::Enter:
            if (enter_.alive()) return enter_();
            if (!editor_.multiline) return blur();
            editor_.insert(U"\n");
            return edited();
        case Key::Escape:
        case Key::Back: return blur();
        default:
            if (input.control) shortcut(input.key);
    }
    callLater(&TextInput::arrange);
}

void TextInput::shortcut(Key key) {
    switch (static_cast<char>(key)) {
        case 'A': editor_.selectAll(); break;
        case 'C': copy(); break;
        case 'X':
            copy();
            editor_.insert(U"");
            edited();
            break;
        case 'V':
            if (window) {
                editor_.insert(characters(window->clipboard()));
                edited();
            }
            break;
        default: break;
    }
}

// A password stays where it is.
void TextInput::copy() const {
    if (window && !asPassword_ && !editor_.selection().empty()) window->clipboard(utf8(editor_.selection()));
}

void TextInput::edited() {
    isTyped_ = true;
    Label::show(utf8(editor_.text()));
    callLater(&TextInput::arrange);
    sendEvent(UIEvent::change);
}

void TextInput::moveLines(int lines, bool select) {
    Rectangle caret = nativeText.getCaret(editor_.caret());
    editor_.moveTo(placeAt(caret.x, caret.y + lines * (caret.height + leading())), select);
}

// The place between characters that is nearest: first the line, then along it.
size_t TextInput::placeAt(double x, double y) const {
    size_t best = 0;
    double least = INFINITY;
    for (size_t i = 0; i <= editor_.text().size(); ++i) {
        Rectangle caret = nativeText.getCaret(i);
        double down = std::max({caret.y - y, y - caret.bottom(), 0.0}), along = std::abs(caret.x - x);
        if (down * 1e4 + along < least) {
            least = down * 1e4 + along;
            best = i;
        }
    }
    return best;
}

void TextInput::receive(const UIMouseEvent& event) {
    if (event.type == UIEvent::mouseDown && editable_ && UIMouseMgr::isTap(event.touchPointID)) {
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

void TextInput::arrange() {
    bool typed = focused() == this;
    Rectangle caret = nativeText.getCaret(editor_.caret() + composing_.size());
    keepInView(caret);  // also of a text that a button adds to, or takes away
    nativeText.setPosition(-left_, -top_);
    caret_.setPosition(caret.x - left_, caret.y - top_);
    caret_.setSize(2, caret.height);
    for (Image* old : marks_) old->visible(false);
    if (!composing_.empty()) mark(editor_.caret(), editor_.caret() + composing_.size(), 2);
    else if (typed) mark(editor_.first(), editor_.last(), 0);
    if (typed && composing_.empty()) openKeyboard();
}

void TextInput::keepInView(const Rectangle& caret) {
    auto keep = [](double& out, double from, double to, double room) {
        out = std::max(0.0, std::clamp(out, to - room, from));
    };
    keep(left_, caret.x - 2, caret.x + 4, width());
    keep(top_, caret.y - 2, caret.bottom() + 2, height());
}

// One block for each line; `thick` draws a line under it instead.
void TextInput::mark(size_t from, size_t to, double thick) {
    std::vector<Rectangle> lines;
    for (size_t i = from; i < to; ++i) {
        auto character = nativeText.getCharBoundaries(static_cast<int>(i));
        if (!character) continue;
        if (lines.empty() || lines.back().y != character->y) lines.push_back(*character);
        else lines.back().width = character->right() - lines.back().x;
    }
    for (size_t i = 0; i < lines.size(); ++i) {
        if (i == marks_.size()) marks_.push_back(&makeMark());
        marks_[i]->visible(true);
        marks_[i]->setPosition(lines[i].x - left_, (thick ? lines[i].bottom() : lines[i].y) - top_);
        marks_[i]->setSize(lines[i].width, thick ? thick : lines[i].height);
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

// Input methods show their candidates beside the caret.
void TextInput::openKeyboard() const {
    if (!window) return;
    DevicePoint from = devicePlace(caret_.x(), caret_.y()),
                to = devicePlace(caret_.x() + 2, caret_.y() + caret_.height());
    window->startTextInput(toInt(from.x), toInt(from.y), toInt(to.x - from.x), toInt(to.y - from.y));
}
