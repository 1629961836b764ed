#include "velm/TextEditor.h"

#include "base/text.h"

#include <algorithm>

namespace {

// A word is a series of characters of the same kind. Chinese and Japanese texts have no spaces between their words, so
// such a series counts as one word.
enum class CharacterKind : int8_t { Space, Punctuation, Letter, Ideograph };

CharacterKind kindOf(char32_t c) {
    using enum CharacterKind;
    constexpr char32_t wideSpace = U'\u3000', firstSymbol = 0x2E80, firstIdeograph = 0x3040, firstWideForm = 0xFF00;
    if (c == ' ' || c == '\n' || c == wideSpace) return Space;
    if (c < 128) return std::isalnum(static_cast<int>(c)) || c == '_' ? Letter : Punctuation;
    if (c < firstSymbol) return Letter;
    return c < firstIdeograph || c >= firstWideForm ? Punctuation : Ideograph;
}

// The length in UTF-16 units.
int unitsOf(char32_t c) { return c > 0xFFFF ? 2 : 1; }

int unitsOf(std::u32string_view text) {
    int units = 0;
    for (char32_t c : text) units += unitsOf(c);
    return units;
}

}  // namespace

// Replaces the whole text. The caret keeps its position, but in a field with one line a caret at the end stays at the
// end.
void TextEditor::text(std::u32string text) {
    for (size_t* place : {&caret_, &anchor_}) {
        bool staysAtEnd = !multiline && *place == text_.size();
        *place = staysAtEnd ? text.size() : std::min(*place, text.size());
    }
    text_ = std::move(text);
}

bool TextEditor::allows(char32_t c) const {
    if (c == '\n') return multiline;
    if (c < ' ' || c == 127) return false;
    std::u32string rule = characters(restrict);
    if (rule.empty()) return true;
    bool isExcluding = rule[0] == '^';
    for (size_t i = isExcluding ? 1 : 0; i < rule.size(); ++i) {
        bool isRange = i + 2 < rule.size() && rule[i + 1] == '-';  // as in "a-z"
        char32_t from = rule[i], to = isRange ? rule[i + 2] : from;
        if (c >= from && c <= to) return !isExcluding;
        if (isRange) i += 2;
    }
    return isExcluding;
}

void TextEditor::insert(std::u32string_view typed) {
    constexpr int withoutLimit = 1 << 20;
    size_t at = first();
    text_.erase(at, last() - at);
    int room = maxChars ? maxChars - unitsOf(text_) : withoutLimit;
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

// The position behind the next word in this direction. Spaces before the word are skipped.
size_t TextEditor::wordEnd(size_t place, int direction) const {
    auto hasNext = [&] { return direction < 0 ? place > 0 : place < text_.size(); };
    auto nextKind = [&] { return kindOf(text_[direction < 0 ? place - 1 : place]); };
    while (hasNext() && nextKind() == CharacterKind::Space) place += direction;
    if (!hasNext()) return place;
    CharacterKind word = nextKind();
    while (hasNext() && nextKind() == word) place += direction;
    return place;
}

void TextEditor::selectAll() {
    anchor_ = 0;
    caret_ = text_.size();
}

void TextEditor::selectWord(size_t place) {
    if (text_.empty()) return;
    place = std::min(place, text_.size() - 1);
    CharacterKind word = kindOf(text_[place]);
    anchor_ = caret_ = place;
    while (anchor_ > 0 && kindOf(text_[anchor_ - 1]) == word) --anchor_;
    while (caret_ < text_.size() && kindOf(text_[caret_]) == word) ++caret_;
}
