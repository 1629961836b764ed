#pragma once
#include <string>
#include <string_view>

// What typing does to a text: the caret, the selection, and the limits of the field. Places count characters.
class TextEditor {
public:
    const std::u32string& text() const { return text_; }
    void text(std::u32string text);

    size_t caret() const { return caret_; }
    size_t first() const { return std::min(caret_, anchor_); }  // of the selection, which may be empty
    size_t last() const { return std::max(caret_, anchor_); }
    std::u32string selection() const { return text_.substr(first(), last() - first()); }

    // In place of the selection, as far as it is allowed and fits.
    void insert(std::u32string_view typed);
    // The selection, or a character or word before or behind the caret.
    void erase(int direction, bool word = false);
    // `select` leaves the other end of the selection where it was.
    void moveTo(size_t place, bool select = false);
    void step(int direction, bool word = false, bool select = false);
    void selectAll();
    void selectWord(size_t place);

    // "0-9a-z" are allowed, "^0-9" all others; "" everything. Line breaks come only into fields of several lines.
    std::string restrict;
    int maxChars = 0;  // as the servers count them; 0: no limit
    bool multiline = false;

private:
    bool allows(char32_t character) const;
    size_t wordEnd(size_t place, int direction) const;

    std::u32string text_;
    size_t caret_ = 0, anchor_ = 0;
};
