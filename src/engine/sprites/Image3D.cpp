#include "engine/sprites/Image3D.h"

#include "engine/core/Engine3D.h"
#include "engine/core/TextureIO.h"
#include "engine/core/TextureSet.h"
#include "engine/sprites/NewImage3DMaterial4.h"

namespace {

// After a failure the texture may be loaded again when so many milliseconds have passed and the sprite is still drawn.
constexpr int retryDelay = 10000;

}  // namespace

Image3D::Image3D(double width, double height, double imageScaleX, double imageScaleY)
    : imageScaleX(imageScaleX), imageScaleY(imageScaleY), width_(width), height_(height) {
    material = &NewImage3DMaterial4::getInstance();
}

void Image3D::loadImage(const std::string& key, int loadIndex, bool isSaveApp) {
    isSaveApp_ = isSaveApp;
    loadIndex_ = loadIndex;
    bool isPresentKey = key == key_ && !key.empty();
    if (isPresentKey) {
        if (loaded()) complete();
        return;
    }
    key_ = key;
    texture_ = nullptr;
    state_ = key.empty() ? Loaded : Waiting;
}

void Image3D::doLoad() {
    state_ = Loading;
    if (!Engine3D::io) return;
    Engine3D::io->loadTexture({key_, loadIndex_, isSaveApp_}, then(&Image3D::imageLoader_complete));
}

void Image3D::imageLoader_complete(const std::string& key, const std::shared_ptr<TextureSet>& texture) {
    bool isExpected = key == key_ && state_ == Loading;
    if (!isExpected) return;  // the key was changed in the meantime
    if (!texture) {
        state_ = Failed;
        return doOnce(retryDelay, &Image3D::retry);
    }
    texture_ = texture;
    state_ = Loaded;
    complete();
}

void Image3D::retry() {
    if (state_ == Failed) state_ = Waiting;
}

// Sets the size of the sprite if it has none, and runs the callbacks of onComplete().
void Image3D::complete() {
    if (width_ == 0) {
        width_ = texture_->imageWidth;
        height_ = texture_->imageHeight;
    }
    if (!complete_.empty()) Instance3D::current->afterDrawing(then([this] { complete_.send("complete"); }));
}

void Image3D::setBlendMode(std::string_view name) { material = &NewImage3DMaterial4::getInstance(name); }
