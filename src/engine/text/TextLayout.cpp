#include "engine/text/TextLayout.h"

#include "base/number.h"
#include "base/text.h"
#include "engine/core/SpriteBatch.h"
#include "engine/text/CharSet.h"

namespace {

// Dark texts have no outline. They stand on a light background, where the dark outline would only make them thicker.
bool isDark(uint32_t color) {
    constexpr uint32_t upperHalves = 0x808080;
    return (color & upperHalves) == 0;
}

// Replaces colours that are hard to read. Pure red and blue are too dark for the dark windows, so some white is mixed
// in. Pure green and violet are too bright, and become milder.
uint32_t legible(uint32_t color) {
    constexpr uint32_t glaring[][2] = {{0x00FF00, 0x58E84C}, {0xFF00FF, 0xCF7CFF}, {0xF40AFD, 0xCF7CFF}};
    for (auto [pure, mild] : glaring)
        if (color == pure) return mild;
    constexpr uint32_t leastBrightness = 100, wantedBrightness = 125, white = 255;
    uint32_t red = color >> 16 & 255, green = color >> 8 & 255, blue = color & 255;
    uint32_t brightness = (299 * red + 587 * green + 114 * blue) / 1000;
    bool isPure = std::max({red, green, blue}) == white;
    if (brightness >= leastBrightness || !isPure) return color;
    auto mixWithWhite = [&](uint32_t part) {
        return part + (white - part) * (wantedBrightness - brightness) / (white - brightness);
    };
    return mixWithWhite(red) << 16 | mixWithWhite(green) << 8 | mixWithWhite(blue);
}

// Punctuation that belongs to the character before it. No line may begin with it.
bool closes(char32_t c) {
    return std::u32string_view(U"，。、；：？！）》」』】”’…,.;:?!)]}%").find(c) != std::u32string_view::npos;
}
// Punctuation that belongs to the character behind it. No line may end with it.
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
    rightEdge_ = static_cast<int>(width * scale_);
    hidesOverflow_ = !wordWrap && autoSize == "none";
    lines_.clear();
    startLine();
    CharSet::Chars* glyphs = nullptr;  // the characters in the style of the present run
    int run = -1;
    for (Char& c : chars) {
        bool isNewRun = run != c.run;
        if (isNewRun) {
            run = c.run;
            GlyphStyle glyphStyle{.fontSize = toInt(style(c).fontSize * scale_),
                                  .outline = isDark(style(c).color) ? 0 : outline,
                                  .outlineBrightness = outlineBrightness};
            glyphs = &CharSet::getInstance().chars(glyphStyle);
        }
        measure(c, *glyphs);
        place(c);
    }
    finish();
}

// Finds out whether a character is drawn as itself or replaced by a picture, and sets its width.
void TextLayout::measure(Char& c, CharSet::Chars& glyphs) {
    c.instance = nullptr;
    std::optional<CharPictures::Cell> replacement;
    if (usesCharPictures) replacement = CharPictures::find(c.txt, style(c).fontSize);
    double pictureWidth = runs[c.run].pictureWidth;
    if (replacement) {
        c.width = pixels(replacement->width);
    } else if (pictureWidth > 0) {
        c.width = toInt(pictureWidth * scale_);
    } else {
        c.instance = &glyphs[c.txt];
        c.width = c.instance->xadvance;
    }
}

// Places a character at the end of the last line, or on a new line if it doesn't fit.
void TextLayout::place(Char& c) {
    bool isLineBreak = c.txt == '\n', fits = pen_ + c.width <= rightEdge_;
    c.shown = !isLineBreak && (fits || !hidesOverflow_);
    if (!fits && wordWrap && !isLineBreak) wrap(c);  // moves `pen_` to the new line
    c.line = static_cast<int>(lines_.size()) - 1;
    c.x = pen_;
    if (isLineBreak) return startLine();
    if (!c.shown) return;
    Line& line = lines_.back();
    line.maxFontSize = std::max(line.maxFontSize, style(c).fontSize);
    pen_ += c.width;
    line.width = pen_;
}

// Starts a new line for the character `next`. A line must not begin with closing punctuation or end with opening
// punctuation, and numbers such as x30 must not be split. To avoid that, characters before `next` are moved to the new
// line as well, unless this would move the whole previous line.
void TextLayout::wrap(const Char& next) {
    int previousLine = static_cast<int>(lines_.size()) - 1;
    startLine();
    const Char* first = &next;  // the first character of the new line
    auto hasCharBefore = [&] { return first != chars.data() && first[-1].line == previousLine; };
    auto isWrongPlace = [&] {
        char32_t before = hasCharBefore() ? first[-1].txt : 0;
        bool splitsNumber = (isDigit(before) || before == 'x') && isDigit(first->txt);
        return closes(first->txt) || opens(before) || splitsNumber;
    };
    auto isLineStart = [&](const Char& c) { return c.x <= pen_; };  // `pen_` is now the start of the new line
    while (isWrongPlace() && hasCharBefore() && !isLineStart(first[-1])) --first;
    bool isGoodPlace = !isWrongPlace(), movesOthers = first != &next;
    if (!isGoodPlace || !movesOthers) return;  // only `next` goes to the new line
    lines_[previousLine].width = first->x;
    for (size_t i = first - chars.data(); &chars[i] != &next; ++i) place(chars[i]);
}

void TextLayout::startLine() {
    int top = lines_.empty() ? margin : toInt(lines_.back().top + lines_.back().maxFontSize + leading);
    lines_.push_back({.top = top, .maxFontSize = 0, .width = 0, .offsetX = 0});
    pen_ = toInt(margin * scale_);
}

// Aligns the lines, measures the text, and hides lines that are scrolled out of the box.
void TextLayout::finish() {
    int widest = 0;
    for (Line& line : lines_) {
        widest = std::max(widest, line.width);
        int freeWidth = toInt(width * scale_) - line.width;
        if (autoSize == "center") line.offsetX = freeWidth / 2;
        if (autoSize == "right") line.offsetX = freeWidth;
    }
    textWidth = widest / scale_;
    textHeight = lines_.back().top + lines_.back().maxFontSize;
    scroll_ = std::min(0.0, (height - textHeight) * scrollV);
    bool isHigherThanBox = textHeight > height;
    if (autoSize != "none" || !isHigherThanBox) return;
    for (Char& c : chars) {
        bool isInBox = top(c) >= 0 && top(c) <= height;
        if (!isInBox) c.shown = false;
    }
}

// The upper edge of a character. Small characters lie lower than large ones, so that all of a line have the same lower
// edge.
double TextLayout::top(const Char& c) const {
    return lines_[c.line].top + lines_[c.line].maxFontSize - style(c).fontSize + scroll_;
}

Rectangle TextLayout::boundaries(const Char& c) const {
    return {(c.x + lines_[c.line].offsetX) / scale_, top(c), c.width / scale_, double(style(c).fontSize)};
}

Rectangle TextLayout::caret(size_t index, int fontSize) const {
    bool isAtEnd = index >= chars.size();
    const Line& line = isAtEnd ? lines_.back() : lines_[chars[index].line];
    int x = isAtEnd ? pen_ : chars[index].x;
    bool isEmptyLine = line.maxFontSize == 0;
    int caretHeight = isEmptyLine ? fontSize : line.maxFontSize;
    return {(x + line.offsetX) / scale_, line.top + scroll_, 0, double(caretHeight)};
}

// Returns false if some characters aren't in the texture yet.
bool TextLayout::fill() {
    bool hasAllGlyphs = true;
    quads.clear();
    charPictures.clear();
    // All characters of a run that stand on the same line have the same y and colour, which are computed once.
    int run = -1, line = -1, y = 0;
    uint32_t color = 0;
    for (const Char& c : chars) {
        if (!c.shown) continue;
        bool isSamePiece = c.run == run && c.line == line;
        if (!isSamePiece) {
            run = c.run;
            line = c.line;
            y = pixels(top(c));
            color = inBytes(legible(style(c).color));
        }
        int x = c.x + lines_[line].offsetX;
        if (!c.instance) addCharPicture(c, x, y, color);
        else if (!addGlyph(*c.instance, x, y, color)) hasAllGlyphs = false;
        if (style(c).underline) addUnderline(c, x, y, color);
    }
    return hasAllGlyphs;
}

// Returns false if the character isn't in the texture yet.
bool TextLayout::addGlyph(CharInstance& glyph, int x, int y, uint32_t color) {
    bool isReady = !glyph.dirty || CharSet::getInstance().place(glyph);
    if (!isReady) return false;
    bool isVisible = glyph.width > 0;  // a space isn't
    if (!isVisible) return true;
    quads.push_back({.x = x + glyph.x,
                     .y = y + glyph.y,
                     .width = glyph.width,
                     .height = glyph.height,
                     .u = glyph.u,
                     .v = glyph.v,
                     .color = color});
    return true;
}

// Adds the picture that replaces a character, if it has one in CharPictures.
void TextLayout::addCharPicture(const Char& c, int x, int y, uint32_t color) {
    if (!usesCharPictures) return;
    auto cell = CharPictures::find(c.txt, style(c).fontSize);
    if (!cell) return;
    Quad quad{.x = x,
              .y = y,
              .width = static_cast<int16_t>(c.width),
              .height = static_cast<int16_t>(pixels(cell->height)),
              .u = 0,
              .v = 0,
              .color = color};
    charPictures.emplace_back(quad, *cell);
}

// An underline is a part of the covered block in the texture's upper left corner.
void TextLayout::addUnderline(const Char& c, int x, int y, uint32_t color) {
    auto lineWidth = static_cast<int16_t>(std::min(c.width, CharSet::blockWidth));
    auto thickness = static_cast<int16_t>(std::max(1, pixels(style(c).underline)));
    int lowerEdge = y + pixels(style(c).fontSize);
    quads.push_back({.x = x, .y = lowerEdge, .width = lineWidth, .height = thickness, .u = 0, .v = 0, .color = color});
}

int TextLayout::pixels(double units) const { return static_cast<int>(std::lround(units * scale_)); }
