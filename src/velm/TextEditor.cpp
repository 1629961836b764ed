#include "velm/TextEditor.h"

#include "base/text.h"

#include <algorithm>

namespace {

// Words are runs of the same kind: blanks, signs, letters of the alphabets, and all that is written without blanks.
int kindOf(char32_t c) {
    if (c == ' ' || c == '\n' || c == U'\u3000') return 0;
    if (c < 128) return std::isalnum(static_cast<int>(c)) || c == '_' ? 2 : 1;
    return c < 0x2E80 ? 2 : c < 0x3040 || c >= 0xFF00 ? 1 : 3;
}

int unitsOf(char32_t c) { return c > 0xFFFF ? 2 : 1; }

int unitsOf(std::u32string_view text) {
    int units = 0;
    for (char32_t c : text) units += unitsOf(c);
    return units;
}

}  // namespace

// A line goes on at its end, a longer text is read from where one was.
void TextEditor::text(std::u32string text) {
    for (size_t* place : {&caret_, &anchor_})
        *place = !multiline && *place == text_.size() ? text.size() : std::min(*place, text.size());
    text_ = std::move(text);
}

bool TextEditor::allows(char32_t c) const {
    if (c == '\n') return multiline;
    if (c < ' ' || c == 127) return false;
    std::u32string rule = characters(restrict);
    if (rule.empty()) return true;
    bool others = rule[0] == '^';
    for (size_t i = others; i < rule.size(); ++i) {
        bool range = i + 2 < rule.size() && rule[i + 1] == '-';
        if (c >= rule[i] && c <= rule[range ? i + 2 : i]) return !others;
        if (range) i += 2;
    }
    return others;
}

void TextEditor::insert(std::u32string_view typed) {
    size_t at = first();
    text_.erase(at, last() - at);
    int room = maxChars ? maxChars - unitsOf(text_) : 1 << 20;
    std::u32string added;
    for (char32_t c : typed) {
        if (!allows(c)) continue;
        room -= unitsOf(c);
        if (room < 0) break;
        added += c;
    }
    text_.insert(at, added);
    caret_ = anchor_ = at + added.size();
}

void TextEditor::erase(int direction, bool word) {
    if (first() == last()) step(direction, word, true);
    size_t at = first();
    text_.erase(at, last() - at);
    caret_ = anchor_ = at;
}

void TextEditor::moveTo(size_t place, bool select) {
    caret_ = std::min(place, text_.size());
    if (!select) anchor_ = caret_;
}

void TextEditor::step(int direction, bool word, bool select) {
    if (!select && first() != last()) return moveTo(direction < 0 ? first() : last());
    if (word) return moveTo(wordEnd(caret_, direction), select);
    if (direction > 0 || caret_ > 0) moveTo(caret_ + direction, select);
}

// Over the blanks, then over what comes next.
size_t TextEditor::wordEnd(size_t place, int direction) const {
    auto inside = [&] { return direction < 0 ? place > 0 : place < text_.size(); };
    auto kind = [&] { return kindOf(text_[direction < 0 ? place - 1 : place]); };
    while (inside() && !kind()) place += direction;
    if (!inside()) return place;
    for (int run = kind(); inside() && kind() == run;) place += direction;
    return place;
}

void TextEditor::selectAll() {
    anchor_ = 0;
    caret_ = text_.size();
}

void TextEditor::selectWord(size_t place) {
    if (text_.empty()) return;
    place = std::min(place, text_.size() - 1);
    int run = kindOf(text_[place]);
    for (anchor_ = place; anchor_ > 0 && kindOf(text_[anchor_ - 1]) == run;) --anchor_;
    for (caret_ = place; caret_ < text_.size() && kindOf(text_[caret_]) == run;) ++caret_;
}
