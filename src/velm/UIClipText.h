#pragma once
#include "velm/UIBase3D.h"

class UIClip;

// A text whose characters are frames of a picture: combat power, prices, damage.
class UIClipText : public UIBase3D {
public:
    UIClipText() { color(0xFFFFFF); }

    // `sheet` holds the characters in the order of their frames.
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
    int gap() const { return gap_; }
    // The space between the characters. With a negative one they overlap.
    void gap(int pixels) {
        gap_ = pixels;
        later();
    }
    // Characters behind this place of the sheet take less room; those of a negative place half of it.
    int numIndex = 0;
    // "center" or "right" within clipWidth.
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
    UIClip& glyph(size_t place);
    double alignment() const;

    std::vector<UIClip*> glyphs_;  // children; those behind the end of the text are hidden
    std::string skin_, text_, align_, sheet_;
    int clipX_ = 1, clipY_ = 1, gap_ = 0, textWidth_ = 0;
    double clipWidth_ = 0;
};
