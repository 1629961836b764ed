#include "engine/text/TextMaterial.h"

#include "base/clock.h"
#include "engine/core/Camera3D.h"
#include "engine/core/Instance3D.h"
#include "engine/core/SpriteBatch.h"
#include "engine/core/TextureSet.h"
#include "engine/text/CharSet.h"
#include "engine/text/TextField.h"

namespace {

// Where the pixels of a text lie on the screen, which goes from -1 to 1. Each meets one of the screen's, unless the
// text is turned, or scaled by more than its size was chosen for.
struct TextPlace {
    Vector3D start, along, down;

    TextPlace(const Matrix3D& world, double scale) {
        const Instance3D& engine = *Instance3D::current;
        Matrix3D toScreen = engine.camera->perspectiveProjectionMatirx * world;
        auto unit = static_cast<float>(1 / scale);
        start = toScreen.columns[3];
        along = toScreen.columns[0] * unit;
        down = toScreen.columns[1] * unit;
        float width = float(engine.width) / 2, height = float(engine.height) / 2;
        auto near = [](float value, float wanted) { return std::abs(value - wanted) < 0.01f; };
        if (!near(along[0] * width, 1) || !near(along[1] * height, 0)) return;
        if (!near(down[0] * width, 0) || !near(down[1] * height, -1)) return;
        along = Vector3D{1 / width};
        down = Vector3D{0, -1 / height};
        start[0] = std::round((start[0] + 1) * width) / width - 1;
        start[1] = std::round((start[1] + 1) * height) / height - 1;
    }
    SpriteBatch::Place of(int x, int y, int width, int height) const {
        Vector3D corner = start + along * float(x) + down * float(y);
        Vector3D right = along * float(width), below = down * float(height);
        return {corner[0], corner[1], right[0], right[1], below[0], below[1]};
    }
};

}  // namespace

TextMaterial& TextMaterial::getInstance() {
    static TextMaterial all;
    return all;
}

TextMaterial::TextMaterial() : MaterialBase(Pictures) { setBlendModel("layer2"); }

void TextMaterial::draw(Nodes nodes) {
    if (frame_ != CacheTimer::frame) {
        frame_ = CacheTimer::frame;
        prepareFrame();
    }
    for (Node3D* node : nodes) paint(static_cast<TextField&>(*node));
}

// Brings all texts of the frame up to date before the first one is drawn, so that new characters go to the GPU at once:
// a texture that is changed while a frame uses it is copied whole.
void TextMaterial::prepareFrame() {
    CharSet& set = CharSet::getInstance();
    for (int version = 0, again = 2; version != set.version && again > 0; --again) {
        version = set.version;
        for (const PassList& list : Instance3D::current->doTransform.passNodess)
            list.each(*this, [](Node3D& node) { static_cast<TextField&>(node).prepare(); });
    }
    set.tset->update();
}

void TextMaterial::paint(const TextField& field) const {
    const TextureSet& texture = *CharSet::getInstance().tset;
    uint32_t alpha = field.Node3D::color() >> 24 << 24;
    TextPlace place(field.worldMatrix(), field.scale_);
    float u = 1 / float(texture.textureWidth), v = 1 / float(texture.textureHeight);
    SpriteBatch& batch = *Instance3D::current->pictures;
    batch.use(texture, blending);
    for (const auto& [x, y, width, height, left, top, color] : field.layout_.quads)
        batch.add(place.of(x, y, width, height), {float(width) * u, float(height) * v, float(left) * u, float(top) * v},
                  color | alpha);
    for (const auto& [quad, cell] : field.layout_.strips) {
        if (!cell.strip->update()) continue;
        float across = 1 / float(cell.strip->textureWidth), down = 1 / float(cell.strip->textureHeight);
        batch.use(*cell.strip, blending);
        batch.add(place.of(quad.x, quad.y, quad.width, quad.height),
                  {float(cell.width) * across, float(cell.height) * down, float(cell.x) * across, float(cell.y) * down},
                  quad.color | alpha);
    }
}
