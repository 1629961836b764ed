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

void UIClipText::_render() {
    const PackMgr::Entry* picture = PackMgr::findSkin(skin_);
    int full = picture ? toInt(picture->width() / std::max(clipX_, 1) + gap_) : 0, pen = 0;
    size_t shown = 0;
    const std::u32string sheet = characters(sheet_);
    for (char32_t c : picture ? characters(text_) : std::u32string()) {
        size_t place = sheet.find(c);
        if (place == sheet.npos) continue;
        int frame = static_cast<int>(place);
        bool narrow = numIndex > 0 && frame > numIndex, half = numIndex < 0 && frame > -numIndex;
        UIClip& clip = glyph(shown++);
        clip.index(frame);
        clip.x(half ? pen + full / 2.0 : pen);
        pen = toInt(pen + (narrow ? full / 1.6 : half ? full / 2.0 : full));
    }
    textWidth_ = shown ? pen - gap_ : 0;
    for (size_t i = 0; i < glyphs_.size(); ++i) {
        glyphs_[i]->visible(i < shown);
        glyphs_[i]->left(glyphs_[i]->x() + alignment());
    }
    resized();
}

double UIClipText::alignment() const {
    double room = clipWidth_ - textWidth_;
    return clipWidth_ <= 0 ? 0 : align_ == "center" ? std::trunc(room / 2) : align_ == "right" ? room : 0;
}

UIClip& UIClipText::glyph(size_t place) {
    if (place == glyphs_.size()) glyphs_.push_back(&add<UIClip>());
    UIClip& clip = *glyphs_[place];
    if (clip.skin() != skin_) clip.skin(skin_);
    clip.clipX(clipX_);
    clip.clipY(clipY_);
    clip.color(color());
    return clip;
}
