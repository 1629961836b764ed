#pragma once
#include <string>
#include <string_view>

// The text of an input field with its caret and selection, and the changes that typing makes to them. Positions are
// numbers of characters: the caret at position 2 stands before the third character.
class TextEditor {
public:
    const std::u32string& text() const { return text_; }
    void text(std::u32string text);

    size_t caret() const { return caret_; }
    // The begin and end of the selection. They are equal when nothing is selected.
    size_t first() const { return std::min(caret_, anchor_); }
    size_t last() const { return std::max(caret_, anchor_); }
    std::u32string selection() const { return text_.substr(first(), last() - first()); }

    // Replaces the selection by the typed text, without characters that aren't allowed or exceed `maxChars`.
    void insert(std::u32string_view typed);
    // Deletes the selection. If it is empty, deletes a character or word before the caret (direction -1) or behind it
    // (1).
    void erase(int direction, bool word = false);
    // Moves the caret. With `select` the text up to the new position is selected, otherwise the selection ends.
    void moveTo(size_t place, bool select = false);
    // Moves the caret by a character or word to the left (direction -1) or right (1).
    void step(int direction, bool word = false, bool select = false);
    void selectAll();
    void selectWord(size_t place);

    // The characters that can be typed: "0-9a-z" allows these, "^0-9" all but these, and "" all characters.
    std::string restrict;
    int maxChars = 0;        // the longest text, in UTF-16 units as the servers count it; 0: no limit
    bool multiline = false;  // the text can contain line breaks

private:
    bool allows(char32_t character) const;
    size_t wordEnd(size_t place, int direction) const;

    std::u32string text_;
    size_t caret_ = 0;
    size_t anchor_ = 0;  // the end of the selection at which the caret doesn't stand
};
