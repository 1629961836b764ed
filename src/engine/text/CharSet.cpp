#include "engine/text/CharSet.h"

#include "base/clock.h"
#include "engine/core/TextureSet.h"

namespace {

// Every device takes a texture of this size, and it holds more text than fits on a screen.
constexpr int textureSize = 2048;
constexpr int gap = 1;  // between pictures: what is drawn larger must not show the next one
constexpr int drawnPerFrame = 200;
constexpr int longEnough = 60;  // frames: when the texture is full again so soon, more is to be seen than it holds

// All that is within so many pixels of the character, also beside its thin strokes, which cover less than a pixel.
std::vector<uint8_t> outlineOf(const Font::Picture& face, int thickness) {
    int width = face.width + 2 * thickness;
    std::vector<uint8_t> outline(size_t(width) * (face.height + 2 * thickness));
    for (int y = 0; y <= 2 * thickness; ++y)
        for (int x = 0; x <= 2 * thickness; ++x) {
            double distance = std::hypot(x - thickness, y - thickness);
            constexpr int strength = 3;
            int part = static_cast<int>(std::clamp(thickness + 1 - distance, 0.0, 1.0) * 256 * strength);
            for (int row = 0; part && row < face.height; ++row) {
                const uint8_t* from = &face.coverage[size_t(row) * face.width];
                uint8_t* to = &outline[size_t(row + y) * width + x];
                for (int i = 0; i < face.width; ++i)
                    to[i] = std::max(to[i], uint8_t(std::min(from[i] * part >> 8, 255)));
            }
        }
    return outline;
}

// The character as it lies over its outline: how bright, and alpha.
std::string painted(const Font::Picture& face, const GlyphStyle& style) {
    std::vector<uint8_t> outline = outlineOf(face, style.outline);
    std::string pixels;
    pixels.reserve(outline.size() * 2);
    int width = face.width + 2 * style.outline, height = face.height + 2 * style.outline;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            int column = x - style.outline, row = y - style.outline;
            bool inside = column >= 0 && row >= 0 && column < face.width && row < face.height;
            int cover = inside ? face.coverage[size_t(row) * face.width + column] : 0;
            int below = outline[size_t(y) * width + x] * (255 - cover) / 255, alpha = cover + below;
            pixels += static_cast<char>(alpha ? (cover * 255 + below * style.shade) / alpha : style.shade);
            pixels += static_cast<char>(alpha);
        }
    return pixels;
}

}  // namespace

CharSet& CharSet::getInstance() {
    static CharSet all;
    return all;
}

CharSet::CharSet()
    : tset(std::make_shared<TextureSet>(
          Pixels{textureSize, textureSize, std::string(2 * textureSize * textureSize, '\0'), Pixels::Gray},
          "characters", TextureSet::Kept)) {
    clear();
}

CharSet::Chars& CharSet::chars(const GlyphStyle& style) {
    for (auto& known : chars_)
        if (known->style_ == style) return *known;
    return *chars_.emplace_back(new Chars(font_, style));
}

void CharSet::Chars::addPage(size_t page) {
    pages_.resize(std::max(pages_.size(), page + 1));
    pages_[page] = std::make_unique<Page>();
}

CharInstance& CharSet::Chars::measure(CharInstance& instance, char32_t character) {
    instance.txt = character;
    instance.style = &style_;
    instance.xadvance = static_cast<int16_t>(font_.advance(character, style_.fontSize));
    return instance;
}

bool CharSet::place(CharInstance& character) {
    if (std::exchange(frame_, CacheTimer::frame) != CacheTimer::frame) drawn_ = 0;
    if (drawn_ == drawnPerFrame) return false;
    Font::Picture face = font_.draw(character.txt, character.style->fontSize);
    int outline = character.style->outline, width = face.width + 2 * outline, height = face.height + 2 * outline;
    const Row* row = face.width ? reserve(width, height) : nullptr;
    character.dirty = face.width && !row, character.width = 0;  // one without room is tried again with the next text
    if (!row) return true;
    ++drawn_;
    int u = row->right - gap - width;
    std::string pixels = painted(face, *character.style);
    for (int y = 0; y < height; ++y)
        tset->data.bytes.replace(2 * (size_t(row->top + y) * textureSize + u), 2 * width, pixels, 2 * y * width,
                                 2 * width);
    tset->needUpload(row->top, height);
    auto put = [](int16_t& to, int value) { to = static_cast<int16_t>(value); };
    put(character.x, face.x - outline), put(character.y, face.y - outline);
    put(character.width, width), put(character.height, height);
    put(character.u, u), put(character.v, row->top);
    return true;
}

// Room at the end of a row, whose right edge moves behind it.
const CharSet::Row* CharSet::reserve(int width, int height) {
    width += gap, height += gap;
    if (width > textureSize || height > textureSize / 2) return nullptr;
    auto fits = [&](const Row& row) {
        return height <= row.height && row.height <= height + height / 4 && row.right + width <= textureSize;
    };
    auto row = std::ranges::find_if(rows_, fits);
    Row* found = row != rows_.end() ? &*row : addRow(height);
    if (found) found->right += width;
    return found;
}

CharSet::Row* CharSet::addRow(int height) {
    int top = rows_.back().top + rows_.back().height;
    if (top + height > textureSize) {
        if (CacheTimer::frame - cleared_ < longEnough) return nullptr;
        clear(), top = rows_.back().height;
    }
    return &rows_.emplace_back(Row{top, height, 0});
}

// Starts over with what is drawn from now on.
void CharSet::clear() {
    std::ranges::fill(tset->data.bytes, '\0');
    for (int row = 0; row < blockHeight; ++row)
        tset->data.bytes.replace(2 * size_t(row) * textureSize, 2 * blockWidth, 2 * blockWidth, '\xff');
    tset->needUpload(0, textureSize);
    rows_.assign(1, {0, blockHeight + gap, blockWidth + gap});
    for (auto& chars : chars_)
        for (auto& page : chars->pages_)
            if (page)
                for (CharInstance& instance : *page) instance.dirty = true;
    cleared_ = CacheTimer::frame;
    ++version;
}
