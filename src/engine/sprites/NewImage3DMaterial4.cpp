#include "engine/sprites/NewImage3DMaterial4.h"

#include "engine/core/Camera3D.h"
#include "engine/core/Engine3D.h"
#include "engine/core/SpriteBatch.h"
#include "engine/core/TextureSet.h"
#include "engine/sprites/Image3D.h"

namespace {

constexpr uint32_t leastAlpha = 3;  // of 255: what is fainter isn't drawn, nor even loaded
constexpr float squash = 0.3f;      // of a shadow, which leans by as much

// Where a picture lies, in units of the camera from its upper left corner.
struct Box {
    float left, top, width, height;
};

// Puts sprites into a batch.
class Painter {
public:
    Painter(const Blending& blending, const Instance3D& engine)
        : blending_(blending), batch_(*engine.pictures), camera_(*engine.camera) {}

    // False as long as the texture isn't ready.
    bool choose(TextureSet& texture, bool gray) {
        if (&texture == texture_ && gray == gray_) return true;
        if (!texture.update()) return false;
        batch_.use(texture, blending_, gray);
        texture_ = &texture;
        gray_ = gray;
        pixelX_ = 1 / float(texture.textureWidth);
        pixelY_ = 1 / float(texture.textureHeight);
        whole_ = {float(texture.imageWidth) * pixelX_, float(texture.imageHeight) * pixelY_};
        return true;
    }

    void paint(const Image3D& sprite) {
        const Uv& uv = sprite.defuv ? *sprite.defuv : whole_;
        if (sprite.rotationAble) return batch_.add(turned(sprite), uv, inBytes(sprite.color()));
        if (sprite.subimgs.empty()) return add(sprite, sprite.x(), sprite.y(), sprite.twidth(), sprite.theight(), uv);
        for (const SubImage& part : sprite.subimgs) {
            Uv source{float(part.sourceWidth) * pixelX_, float(part.sourceHeight) * pixelY_,
                      float(part.sourceX) * pixelX_, float(part.sourceY) * pixelY_};
            add(sprite, sprite.x() + part.x, sprite.y() + part.y, part.width, -part.height, source);
        }
    }

private:
    void add(const Image3D& sprite, double x, double y, double pictureWidth, double pictureHeight, const Uv& uv) {
        const Matrix3D& world = sprite.parent()->worldMatrix();
        float scaleX = world[0], scaleY = world[5], top = -world[13];
        float width = scaleX * float(pictureWidth), height = scaleY * float(pictureHeight);
        Box box{world[12] + float(x) * scaleX - width * float(sprite.offsetX),
                top - float(y) * scaleY - height * float(sprite.offsetY), width, height};
        uint32_t color = inBytes(sprite.color());
        if (sprite.shadow && Engine3D::SHADOWABLE)
            batch_.add(shadow(box, top + height * (0.5f - float(sprite.offsetY))), uv, color >> 25 << 24);
        batch_.add({box.left * x_ - 1, box.top * y_ + 1, width * x_, 0, 0, height * y_}, uv, color);
    }
    // Black and half as strong as the picture, it lies on the ground about the row of the feet.
    SpriteBatch::Place shadow(const Box& box, float feet) const {
        float above = (box.top - feet) * squash, down = box.height * squash;
        return {(box.left - above) * x_ - 1, (feet + above) * y_ + 1, box.width * x_, 0, -down * x_, down * y_};
    }
    // It turns with its parent, and its offset is added: who turns a pointer or an arrow counts on both.
    SpriteBatch::Place turned(const Image3D& sprite) const {
        Matrix3D all = camera_.perspectiveProjectionMatirx * sprite.parent()->worldMatrix();
        Vector3D along = all.columns[0] * float(sprite.twidth()), down = all.columns[1] * float(sprite.theight());
        Vector3D start = all.columns[3] + along * float(sprite.offsetX) + down * float(sprite.offsetY);
        return {start[0], start[1], along[0], along[1], down[0], down[1]};
    }

    const Blending& blending_;
    SpriteBatch& batch_;
    const Camera3D& camera_;
    const float x_ = 2 / float(camera_.width()), y_ = -2 / float(camera_.height());  // the screen for a unit of it

    const TextureSet* texture_ = nullptr;
    bool gray_ = false;
    float pixelX_ = 0, pixelY_ = 0;  // of the texture, for one of its pixels
    Uv whole_;
};

}  // namespace

NewImage3DMaterial4::NewImage3DMaterial4(std::string_view blendModel) : MaterialBase(Pictures) {
    setBlendModel("layer2");
    setBlendModel(blendModel);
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

void NewImage3DMaterial4::draw(Nodes nodes) {
    Painter painter(blending, *Instance3D::current);
    for (Node3D* node : nodes) {
        auto& sprite = static_cast<Image3D&>(*node);
        if (sprite.color() >> 24 < leastAlpha || !sprite.parent()) continue;
        if (sprite.state_ == Image3D::Waiting) sprite.doLoad();
        if (sprite.texture_ && painter.choose(*sprite.texture_, sprite.gray)) painter.paint(sprite);
    }
}
