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

// Whether a list of characters and ranges such as "0-9a-z_" contains this character.
static bool listContains(std::u32string_view list, char32_t c) {
    for (size_t i = 0; i < list.size(); ++i) {
        bool isRange = i + 2 < list.size() && list[i + 1] == '-';  // as in "a-z"
        char32_t from = list[i], to = isRange ? list[i + 2] : from;
        if (c >= from && c <= to) return true;
        if (isRange) i += 2;
    }
    return false;
}

// Whether this character can be typed. `restrict` lists the allowed characters, or those that aren't allowed behind a
// "^".
bool TextEditor::allows(char32_t c) const {
    constexpr char32_t deleteCharacter = 127;
    if (c == '\n') return multiline;
    bool isControlCharacter = c < ' ' || c == deleteCharacter;
    if (isControlCharacter) return false;
    std::u32string rule = characters(restrict);
    if (rule.empty()) return true;
    bool isExcluding = rule[0] == '^';
    if (isExcluding) return !listContains(std::u32string_view(rule).substr(1), c);
    return listContains(rule, c);
}

// Replaces the selection. Characters that aren't allowed are left out, and so is what exceeds the longest text.
void TextEditor::insert(std::u32string_view typed) {
    constexpr int withoutLimit = 1 << 20;
    size_t at = first();
    text_.erase(at, last() - at);
    int room = maxChars ? maxChars - unitsOf(text_) : withoutLimit;  // in UTF-16 units, like maxChars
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
    bool isNothingSelected = first() == last();
    if (isNothingSelected) step(direction, word, true);  // selects the character or the word
    size_t at = first();
    text_.erase(at, last() - at);
    caret_ = anchor_ = at;
}

void TextEditor::moveTo(size_t place, bool select) {
    caret_ = std::min(place, text_.size());
    if (!select) anchor_ = caret_;
}

// Moves the caret by one character, or with `word` by one word. If a text is selected and `select` is false, the
// selection ends instead, and the caret moves to its edge.
void TextEditor::step(int direction, bool word, bool select) {
    bool endsSelection = !select && first() != last();
    if (endsSelection) return moveTo(direction < 0 ? first() : last());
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
