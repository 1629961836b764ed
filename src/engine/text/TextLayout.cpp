#include "engine/text/TextLayout.h"

#include "base/number.h"
#include "engine/text/CharSet.h"

void TextLayout::arrange(double glyphScale, int outline) {
    scale_ = glyphScale;
    lines_.clear();
    startLine();
    CharSet::Size* size = nullptr;
    int fontSize = -1;
    for (Char& c : chars) {
        if (c.pictureWidth > 0) {
            c.width = toInt(c.pictureWidth * scale_);
        } else {
            if (c.style.fontSize != fontSize) {
                fontSize = c.style.fontSize;
                size = &CharSet::getInstance().size(toInt(fontSize * scale_), outline);
            }
            c.instance = &(*size)[c.txt];
            c.width = c.instance->xadvance;
        }
        place(c);
    }
    finish();
}

void TextLayout::place(Char& c) {
    double edge = width * scale_;
    c.shown = c.txt != '\n' && (wordWrap || autoSize != "none" || pen_ + c.width <= edge);
    if (c.txt != '\n' && wordWrap && pen_ + c.width > edge) startLine();
    c.line = static_cast<int>(lines_.size()) - 1;
    c.x = pen_;
    if (c.txt == '\n') return startLine();
    if (!c.shown) return;
    Line& line = lines_.back();
    line.maxFontSize = std::max(line.maxFontSize, c.style.fontSize);
    line.width = pen_ += c.width;
}

void TextLayout::startLine() {
    int top = lines_.empty() ? margin : toInt(lines_.back().top + lines_.back().maxFontSize + leading);
    lines_.push_back({top, 0, 0, 0});
    pen_ = toInt(margin * scale_);
}

void TextLayout::finish() {
    int widest = 0;
    for (Line& line : lines_) {
        widest = std::max(widest, line.width);
        int room = toInt(width * scale_) - line.width;
        line.offsetX = autoSize == "center" ? room / 2 : autoSize == "right" ? room : 0;
    }
    textWidth = widest / scale_;
    textHeight = lines_.back().top + lines_.back().maxFontSize;
    scroll_ = std::min(0.0, (height - textHeight) * scrollV);
    if (autoSize != "none" || textHeight <= height) return;
    for (Char& c : chars) c.shown = c.shown && top(c) >= 0 && top(c) <= height;
}

// Characters of different sizes stand on one line.
double TextLayout::top(const Char& c) const {
    return lines_[c.line].top + lines_[c.line].maxFontSize - c.style.fontSize + scroll_;
}

Rectangle TextLayout::boundaries(const Char& c) const {
    return {(c.x + lines_[c.line].offsetX) / scale_, top(c), c.width / scale_, double(c.style.fontSize)};
}

// On a line without characters it has the height of those that would come.
Rectangle TextLayout::caret(size_t index, int fontSize) const {
    bool atEnd = index >= chars.size();
    const Line& line = atEnd ? lines_.back() : lines_[chars[index].line];
    int x = atEnd ? pen_ : chars[index].x, high = line.maxFontSize ? line.maxFontSize : fontSize;
    return {(x + line.offsetX) / scale_, line.top + scroll_, 0, double(high)};
}

bool TextLayout::fill() {
    bool complete = true;
    quads.clear();
    for (const Char& c : chars) {
        if (!c.shown) continue;
        const Line& line = lines_[c.line];
        int x = c.x + line.offsetX, y = pixels(top(c));
        CharInstance* at = c.instance;
        if (at && at->dirty && !CharSet::getInstance().place(*at)) complete = false;
        else if (at && at->width) add(c, x + at->x, y + at->y, *at);
        if (!c.style.underline) continue;
        CharInstance block;  // the covered one at the start of the texture
        block.width = static_cast<int16_t>(std::min(c.width, CharSet::blockWidth / 2));
        block.height = static_cast<int16_t>(std::max(1, pixels(c.style.underline)));
        add(c, x, y + pixels(c.style.fontSize), block);
    }
    return complete;
}

int TextLayout::pixels(double units) const { return static_cast<int>(std::lround(units * scale_)); }

void TextLayout::add(const Char& c, int x, int y, const CharInstance& at) {
    uint32_t color = c.style.color, bytes = color >> 16 | (color & 0xFF00) | (color & 255) << 16;
    quads.push_back(
        {static_cast<int16_t>(x), static_cast<int16_t>(y), at.width, at.height, at.u, at.outlineU, at.v, bytes});
}
