#pragma once
#include "velm/UIBase3D.h"

class UIClip;

// Shows a text in decorated characters, which are drawn in a picture. It is used for numbers such as prices and damage.
class UIClipText : public UIBase3D {
public:
    UIClipText() { color(0xFFFFFF); }

    // Sets the picture `skin`, which consists of columns and rows of characters. `sheet` names these characters in
    // their order, for example "0123456789".
    void setSkin(std::string_view skin, std::string_view sheet, int columns, int rows);
    const std::string& text() const { return text_; }
    void text(std::string_view text) {
        text_ = text;
        later();
    }
    const std::string& skin() const { return skin_; }
    void skin(std::string_view skin) {
        skin_ = skin;
        later();
    }
    const std::string& sheet() const { return sheet_; }
    void sheet(std::string_view characters) {
        sheet_ = characters;
        later();
    }
    int clipX() const { return clipX_; }
    void clipX(int columns) {
        clipX_ = columns;
        later();
    }
    int clipY() const { return clipY_; }
    void clipY(int rows) {
        clipY_ = rows;
        later();
    }
    // The gap between two characters. A negative gap lets them overlap.
    int gap() const { return gap_; }
    void gap(int pixels) {
        gap_ = pixels;
        later();
    }
    // Characters behind this index in `sheet` are narrower than the others. If it is negative, those behind -numIndex
    // are half as wide. 0: all have the same width.
    int numIndex = 0;
    // "center" or "right" aligns the text within `clipWidth`. Otherwise it starts on the left.
    const std::string& align() const { return align_; }
    void align(std::string_view align) {
        align_ = align;
        later();
    }
    double clipWidth() const { return clipWidth_; }
    void clipWidth(double width) {
        clipWidth_ = width;
        later();
    }

    int textWidth();
    using UIBase3D::color;
    void color(uint32_t value) override;

private:
    void later() { callLater(&UIClipText::_render); }
    void _render();
    size_t placeGlyphs();
    UIClip& glyph(size_t place);
    double alignment() const;

    std::vector<UIClip*> glyphs_;  // a child for each character; those that the text doesn't need now are hidden
    std::string skin_, text_, align_, sheet_;
    int clipX_ = 1, clipY_ = 1, gap_ = 0, textWidth_ = 0;
    double clipWidth_ = 0;
};
