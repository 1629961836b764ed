#include "engine/text/CharSet.h"

#include "base/clock.h"
#include "engine/core/TextureSet.h"

namespace {

// All GPUs support a texture of this size. It has room for more characters than a screen usually shows.
constexpr int textureSize = 2048;
constexpr int gap = 1;  // empty pixels between pictures, because an enlarged character also shows its neighbour pixels
constexpr int drawnPerFrame = 200;  // drawing more characters would hold up the frame
// If the texture is full again within so many frames, the screen shows more characters than the texture holds. Clearing
// it in each frame wouldn't help.
constexpr int framesBetweenClearings = 60;

constexpr size_t blockSize = 16;  // bytes that the processor compares with one instruction

// Sets each byte to the larger of the two values. Works in whole blocks, so both buffers have to be longer by a block.
void keepLarger(uint8_t* to, const uint8_t* from, size_t count) {
    for (size_t i = 0; i < count; i += blockSize) {
        std::array<uint8_t, blockSize> present, other;
        std::copy_n(to + i, blockSize, present.begin());
        std::copy_n(from + i, blockSize, other.begin());
        for (size_t k = 0; k < blockSize; ++k) present[k] = std::max(present[k], other[k]);
        std::copy_n(present.begin(), blockSize, to + i);
    }
}

// Copies the coverage of a character, multiplied by factor / 256, into rows that are `rowSize` bytes long.
void copyStronger(const Font::Picture& face, int factor, size_t rowSize, std::vector<uint8_t>& copy) {
    for (int row = 0; row < face.height; ++row)
        for (int column = 0; column < face.width; ++column) {
            int coverage = face.coverage[size_t(row) * face.width + column];
            copy[row * rowSize + column] = static_cast<uint8_t>(std::min(coverage * factor >> 8, 255));
        }
}

// Computes the coverage of the outline: the character is copied to all places up to `thickness` pixels away, and the
// largest value of all copies counts. The copies are three times as strong as the character. Without that the outline
// of thin strokes would be faint, because these cover only a part of a pixel.
std::vector<uint8_t> outlineOf(const Font::Picture& face, int thickness) {
    constexpr int strength = 3;
    size_t width = face.width + 2 * thickness, height = face.height + 2 * thickness;
    size_t copySize = width * face.height;
    std::vector<uint8_t> outline(width * height + 2 * thickness + blockSize);
    std::vector<uint8_t> copy(copySize + blockSize);  // its rows are as long as those of the outline
    int lastFactor = 0;
    for (int squaredDistance = 0; squaredDistance <= 2 * thickness * thickness; ++squaredDistance) {
        double share = std::clamp(thickness + 1 - std::sqrt(squaredDistance), 0.0, 1.0);  // fades at the outer edge
        int factor = static_cast<int>(share * 256 * strength);
        if (factor != lastFactor) copyStronger(face, factor, width, copy);
        lastFactor = factor;
        for (int y = -thickness; y <= thickness; ++y)
            for (int x = -thickness; x <= thickness; ++x)
                if (x * x + y * y == squaredDistance)
                    keepLarger(&outline[(y + thickness) * width + x + thickness], copy.data(), copySize);
    }
    outline.resize(width * height);
    return outline;
}

// Draws a character over its outline. Each pixel of the result has two bytes: brightness and alpha.
std::string painted(const Font::Picture& face, const GlyphStyle& style) {
    std::vector<uint8_t> outline = outlineOf(face, style.outline);
    // First all pixels get the colour and the alpha of the outline, then the character is drawn over them.
    std::string pixels(2 * outline.size(), static_cast<char>(style.outlineBrightness));
    for (size_t i = 0; i < outline.size(); ++i) pixels[2 * i + 1] = static_cast<char>(outline[i]);
    size_t rowSize = face.width + 2 * style.outline;
    for (int row = 0; row < face.height; ++row)
        for (int column = 0; column < face.width; ++column) {
            int coverage = face.coverage[size_t(row) * face.width + column];
            if (!coverage) continue;
            size_t pixel = size_t(row + style.outline) * rowSize + column + style.outline;
            // The character covers a part of the pixel, and the outline is seen in the rest.
            int visibleOutline = outline[pixel] * (255 - coverage) / 255, alpha = coverage + visibleOutline;
            int brightness = (coverage * 255 + visibleOutline * style.outlineBrightness) / alpha;
            pixels[2 * pixel] = static_cast<char>(brightness);
            pixels[2 * pixel + 1] = static_cast<char>(alpha);
        }
    return pixels;
}

}  // namespace

CharSet& CharSet::getInstance() {
    static CharSet charSet;
    return charSet;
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

// Returns false only if this frame has drawn too many characters already. A character that has no picture, or for which
// the texture has no room, is placed without one.
bool CharSet::place(CharInstance& character) {
    bool isNewFrame = frame_ != CacheTimer::frame;
    if (isNewFrame) drawn_ = 0;
    frame_ = CacheTimer::frame;
    if (drawn_ == drawnPerFrame) return false;
    Font::Picture face = font_.draw(character.txt, character.style->fontSize);
    int outline = character.style->outline;
    int width = face.width + 2 * outline, height = face.height + 2 * outline;
    bool hasPicture = face.width > 0;  // a space has none
    const Row* row = hasPicture ? reserve(width, height) : nullptr;
    bool hasNoRoom = hasPicture && !row;
    character.dirty = hasNoRoom;  // the next text that shows this character then tries it again
    character.width = 0;
    if (!row) return true;
    ++drawn_;
    int u = row->right - gap - width;  // reserve() has moved `right` behind the new picture
    copyIntoTexture(painted(face, *character.style), u, row->top, width, height);
    character.x = static_cast<int16_t>(face.x - outline);
    character.y = static_cast<int16_t>(face.y - outline);
    character.width = static_cast<int16_t>(width);
    character.height = static_cast<int16_t>(height);
    character.u = static_cast<int16_t>(u);
    character.v = static_cast<int16_t>(row->top);
    return true;
}

void CharSet::copyIntoTexture(const std::string& pixels, int u, int v, int width, int height) {
    size_t rowSize = size_t(2) * width;
    for (int y = 0; y < height; ++y)
        tset->data.bytes.replace(2 * (size_t(v + y) * textureSize + u), rowSize, pixels, y * rowSize, rowSize);
    tset->needUpload(v, height);
}

// Reserves room for a picture at the end of a row. Returns that row, whose `right` is now the end of the picture and
// the gap behind it. Null if there is no room in the texture.
const CharSet::Row* CharSet::reserve(int width, int height) {
    width += gap;
    height += gap;
    if (width > textureSize || height > textureSize / 2) return nullptr;
    auto fits = [&](const Row& row) {
        bool isMuchHigher = row.height > height + height / 4;  // such a row would waste too much room
        return height <= row.height && !isMuchHigher && row.right + width <= textureSize;
    };
    auto row = std::ranges::find_if(rows_, fits);
    Row* found = row != rows_.end() ? &*row : addRow(height);
    if (found) found->right += width;
    return found;
}

CharSet::Row* CharSet::addRow(int height) {
    int top = rows_.back().top + rows_.back().height;
    if (top + height > textureSize) {
        if (CacheTimer::frame - cleared_ < framesBetweenClearings) return nullptr;
        clear();
        top = rows_.back().height;
    }
    return &rows_.emplace_back(Row{top, height, 0});
}

// Empties the texture except for the covered block. The characters are drawn again when texts show them.
void CharSet::clear() {
    tset->data.bytes.assign(2 * textureSize * textureSize, '\0');
    for (int row = 0; row < blockHeight; ++row)
        tset->data.bytes.replace(2 * size_t(row) * textureSize, 2 * blockWidth, 2 * blockWidth, '\xff');
    tset->needUpload(0, textureSize);
    Row rowOfBlock{0, blockHeight + gap, blockWidth + gap};
    rows_.assign(1, rowOfBlock);
    for (auto& chars : chars_) chars->markDirty();
    cleared_ = CacheTimer::frame;
    ++version;
}

void CharSet::Chars::markDirty() {
    for (auto& page : pages_) {
        if (!page) continue;
        for (CharInstance& instance : *page) instance.dirty = true;
    }
}
