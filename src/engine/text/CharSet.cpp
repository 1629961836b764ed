#include "engine/text/CharSet.h"

#include "base/clock.h"
#include "engine/core/TextureSet.h"

namespace {

// Every device takes a texture of this size, and it holds more text than fits on a screen.
constexpr int textureSize = 2048;
constexpr int gap = 1;  // between pictures: what is drawn larger must not show the next one
constexpr int drawnPerFrame = 200;
constexpr int longEnough = 60;  // frames: when the texture is full again so soon, more is to be seen than it holds

constexpr size_t together = 16;  // pixels that the processor compares at once

void brighten(uint8_t* to, const uint8_t* from, size_t count) {
    for (size_t i = 0; i < count; i += together) {
        std::array<uint8_t, together> there, comes;
        std::copy_n(to + i, together, there.begin());
        std::copy_n(from + i, together, comes.begin());
        for (size_t k = 0; k < together; ++k) there[k] = std::max(there[k], comes[k]);
        std::copy_n(there.begin(), together, to + i);
    }
}

// All that is within so many pixels of the character, also beside its thin strokes, which cover less than a pixel.
std::vector<uint8_t> outlineOf(const Font::Picture& face, int thickness) {
    constexpr int strength = 3;
    size_t width = face.width + 2 * thickness, size = width * face.height;
    std::vector<uint8_t> outline(width * (face.height + 2 * thickness) + 2 * thickness + together);
    std::vector<uint8_t> shown(size + together);  // its rows are as long, so that all of them move at once
    int known = 0;
    for (int square = 0; square <= 2 * thickness * thickness; ++square) {  // of the distance
        int part = static_cast<int>(std::clamp(thickness + 1 - std::sqrt(square), 0.0, 1.0) * 256 * strength);
        for (int row = 0; part != known && row < face.height; ++row)
            for (int i = 0; i < face.width; ++i)
                shown[row * width + i] =
                    static_cast<uint8_t>(std::min(face.coverage[size_t(row) * face.width + i] * part >> 8, 255));
        known = part;
        for (int y = -thickness; y <= thickness; ++y)
            for (int x = -thickness; x <= thickness; ++x)
                if (x * x + y * y == square)
                    brighten(&outline[(y + thickness) * width + x + thickness], shown.data(), size);
    }
    outline.resize(width * (face.height + 2 * thickness));
    return outline;
}

// The character as it lies over its outline: how bright, and alpha.
std::string painted(const Font::Picture& face, const GlyphStyle& style) {
    std::vector<uint8_t> outline = outlineOf(face, style.outline);
    std::string pixels(2 * outline.size(), static_cast<char>(style.shade));
    for (size_t i = 0; i < outline.size(); ++i) pixels[2 * i + 1] = static_cast<char>(outline[i]);
    for (int row = 0; row < face.height; ++row)
        for (int column = 0; column < face.width; ++column) {
            int cover = face.coverage[size_t(row) * face.width + column];
            if (!cover) continue;
            size_t place = size_t(row + style.outline) * (face.width + 2 * style.outline) + column + style.outline;
            int below = outline[place] * (255 - cover) / 255, alpha = cover + below;
            pixels[2 * place] = static_cast<char>((cover * 255 + below * style.shade) / alpha);
            pixels[2 * place + 1] = static_cast<char>(alpha);
        }
    return pixels;
}

}  // namespace

CharSet& CharSet::getInstance() {
    static CharSet all;
    return all;
}

CharSet::CharSet()
    : tset(std::make_shared<TextureSet>(Pixels{textureSize, textureSize, {}, Pixels::Gray}, "characters",
                                        TextureSet::Kept)) {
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
    if (frame_ != CacheTimer::frame) {
        frame_ = CacheTimer::frame;
        drawn_ = 0;
    }
    if (drawn_ == drawnPerFrame) return false;
    Font::Picture face = font_.draw(character.txt, character.style->fontSize);
    int outline = character.style->outline, width = face.width + 2 * outline, height = face.height + 2 * outline;
    const Row* row = face.width ? reserve(width, height) : nullptr;
    character.dirty = face.width && !row;
    character.width = 0;  // one without room is tried again with the next text
    if (!row) return true;
    ++drawn_;
    int u = row->right - gap - width;
    std::string pixels = painted(face, *character.style);
    for (int y = 0; y < height; ++y)
        tset->data.bytes.replace(2 * (size_t(row->top + y) * textureSize + u), 2 * width, pixels, 2 * y * width,
                                 2 * width);
    tset->needUpload(row->top, height);
    auto put = [](int16_t& to, int value) { to = static_cast<int16_t>(value); };
    put(character.x, face.x - outline);
    put(character.y, face.y - outline);
    put(character.width, width);
    put(character.height, height);
    put(character.u, u);
    put(character.v, row->top);
    return true;
}

// Room at the end of a row, whose right edge moves behind it.
const CharSet::Row* CharSet::reserve(int width, int height) {
    width += gap;
    height += gap;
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
        clear();
        top = rows_.back().height;
    }
    return &rows_.emplace_back(Row{top, height, 0});
}

// Starts over with what is drawn from now on.
void CharSet::clear() {
    tset->data.bytes.assign(2 * textureSize * textureSize, '\0');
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
