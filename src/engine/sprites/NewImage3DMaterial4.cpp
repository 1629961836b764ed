#include "engine/sprites/NewImage3DMaterial4.h"

#include "engine/core/Camera3D.h"
#include "engine/core/Engine3D.h"
#include "engine/core/SpriteBatch.h"
#include "engine/core/TextureSet.h"
#include "engine/sprites/Image3D.h"

namespace {

constexpr uint32_t leastAlpha = 3;    // of 255; sprites with less alpha aren't drawn, and their textures aren't loaded
constexpr float shadowHeight = 0.3f;  // as a fraction of the sprite's height

// Where a picture lies on the screen, in units of the camera from the upper left corner.
struct Box {
    float left, top, width, height;
};

// Computes where sprites lie on the screen, and adds them to the engine's SpriteBatch.
class Painter {
public:
    Painter(const Blending& blending, const Instance3D& engine)
        : blending_(blending), batch_(*engine.pictures), camera_(*engine.camera) {}

    // Selects the texture for the sprites that are painted next. Returns false as long as the texture can't be drawn.
    bool useTexture(TextureSet& texture, bool gray) {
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
        if (sprite.rotationAble) return batch_.add(rotatedPlace(sprite), uv, inBytes(sprite.color()));
        if (sprite.subimgs.empty()) return add(sprite, sprite.x(), sprite.y(), sprite.twidth(), sprite.theight(), uv);
        for (const SubImage& part : sprite.subimgs) {
            Uv source{.scaleU = float(part.sourceWidth) * pixelX_,
                      .scaleV = float(part.sourceHeight) * pixelY_,
                      .offsetU = float(part.sourceX) * pixelX_,
                      .offsetV = float(part.sourceY) * pixelY_};
            add(sprite, sprite.x() + part.x, sprite.y() + part.y, part.width, -part.height, source);
        }
    }

private:
    // Adds a picture, and its shadow if the sprite has one. x, y and the size are in units of the sprite's parent. `uv`
    // is the part of the texture.
    void add(const Image3D& sprite, double x, double y, double pictureWidth, double pictureHeight, const Uv& uv) {
        const Matrix3D& world = sprite.parent()->worldMatrix();
        float scaleX = world[0], scaleY = world[5], parentX = world[12], parentY = -world[13];
        float width = scaleX * float(pictureWidth), height = scaleY * float(pictureHeight);
        float left = parentX + float(x) * scaleX - width * float(sprite.offsetX);
        float top = parentY - float(y) * scaleY - height * float(sprite.offsetY);
        uint32_t color = inBytes(sprite.color());
        if (sprite.shadow && Engine3D::SHADOWABLE) {
            float feet = parentY + height * (0.5f - float(sprite.offsetY));
            uint32_t blackWithHalfAlpha = color >> 25 << 24;
            batch_.add(shadowPlace({left, top, width, height}, feet), uv, blackWithHalfAlpha);
        }
        SpriteBatch::Place place{.x = left * unitX_ - 1,
                                 .y = top * unitY_ + 1,
                                 .alongX = width * unitX_,
                                 .alongY = 0,
                                 .downX = 0,
                                 .downY = height * unitY_};
        batch_.add(place, uv, color);
    }
    // A shadow is the flattened picture. It leans to the right, and touches the picture in the row `feet`, which is
    // where a figure stands on the ground.
    SpriteBatch::Place shadowPlace(const Box& box, float feet) const {
        float distanceFromFeet = (box.top - feet) * shadowHeight, height = box.height * shadowHeight;
        float left = box.left - distanceFromFeet, top = feet + distanceFromFeet;
        return {.x = left * unitX_ - 1,
                .y = top * unitY_ + 1,
                .alongX = box.width * unitX_,
                .alongY = 0,
                .downX = -height * unitX_,
                .downY = height * unitY_};
    }
    // The place of a sprite with `rotationAble`, which is explained there.
    SpriteBatch::Place rotatedPlace(const Image3D& sprite) const {
        Matrix3D toScreen = camera_.perspectiveProjectionMatirx * sprite.parent()->worldMatrix();
        Vector3D along = toScreen.columns[0] * float(sprite.twidth());
        Vector3D down = toScreen.columns[1] * float(sprite.theight());
        Vector3D start = toScreen.columns[3] + along * float(sprite.offsetX) + down * float(sprite.offsetY);
        return {
            .x = start[0], .y = start[1], .alongX = along[0], .alongY = along[1], .downX = down[0], .downY = down[1]};
    }

    const Blending& blending_;
    SpriteBatch& batch_;
    const Camera3D& camera_;
    // The size of a camera unit on the screen, which goes from -1 to 1, y upwards.
    const float unitX_ = 2 / float(camera_.width()), unitY_ = -2 / float(camera_.height());

    const TextureSet* texture_ = nullptr;
    bool gray_ = false;
    float pixelX_ = 0, pixelY_ = 0;  // the size of one pixel as a fraction of the texture
    Uv whole_;                       // the whole picture in the texture
};

}  // namespace

NewImage3DMaterial4::NewImage3DMaterial4(std::string_view blendModel) : MaterialBase(Pictures) {
    setBlendModel("layer2");  // stays if `blendModel` isn't a valid name
    setBlendModel(blendModel);
}

NewImage3DMaterial4& NewImage3DMaterial4::getInstance(std::string_view blendModel) {
    static std::map<std::string, std::unique_ptr<NewImage3DMaterial4>> materials;
    std::unique_ptr<NewImage3DMaterial4>& material = materials[std::string(blendModel)];
    if (!material) material.reset(new NewImage3DMaterial4(blendModel));
    return *material;
}

void NewImage3DMaterial4::draw(Nodes nodes) {
    Painter painter(blending, *Instance3D::current);
    for (Node3D* node : nodes) {
        auto& sprite = static_cast<Image3D&>(*node);
        uint32_t alpha = sprite.color() >> 24;
        if (alpha < leastAlpha || !sprite.parent()) continue;
        if (sprite.state_ == Image3D::Waiting) sprite.doLoad();
        bool canBeDrawn = sprite.texture_ && painter.useTexture(*sprite.texture_, sprite.gray);
        if (canBeDrawn) painter.paint(sprite);
    }
}
