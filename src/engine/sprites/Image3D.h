#pragma once
#include "base/listeners.h"
#include "engine/core/GameObject3D.h"
#include "engine/core/SpriteBatch.h"

class TextureSet;

// A part of a sprite that consists of several parts. `x`, `y`, `width` and `height` say where the part is drawn,
// relative to the place of the sprite. The other fields say which pixels of the texture the part shows.
struct SubImage {
    int x, y, width, height, sourceX, sourceY, sourceWidth, sourceHeight;
};

// A sprite. It is drawn at the place of its parent plus its own x and y. Its own scale and rotation change only its
// children. The texture is loaded when the sprite is drawn for the first time, so that nothing is loaded for sprites
// which are never seen.
class Image3D : public GameObject3D {
public:
    // If the width is 0, the sprite gets the size of its texture. `imageScaleY` is 2 in the world, because the ground
    // is tilted and all heights look half as large. It is -1 in the interface, where y grows downwards.
    explicit Image3D(double width = 0, double height = 0, double imageScaleX = 1, double imageScaleY = 2);

    // Shows the texture with this key, or nothing if the key is empty. The previous texture disappears at once. Files
    // with a smaller `loadIndex` are loaded first. With `isSaveApp` the file is kept in the app's storage on the
    // device.
    void loadImage(const std::string& key, int loadIndex = 0, bool isSaveApp = false);
    // The callback runs whenever a texture was loaded, and also when the key of the present texture is set again.
    void onComplete(Callback callback) { complete_.add(std::move(callback)); }
    // "layer2" is the usual mode: the sprite covers what lies below it. See MaterialBase::setBlendModel for the others.
    void setBlendMode(std::string_view name);

    using Node3D::x;
    using Node3D::y;
    using Node3D::z;
    void x(double value) override { position_[0] = value; }
    void y(double value) override { position_[1] = value; }
    void z(double value) override { position_[2] = value; }

    double width() const override { return width_; }
    double height() const override { return height_; }
    void width(double value) override { width_ = value; }
    void height(double value) override { height_ = value; }
    void setSize(int width, int height) {
        width_ = width;
        height_ = height;
    }
    // The size with the scale of the picture. It is negative in the interface, where imageScaleY is -1.
    double twidth() const { return width_ * imageScaleX; }
    double theight() const { return height_ * imageScaleY; }

    const std::string& key() const { return key_; }
    const std::shared_ptr<TextureSet>& texture() const { return texture_; }
    bool loading() const { return state_ == Loading; }
    bool loaded() const { return state_ == Loaded; }
    bool isLoadErr() const { return state_ == Failed; }

    double imageScaleX, imageScaleY;
    // The point of the picture that lies at the sprite's place, in fractions of the picture's size: 0.5, 0.5 is the
    // middle of the picture.
    double offsetX = 0.5, offsetY = 0.5;
    std::optional<Uv> defuv;        // the part of the texture that is shown; if not set, the whole picture
    std::vector<SubImage> subimgs;  // if not empty, these parts are drawn instead of the whole picture
    bool shadow = false;            // whether the sprite throws a shadow, as long as Engine3D::SHADOWABLE is true
    bool gray = false;
    // Whether the picture is rotated together with its parent. It then ignores its own x and y, and is shifted from the
    // place of the parent by `offsetX` and `offsetY` times its size.
    bool rotationAble = false;

protected:
    virtual void imageLoader_complete(const std::string& key, const std::shared_ptr<TextureSet>& texture);

private:
    friend class NewImage3DMaterial4;
    enum State : uint8_t { Empty, Waiting, Loading, Loaded, Failed };
    void doLoad();
    void retry();
    void complete();

    double width_, height_;
    std::shared_ptr<TextureSet> texture_;
    State state_ = Empty;
    bool isSaveApp_ = false;
    int loadIndex_ = 0;
    std::string key_;
    Listeners complete_;
};
