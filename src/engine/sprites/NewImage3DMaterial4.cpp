#include "engine/sprites/NewImage3DMaterial4.h"

#include "engine/core/BasicPass3D.h"
#include "engine/core/Camera3D.h"
#include "engine/core/Engine3D.h"
#include "engine/core/TextureSet.h"
#include "engine/sprites/Image3D.h"
#include "engine/sprites/SpriteBatch.h"

namespace {

constexpr uint32_t leastAlpha = 3;  // of 255: what is fainter isn't drawn, nor even loaded
constexpr float squash = 0.3f;      // of a shadow, which leans by as much

SpriteBatch& batch() {
    static SpriteBatch all;
    return all;
}

// Where a picture lies, in units of the camera from its upper left corner.
struct Box {
    float left, top, width, height;
};

// Turns units of the camera into those of the screen.
class Screen {
public:
    explicit Screen(const Camera3D& camera)
        : camera_(camera), x_(2 / float(camera.width())), y_(-2 / float(camera.height())) {}

    SpriteBatch::Place place(const Box& box) const {
        return {box.left * x_ - 1, box.top * y_ + 1, box.width * x_, 0, 0, box.height * y_};
    }
    // It lies on the ground about a row of the picture.
    SpriteBatch::Place shadow(const Box& box, float row) const {
        float above = (box.top - row) * squash, down = box.height * squash;
        return {(box.left - above) * x_ - 1, (row + above) * y_ + 1, box.width * x_, 0, -down * x_, down * y_};
    }
    // It turns with its parent, and its offset is added: who turns a pointer or an arrow counts on both.
    SpriteBatch::Place turned(const Image3D& sprite) const {
        Matrix3D all = camera_.perspectiveProjectionMatirx * sprite.parent()->worldMatrix();
        auto width = float(sprite.twidth()), height = float(sprite.theight());
        Vector3D along = all.columns[0] * width, down = all.columns[1] * height;
        Vector3D start = all.columns[3] + along * float(sprite.offsetX) + down * float(sprite.offsetY);
        return {start[0], start[1], along[0], along[1], down[0], down[1]};
    }

private:
    const Camera3D& camera_;
    float x_, y_;
};

// 0xAARRGGBB in the order of a texture's bytes.
uint32_t inBytes(uint32_t color) { return (color & 0xFF00FF00) | (color >> 16 & 255) | (color & 255) << 16; }

Uv uvOf(const Image3D& sprite, const TextureSet& texture) {
    if (sprite.defuv) return *sprite.defuv;
    return {float(texture.imageWidth) / float(texture.textureWidth),
            float(texture.imageHeight) / float(texture.textureHeight)};
}

Uv uvOf(const SubImage& part, const TextureSet& texture) {
    float x = 1 / float(texture.textureWidth), y = 1 / float(texture.textureHeight);
    return {float(part.sourceWidth) * x, float(part.sourceHeight) * y, float(part.sourceX) * x,
            float(part.sourceY) * y};
}

void paint(const Image3D& sprite, const TextureSet& texture, const Screen& screen) {
    bool shadow = sprite.shadow && Engine3D::SHADOWABLE;
    int pictures = std::max(1, int(sprite.subimgs.size()));
    batch().prepare(texture, shadow ? 2 * pictures : pictures, sprite.gray, NewImage3DMaterial4::maxTex);
    uint32_t color = inBytes(sprite.color());
    if (sprite.rotationAble) return batch().add(screen.turned(sprite), uvOf(sprite, texture), color);

    const Matrix3D& world = sprite.parent()->worldMatrix();
    float scaleX = world[0], scaleY = world[5], left = world[12], top = -world[13];
    auto add = [&](double x, double y, double partWidth, double partHeight, const Uv& uv) {
        float width = scaleX * float(partWidth), height = scaleY * float(partHeight);
        Box box{left + float(x) * scaleX - width * float(sprite.offsetX),
                top - float(y) * scaleY - height * float(sprite.offsetY), width, height};
        if (shadow) {
            float feet = top + height * (0.5f - float(sprite.offsetY));
            batch().add(screen.shadow(box, feet), uv, color >> 25 << 24);  // black, half as strong
        }
        batch().add(screen.place(box), uv, color);
    };
    if (sprite.subimgs.empty()) add(sprite.x(), sprite.y(), sprite.twidth(), sprite.theight(), uvOf(sprite, texture));
    for (const SubImage& part : sprite.subimgs)
        add(sprite.x() + part.x, sprite.y() + part.y, part.width, -part.height, uvOf(part, texture));
}

}  // namespace

NewImage3DMaterial4::NewImage3DMaterial4(std::string_view blendModel) : MaterialBase(Batched) {
    setBlendModel("layer2");
    setBlendModel(blendModel);
    drawFlat();
}

NewImage3DMaterial4& NewImage3DMaterial4::getInstance(std::string_view blendModel) {
    static std::map<std::string, std::unique_ptr<NewImage3DMaterial4>, std::less<>> all;
    auto known = all.find(blendModel);
    if (known == all.end()) {
        known = all.emplace(blendModel, nullptr).first;
        known->second.reset(new NewImage3DMaterial4(blendModel));
    }
    return *known->second;
}

void NewImage3DMaterial4::draw(Node3D*, BasicPass3D& pass) {
    setStates();
    Screen screen(*Instance3D::current->camera);
    for (Node3D* node : pass.bats) {
        auto& sprite = static_cast<Image3D&>(*node);
        if (sprite.color() >> 24 < leastAlpha || !sprite.parent()) continue;
        if (sprite.state_ == Image3D::Waiting) sprite.doLoad();
        if (sprite.texture_ && sprite.texture_->update()) paint(sprite, *sprite.texture_, screen);
    }
    batch().flush();
}
