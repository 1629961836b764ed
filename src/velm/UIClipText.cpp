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

// Places a clip for each character of the text. Characters that the picture doesn't contain are left out.
void UIClipText::_render() {
    const PackMgr::Entry* picture = PackMgr::findSkin(skin_);
    int fullWidth = picture ? toInt(picture->width() / std::max(clipX_, 1) + gap_) : 0, x = 0;
    size_t count = 0;
    const std::u32string sheet = characters(sheet_);
    const std::u32string text = picture ? characters(text_) : std::u32string();
    for (char32_t character : text) {
        size_t place = sheet.find(character);
        if (place == sheet.npos) continue;
        int frame = static_cast<int>(place);
        bool isNarrow = numIndex > 0 && frame > numIndex, isHalf = numIndex < 0 && frame > -numIndex;
        double advance = fullWidth;
        if (isNarrow) advance = fullWidth / 1.6;
        if (isHalf) advance = fullWidth / 2.0;
        UIClip& clip = glyph(count);
        ++count;
        clip.index(frame);
        clip.x(isHalf ? x + fullWidth / 2.0 : x);
        x = toInt(x + advance);
    }
    textWidth_ = count ? x - gap_ : 0;
    for (size_t i = 0; i < glyphs_.size(); ++i) {
        glyphs_[i]->visible(i < count);
        glyphs_[i]->left(glyphs_[i]->x() + alignment());
    }
    resized();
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
