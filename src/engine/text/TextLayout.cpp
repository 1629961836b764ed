#include "engine/text/TextLayout.h"

#include "base/number.h"
#include "base/text.h"
#include "engine/core/SpriteBatch.h"
#include "engine/text/CharSet.h"

namespace {

// Dark characters stand on light ground, where a dark outline would only make them thick.
bool isDark(uint32_t color) {
    constexpr uint32_t upperHalves = 0x808080;
    return (color & upperHalves) == 0;
}

// Pure red and blue would sink into the dark stone of the windows, and into their own outline: they get some white.
// Pure green and violet glare on everything.
uint32_t legible(uint32_t color) {
    constexpr uint32_t glaring[][2] = {{0x00FF00, 0x58E84C}, {0xFF00FF, 0xCF7CFF}, {0xF40AFD, 0xCF7CFF}};
    for (auto [pure, mild] : glaring)
        if (color == pure) return mild;
    constexpr uint32_t least = 100, wanted = 125, white = 255;
    uint32_t red = color >> 16 & 255, green = color >> 8 & 255, blue = color & 255;
    uint32_t light = (299 * red + 587 * green + 114 * blue) / 1000;
    if (light >= least || std::max({red, green, blue}) < white) return color;
    auto lift = [&](uint32_t part) { return part + (white - part) * (wanted - light) / (white - light); };
    return lift(red) << 16 | lift(green) << 8 | lift(blue);
}

// Punctuation that belongs to what stands before it, or behind it.
bool closes(char32_t c) {
    return std::u32string_view(U"，。、；：？！）》」』】”’…,.;:?!)]}%").find(c) != std::u32string_view::npos;
}
bool opens(char32_t c) { return std::u32string_view(U"（《「『【“‘([{").find(c) != std::u32string_view::npos; }
bool isDigit(char32_t c) { return c >= '0' && c <= '9'; }

}  // namespace

void TextLayout::clear() {
    runs.clear();
    chars.clear();
}

void TextLayout::append(std::string_view text, const Run& run) {
    int index = static_cast<int>(runs.size());
    runs.push_back(run);
    for (size_t at = 0; at < text.size();) chars.push_back({nextCharacter(text, at), index});
}

void TextLayout::arrange(double glyphScale) {
    scale_ = glyphScale;
    edge_ = static_cast<int>(width * scale_);
    isCut_ = !wordWrap && autoSize == "none";
    lines_.clear();
    startLine();
    CharSet::Chars* all = nullptr;
    int run = -1;
    for (Char& c : chars) {
        if (run != c.run) {
            run = c.run;
            const TextStyle& look = style(c);
            all =
                &CharSet::getInstance().chars({toInt(look.fontSize * scale_), isDark(look.color) ? 0 : outline, shade});
        }
        double picture = runs[run].pictureWidth;
        c.instance = picture > 0 ? nullptr : &(*all)[c.txt];
        c.width = picture > 0 ? toInt(picture * scale_) : c.instance->xadvance;
        if (auto cell = takesStrips ? GlyphStrips::find(c.txt, style(c).fontSize) : std::nullopt) {
            c.instance = nullptr;
            c.width = pixels(cell->width);
        }
        place(c);
    }
    finish();
}

void TextLayout::place(Char& c) {
    bool isBeyond = pen_ + c.width > edge_;
    c.shown = c.txt != '\n' && !(isCut_ && isBeyond);
    if (isBeyond && wordWrap && c.txt != '\n') wrap(c);
    c.line = static_cast<int>(lines_.size()) - 1;
    c.x = pen_;
    if (c.txt == '\n') return startLine();
    if (!c.shown) return;
    Line& line = lines_.back();
    line.maxFontSize = std::max(line.maxFontSize, style(c).fontSize);
    line.width = pen_ += c.width;
}

// No line begins with punctuation that closes, or ends with what opens or within a number such as x30: what stands
// before it comes along, unless that was the whole line.
void TextLayout::wrap(const Char& next) {
    int ended = static_cast<int>(lines_.size()) - 1;
    startLine();
    const Char* first = &next;
    auto hasBefore = [&] { return first != chars.data() && first[-1].line == ended; };
    auto isTorn = [&] {
        char32_t before = hasBefore() ? first[-1].txt : 0;
        return closes(first->txt) || opens(before) || ((isDigit(before) || before == 'x') && isDigit(first->txt));
    };
    while (isTorn() && hasBefore() && first[-1].x > pen_) --first;
    if (isTorn() || first == &next) return;
    lines_[ended].width = first->x;
    for (size_t i = first - chars.data(); &chars[i] != &next; ++i) place(chars[i]);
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
    return lines_[c.line].top + lines_[c.line].maxFontSize - style(c).fontSize + scroll_;
}

Rectangle TextLayout::boundaries(const Char& c) const {
    return {(c.x + lines_[c.line].offsetX) / scale_, top(c), c.width / scale_, double(style(c).fontSize)};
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
    int run = -1, line = -1, y = 0, underline = 0;
    uint32_t color = 0;
    auto add = [&](int left, int above, const CharInstance& at) {
        quads.push_back({left, above, at.width, at.height, at.u, at.v, color});
    };
    quads.clear();
    strips.clear();
    for (const Char& c : chars) {
        if (!c.shown) continue;
        if (c.run != run || c.line != line) {
            run = c.run;
            line = c.line;
            y = pixels(top(c));
            color = inBytes(legible(style(c).color));
            underline = style(c).underline;
        }
        int x = c.x + lines_[line].offsetX;
        CharInstance* at = c.instance;
        if (auto cell = takesStrips && !at ? GlyphStrips::find(c.txt, style(c).fontSize) : std::nullopt) {
            auto high = static_cast<int16_t>(pixels(cell->height));
            strips.push_back({{x, y, static_cast<int16_t>(c.width), high, 0, 0, color}, *cell});
        }
        if (at && at->dirty && !CharSet::getInstance().place(*at)) complete = false;
        else if (at && at->width) add(x + at->x, y + at->y, *at);
        if (!underline) continue;
        CharInstance block;  // the covered one at the start of the texture
        block.width = static_cast<int16_t>(std::min(c.width, CharSet::blockWidth));
        block.height = static_cast<int16_t>(std::max(1, pixels(underline)));
        add(x, y + pixels(style(c).fontSize), block);
    }
    return complete;
}

int TextLayout::pixels(double units) const { return static_cast<int>(std::lround(units * scale_)); }
