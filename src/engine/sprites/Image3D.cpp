#include "engine/sprites/Image3D.h"

#include "engine/core/Engine3D.h"
#include "engine/core/TextureIO.h"
#include "engine/core/TextureSet.h"
#include "engine/sprites/NewImage3DMaterial4.h"

namespace {

constexpr int pictureRetry = 10000;  // what was lost with the network comes when it is seen again

}  // namespace

Image3D::Image3D(double width, double height, double imageScaleX, double imageScaleY)
    : imageScaleX(imageScaleX), imageScaleY(imageScaleY), width_(width), height_(height) {
    material = &NewImage3DMaterial4::getInstance();
}

void Image3D::loadImage(const std::string& key, int loadIndex, bool isSaveApp) {
    isSaveApp_ = isSaveApp;
    loadIndex_ = loadIndex;
    if (key == key_ && !key.empty()) {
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
    if (key != key_ || state_ != Loading) return;  // it shows something else by now
    if (!texture) {
        state_ = Failed;
        return doOnce(pictureRetry, [this] {
            if (state_ == Failed) state_ = Waiting;
        });
    }
    texture_ = texture;
    state_ = Loaded;
    complete();
}

void Image3D::complete() {
    if (width_ == 0) {
        width_ = texture_->imageWidth;
        height_ = texture_->imageHeight;
    }
    if (!complete_.empty()) Instance3D::current->afterDrawing(then([this] { complete_.send("complete"); }));
}

void Image3D::setBlendMode(std::string_view name) { material = &NewImage3DMaterial4::getInstance(name); }
