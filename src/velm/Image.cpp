#include "velm/Image.h"

#include "base/Log.h"
#include "base/text.h"
#include "engine/sprites/Image3D.h"
#include "velm/Properties.h"

namespace {

// A picture with borders is drawn as three columns and three rows. This is one of them: its position and size on the
// screen, and those in the texture.
struct Band {
    double to, size, from, sourceSize;
};

// Shrinks two opposite borders that together are larger than the picture.
void fit(double& first, double& second, double pictureSize) {
    if (first + second <= pictureSize) return;
    double scale = pictureSize / (first + second);
    first *= scale;
    second *= scale;
}

// Divides a picture into its first border, the stretched middle and its last border. `size` is the size on the screen
// and `source` the one in the texture. `scale` is the number of texture pixels for each unit on the screen.
std::array<Band, 3> bands(double first, double last, double size, double source, double scale) {
    double firstSource = first * scale, lastSource = last * scale;
    return {{{0, first, 0, firstSource},
             {first, size - first - last, firstSource, source - firstSource - lastSource},
             {size - last, last, source - lastSource, lastSource}}};
}

}  // namespace

Image::Image(std::string_view skin) : image_(add<Image3D>(0.0, 0.0, 1.0, -1.0)) {
    image_.offsetX = image_.offsetY = 0;
    if (!skin.empty()) this->skin(skin);
}

static const Properties<Image> imageProperties{
    {"skin", &Image::skin, &Image::skin},
    {"url", &Image::skin, &Image::skin},
    {"offsetX", &Image::offsetX, &Image::offsetX},
    {"offsetY", &Image::offsetY, &Image::offsetY},
    {"rotationAble", &Image::rotationAble},
    {"blendMode", &Image::setBlendMode},
    {"isHideMissImage", &Image::isHideMissImage},
    {"sizeGrid", +[](Image& image, std::string_view insets) { image.sizeGrid(insets); }},
};

void Image::skin(std::string_view skin) {
    skin_ = skin;
    asset_ = skin.empty() ? nullptr : PackMgr::findSkin(skin);
    if (!asset_ && !skin.empty() && !isHideMissImage) {
        Log::warn("no picture " + skin_);
        asset_ = PackMgr::getAsset("testui");
    }
    image_.loadImage(asset_ ? PackMgr::address(*asset_) : "");
    if (asset_ && !uirect) uirect = Rectangle();
    showPart();
}

void Image::setUVRect(double x, double y, double width, double height) {
    part_ = {x, y, width, height};
    showPart();
}

// Computes the texture coordinates of the visible part. The texture may contain other pictures as well.
void Image::showPart() {
    if (asset_) {
        PackMgr::Size texture = PackMgr::textureSize(*asset_);
        auto fraction = [](double pixels, int size) { return static_cast<float>(pixels / std::max(size, 1)); };
        double left = asset_->x + part_.x * asset_->w, top = asset_->y + part_.y * asset_->h;
        image_.defuv = {fraction(asset_->w * part_.width, texture.width),
                        fraction(asset_->h * part_.height, texture.height), fraction(left, texture.width),
                        fraction(top, texture.height)};
    }
    updateScale();
}

// Applies the size and the anchor point to what is drawn.
void Image::updateScale() {
    double w = width(), h = height();
    bool changed = w != image_.width() || h != image_.height();
    image_.visible(asset_ && w > 0 && h > 0);
    image_.width(w);
    image_.height(h);
    image_.x(-offsetX_ * w);
    image_.y(-offsetY_ * h);
    image_.subimgs.clear();
    if (asset_ && grid_) updateScale9();
    if (uirect) uirect = Rectangle{-offsetX_ * w, -offsetY_ * h, w, h};
    if (changed) resized();
}

// Divides the picture into nine parts, of which the corners aren't stretched.
void Image::updateScale9() {
    auto [left, top, right, bottom] = *grid_;
    double sourceWidth = asset_->w * part_.width, sourceHeight = asset_->h * part_.height;
    fit(left, right, sourceWidth);
    fit(top, bottom, sourceHeight);
    auto columns = bands(left, right, width(), sourceWidth, asset_->w / asset_->width());
    auto rows = bands(top, bottom, height(), sourceHeight, asset_->h / asset_->height());
    double x = asset_->x + part_.x * asset_->w, y = asset_->y + part_.y * asset_->h;
    for (const Band& column : columns)
        for (const Band& row : rows) {
            bool isEmpty = toInt(column.size) <= 0 || toInt(row.size) <= 0;
            if (isEmpty) continue;
            image_.subimgs.push_back({toInt(column.to), toInt(row.to), toInt(column.size), toInt(row.size),
                                      toInt(x + column.from), toInt(y + row.from), toInt(column.sourceSize),
                                      toInt(row.sourceSize)});
        }
}

void Image::sizeGrid(const std::array<double, 4>& insets) {
    grid_ = insets;
    updateScale();
}

void Image::sizeGrid(std::string_view insets) {
    if (insets.empty()) {
        grid_.reset();
        return updateScale();
    }
    auto parts = split(insets, ',');
    if (parts.size() < 4) throw std::runtime_error("left, top, right and bottom, came " + std::string(insets));
    sizeGrid({toNumber(parts[0]), toNumber(parts[1]), toNumber(parts[2]), toNumber(parts[3])});
}

void Image::color(uint32_t value) {
    tinted_ = true;
    UIBase3D::color(value);
}

void Image::paint() {
    uint32_t colour = tinted_ ? color() & 0xFFFFFF : 0xFFFFFF;
    image_.color(static_cast<uint32_t>(toInt(std::clamp(shownAlpha(), 0.0, 1.0) * 255)) << 24 | colour);
    image_.gray = shownGray();
}

void Image::setBlendMode(std::string_view name) { image_.setBlendMode(name); }

void Image::rotationAble(bool on) { image_.rotationAble = on; }
