#include "engine/text/CharSet.h"

#include "base/clock.h"
#include "engine/core/TextureSet.h"

namespace {

// Every device takes a texture of this size, and it holds more text than fits on a screen.
constexpr int textureSize = 2048;
constexpr int gap = 1;  // between pictures: what is drawn larger must not show the next one
constexpr int drawnPerFrame = 200;

// All that is within so many pixels of the character.
Font::Picture outlineOf(const Font::Picture& face, int thickness) {
    Font::Picture edge{
        face.x - thickness, face.y - thickness, face.width + 2 * thickness, face.height + 2 * thickness, {}};
    edge.coverage.resize(size_t(edge.width) * edge.height);
    for (int y = 0; y <= 2 * thickness; ++y)
        for (int x = 0; x <= 2 * thickness; ++x) {
            double weight = std::clamp(thickness + 1 - std::hypot(x - thickness, y - thickness), 0.0, 1.0);
            auto part = static_cast<int>(weight * 256);
            for (int row = 0; part && row < face.height; ++row) {
                const uint8_t* from = &face.coverage[size_t(row) * face.width];
                uint8_t* to = &edge.coverage[size_t(row + y) * edge.width + x];
                for (int i = 0; i < face.width; ++i) to[i] = std::max(to[i], uint8_t(from[i] * part >> 8));
            }
        }
    return edge;
}

}  // namespace

CharSet& CharSet::getInstance() {
    static CharSet all;
    return all;
}

CharSet::CharSet()
    : tset(std::make_shared<TextureSet>(
          Pixels{textureSize, textureSize, std::string(textureSize * textureSize, '\0'), Pixels::Alpha}, "characters",
          TextureSet::Kept)) {
    clear();
}

CharSet::Size& CharSet::size(int fontSize, int outline) {
    for (auto& known : sizes_)
        if (known->fontSize_ == fontSize && known->outline_ == outline) return *known;
    return *sizes_.emplace_back(new Size(font_, fontSize, outline));
}

CharInstance& CharSet::Size::operator[](char32_t character) {
    auto [known, added] = chars_.try_emplace(character);
    CharInstance& instance = known->second;
    if (added) {
        instance.txt = character;
        instance.fontSize = static_cast<int16_t>(fontSize_), instance.outline = static_cast<int16_t>(outline_);
        instance.xadvance = static_cast<int16_t>(font_.advance(character, fontSize_));
    }
    return instance;
}

bool CharSet::place(CharInstance& character) {
    if (std::exchange(frame_, CacheTimer::frame) != CacheTimer::frame) drawn_ = 0;
    if (++drawn_ > drawnPerFrame) return false;
    Font::Picture face = font_.draw(character.txt, character.fontSize), edge = outlineOf(face, character.outline);
    const Row* row = face.width ? reserve(face.width + gap + edge.width, edge.height) : nullptr;
    character.dirty = false;
    if (!row) return true;
    int x = row->right - gap - edge.width, u = x - gap - face.width;
    store(face, u, row->top);
    store(edge, x, row->top);
    auto put = [](int16_t& to, int value) { to = static_cast<int16_t>(value); };
    put(character.x, face.x), put(character.y, face.y);
    put(character.width, face.width), put(character.height, face.height);
    put(character.u, u), put(character.outlineU, x), put(character.v, row->top);
    return true;
}

void CharSet::store(const Font::Picture& picture, int x, int y) {
    for (int row = 0; row < picture.height; ++row) {
        auto from = reinterpret_cast<const char*>(&picture.coverage[size_t(row) * picture.width]);
        tset->data.bytes.replace(size_t(y + row) * textureSize + x, picture.width, from, picture.width);
    }
    tset->needUpload(y, picture.height);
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
    found->right += width;
    return found;
}

CharSet::Row* CharSet::addRow(int height) {
    int top = rows_.back().top + rows_.back().height;
    if (top + height > textureSize) clear(), top = rows_.back().height;
    return &rows_.emplace_back(Row{top, height, 0});
}

// Starts over with what is drawn from now on.
void CharSet::clear() {
    std::ranges::fill(tset->data.bytes, '\0');
    for (int row = 0; row < blockHeight; ++row)
        tset->data.bytes.replace(size_t(row) * textureSize, blockWidth, blockWidth, '\xff');
    tset->needUpload(0, textureSize);
    rows_.assign(1, {0, blockHeight + gap, blockWidth + gap});
    for (auto& size : sizes_)
        for (auto& [character, instance] : size->chars_) instance.dirty = true;
    ++version;
}
