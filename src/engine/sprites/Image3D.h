#pragma once
#include "base/listeners.h"
#include "engine/core/GameObject3D.h"
#include "engine/core/SpriteBatch.h"

class TextureSet;

// One of several parts that a sprite is put together from: where it lies beside the sprite's place, and which pixels of
// the texture it shows.
struct SubImage {
    int x, y, width, height, sourceX, sourceY, sourceWidth, sourceHeight;
};

// A picture. It lies where the parent is, moved by its own x and y; its own scale and rotation count for its children
// only. The texture is loaded when the picture is drawn for the first time: what nobody sees is never loaded.
class Image3D : public GameObject3D {
public:
    // The world is seen from an angle that halves its heights, hence the 2. Pictures of the interface take -1, because
    // y grows downwards there. A size of 0 becomes that of the texture.
    explicit Image3D(double width = 0, double height = 0, double imageScaleX = 1, double imageScaleY = 2);

    // Shows the texture of this key, or nothing without one. The old one disappears at once.
    void loadImage(const std::string& key, int loadIndex = 0, bool isSaveApp = false);
    // Called when the texture is there, also when the same key is set again.
    void onComplete(Callback callback) { complete_.add(std::move(callback)); }
    // "layer2", which covers, "normal", "multiply" or "add".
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
    double twidth() const { return width_ * imageScaleX; }
    double theight() const { return height_ * imageScaleY; }

    const std::string& key() const { return key_; }
    const std::shared_ptr<TextureSet>& texture() const { return texture_; }
    bool loading() const { return state_ == Loading; }
    bool loaded() const { return state_ == Loaded; }
    bool isLoadErr() const { return state_ == Failed; }

    double imageScaleX, imageScaleY;
    double offsetX = 0.5, offsetY = 0.5;  // the point of the picture that lies on its place, in fractions of its size
    std::optional<Uv> defuv;              // the part that is shown; without it the whole picture
    std::vector<SubImage> subimgs;        // drawn instead of it, each in its own size
    bool shadow = false;                  // throws one on the ground, as long as the engine allows it
    bool gray = false;
    bool rotationAble = false;  // turns with its parent, about which it lies by its offset alone

protected:
    virtual void imageLoader_complete(const std::string& key, const std::shared_ptr<TextureSet>& texture);

private:
    friend class NewImage3DMaterial4;
    enum State : uint8_t { Empty, Waiting, Loading, Loaded, Failed };
    void doLoad();
    void complete();

    double width_, height_;
    std::shared_ptr<TextureSet> texture_;
    State state_ = Empty;
    bool isSaveApp_ = false;
    int loadIndex_ = 0;
    std::string key_;
    Listeners complete_;
};
