#include "velm/UIClipText.h"

#include "base/text.h"
#include "velm/Properties.h"
#include "velm/UIClip.h"

static const Properties<UIClipText> clipTextProperties{
    {"text", &UIClipText::text, &UIClipText::text},
    {"skin", &UIClipText::skin, &UIClipText::skin},
    {"sheet", &UIClipText::sheet, &UIClipText::sheet},
    {"clipX", &UIClipText::clipX, &UIClipText::clipX},
    {"clipY", &UIClipText::clipY, &UIClipText::clipY},
    {"gap", &UIClipText::gap, &UIClipText::gap},
    {"align", &UIClipText::align, &UIClipText::align},
    {"clipWidth", &UIClipText::clipWidth, &UIClipText::clipWidth},
    {"numIndex", &UIClipText::numIndex},
};

void UIClipText::setSkin(std::string_view skin, std::string_view sheet, int columns, int rows) {
    color(0xFFFFFF);
    clipX(columns);
    clipY(rows);
    this->sheet(sheet);
    this->skin(skin);
}

int UIClipText::textWidth() {
    exeCallLater(&UIClipText::_render);
    return textWidth_;
}

void UIClipText::color(uint32_t value) {
    UIBase3D::color(value);
    later();
}

// Draws the text: shows a clip for each character, and hides the clips that aren't needed.
void UIClipText::_render() {
    size_t count = placeGlyphs();
    for (size_t i = 0; i < glyphs_.size(); ++i) {
        glyphs_[i]->visible(i < count);
        glyphs_[i]->left(glyphs_[i]->x() + alignment());
    }
    resized();
}

// Places a clip for each character of the text from left to right, and returns their number. Characters that the
// picture doesn't contain are left out.
size_t UIClipText::placeGlyphs() {
    constexpr double narrowing = 1.6;
    textWidth_ = 0;
    const PackMgr::Entry* picture = PackMgr::findSkin(skin_);
    if (!picture) return 0;
    int fullWidth = toInt(picture->width() / std::max(clipX_, 1) + gap_), nextX = 0;
    size_t count = 0;
    const std::u32string sheet = characters(sheet_);
    for (char32_t character : characters(text_)) {
        size_t place = sheet.find(character);
        if (place == sheet.npos) continue;
        int frame = static_cast<int>(place);
        UIClip& clip = glyph(count);
        ++count;
        clip.index(frame);
        // The characters behind `numIndex` are narrow. If it is negative, those behind -numIndex are half as wide.
        bool isNarrow = numIndex > 0 && frame > numIndex, isHalf = numIndex < 0 && frame > -numIndex;
        double halfWidth = fullWidth / 2.0, advance = fullWidth;
        if (isNarrow) advance = fullWidth / narrowing;
        if (isHalf) advance = halfWidth;
        clip.x(isHalf ? nextX + halfWidth : nextX);
        nextX = toInt(nextX + advance);
    }
    if (count > 0) textWidth_ = nextX - gap_;
    return count;
}

// How far the text is moved to the right because of `align`.
double UIClipText::alignment() const {
    if (clipWidth_ <= 0) return 0;
    double freeWidth = clipWidth_ - textWidth_;
    if (align_ == "center") return std::trunc(freeWidth / 2);
    return align_ == "right" ? freeWidth : 0;
}

// The clip for the character with this number. It is created if no text was that long before.
UIClip& UIClipText::glyph(size_t place) {
    if (place == glyphs_.size()) glyphs_.push_back(&add<UIClip>());
    UIClip& clip = *glyphs_[place];
    if (clip.skin() != skin_) clip.skin(skin_);
    clip.clipX(clipX_);
    clip.clipY(clipY_);
    clip.color(color());
    return clip;
}
