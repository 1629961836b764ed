#include "engine/text/TextMaterial.h"

#include "base/clock.h"
#include "engine/core/Camera3D.h"
#include "engine/core/Instance3D.h"
#include "engine/core/SpriteBatch.h"
#include "engine/core/TextureSet.h"
#include "engine/text/CharSet.h"
#include "engine/text/TextField.h"

namespace {

// Converts pixels of a text into places on the screen, which goes from -1 to 1. If a pixel of the text is as large as
// one of the screen, the text is moved by less than a pixel, so that both coincide and the text is sharp. That isn't
// possible for rotated or scaled texts.
struct TextPlace {
    Vector3D start, along, down;  // the upper left corner, and the steps from a pixel to the next one

    // `scale` is the number of pixels for each unit of the text.
    TextPlace(const Matrix3D& world, double scale) {
        const Instance3D& engine = *Instance3D::current;
        Matrix3D toScreen = engine.camera->perspectiveProjectionMatirx * world;
        auto unit = static_cast<float>(1 / scale);
        start = toScreen.columns[3];
        along = toScreen.columns[0] * unit;
        down = toScreen.columns[1] * unit;
        float width = float(engine.width) / 2, height = float(engine.height) / 2;
        auto near = [](float value, float wanted) { return std::abs(value - wanted) < 0.01f; };
        bool hasScreenWidth = near(along[0] * width, 1) && near(along[1] * height, 0);
        bool hasScreenHeight = near(down[0] * width, 0) && near(down[1] * height, -1);
        if (!hasScreenWidth || !hasScreenHeight) return;
        along = Vector3D{1 / width};
        down = Vector3D{0, -1 / height};
        start[0] = std::round((start[0] + 1) * width) / width - 1;
        start[1] = std::round((start[1] + 1) * height) / height - 1;
    }
    // The place of a rectangle that is given in pixels of the text.
    SpriteBatch::Place of(int x, int y, int width, int height) const {
        Vector3D corner = start + along * float(x) + down * float(y);
        Vector3D right = along * float(width), below = down * float(height);
        return {corner[0], corner[1], right[0], right[1], below[0], below[1]};
    }
};

// Converts a rectangle from pixels of the texture into fractions of it.
Uv partOf(const TextureSet& texture, int x, int y, int width, int height) {
    float pixelX = 1 / float(texture.textureWidth), pixelY = 1 / float(texture.textureHeight);
    return {float(width) * pixelX, float(height) * pixelY, float(x) * pixelX, float(y) * pixelY};
}

}  // namespace

TextMaterial& TextMaterial::getInstance() {
    static TextMaterial material;
    return material;
}

TextMaterial::TextMaterial() : MaterialBase(Pictures) { setBlendModel("layer2"); }

void TextMaterial::draw(Nodes nodes) {
    if (frame_ != CacheTimer::frame) {
        frame_ = CacheTimer::frame;
        prepareFrame();
    }
    for (Node3D* node : nodes) paint(static_cast<TextField&>(*node));
}

// Prepares all texts of the frame before the first one is drawn. New characters are then uploaded together, before the
// texture is used: if a texture changes while a frame uses it, the driver copies the whole texture.
void TextMaterial::prepareFrame() {
    CharSet& charSet = CharSet::getInstance();
    constexpr int mostAttempts = 2;  // if the texture becomes full and is cleared, all texts are prepared once more
    int preparedVersion = 0;
    for (int attempt = 0; attempt < mostAttempts && preparedVersion != charSet.version; ++attempt) {
        preparedVersion = charSet.version;
        for (const PassList& list : Instance3D::current->doTransform.passNodess)
            list.each(*this, [](Node3D& node) { static_cast<TextField&>(node).prepare(); });
    }
    charSet.tset->update();
}

// Adds a text to the engine's batch: first its characters and underlines, then the pictures that replace some
// characters.
void TextMaterial::paint(const TextField& field) const {
    const TextureSet& texture = *CharSet::getInstance().tset;
    uint32_t alpha = field.Node3D::color() & 0xFF000000;
    TextPlace place(field.worldMatrix(), field.scale_);
    SpriteBatch& batch = *Instance3D::current->pictures;
    batch.use(texture, blending);
    for (const TextLayout::Quad& quad : field.layout_.quads) {
        Uv source = partOf(texture, quad.u, quad.v, quad.width, quad.height);
        batch.add(place.of(quad.x, quad.y, quad.width, quad.height), source, quad.color | alpha);
    }
    for (const auto& [quad, cell] : field.layout_.charPictures) {
        bool isReady = cell.strip->update();
        if (!isReady) continue;
        Uv source = partOf(*cell.strip, cell.x, cell.y, cell.width, cell.height);
        batch.use(*cell.strip, blending);
        batch.add(place.of(quad.x, quad.y, quad.width, quad.height), source, quad.color | alpha);
    }
}
