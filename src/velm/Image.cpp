#include "velm/Image.h"

#include "base/Log.h"
#include "base/text.h"
#include "engine/sprites/Image3D.h"
#include "velm/Properties.h"

namespace {

// A picture with borders is drawn as three columns and three rows. This is one of them.
struct Band {
    double place, size;              // on the screen
    double sourcePlace, sourceSize;  // in the texture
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
    Band start{.place = 0, .size = first, .sourcePlace = 0, .sourceSize = firstSource};
    Band middle{
        .place = first,
        .size = size - first - last,
        .sourcePlace = firstSource,
        .sourceSize = source - firstSource - lastSource,
    };
    Band end{.place = size - last, .size = last, .sourcePlace = source - lastSource, .sourceSize = lastSource};
    return {start, middle, end};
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
    bool isMissing = !asset_ && !skin.empty();
    if (isMissing && !isHideMissImage) {
        Log::warn("no picture " + skin_);
        asset_ = PackMgr::getAsset("testui");  // noise, so that the mistake is noticed
    }
    image_.loadImage(asset_ ? PackMgr::address(*asset_) : "");
    if (asset_ && !uirect) uirect = Rectangle();  // now the picture takes touches; updateScale() sets the size
    showPart();
}

void Image::setUVRect(double x, double y, double width, double height) {
    part_ = {x, y, width, height};
    showPart();
}

// The visible part of the picture, in pixels of the texture.
Rectangle Image::partInTexture() const {
    return {
        .x = asset_->x + part_.x * asset_->w,
        .y = asset_->y + part_.y * asset_->h,
        .width = asset_->w * part_.width,
        .height = asset_->h * part_.height,
    };
}

// Computes the texture coordinates of the visible part. The texture may contain other pictures as well.
void Image::showPart() {
    if (asset_) {
        PackMgr::Size texture = PackMgr::textureSize(*asset_);
        Rectangle part = partInTexture();
        auto fraction = [](double pixels, int size) { return static_cast<float>(pixels / std::max(size, 1)); };
        image_.defuv = {
            .scaleU = fraction(part.width, texture.width),
            .scaleV = fraction(part.height, texture.height),
            .offsetU = fraction(part.x, texture.width),
            .offsetV = fraction(part.y, texture.height),
        };
    }
    updateScale();
}

// Applies the size and the anchor point to what is drawn, and to the area that takes touches.
void Image::updateScale() {
    Rectangle area{.x = -offsetX_ * width(), .y = -offsetY_ * height(), .width = width(), .height = height()};
    bool hasNewSize = area.width != image_.width() || area.height != image_.height();
    image_.visible(asset_ && area.width > 0 && area.height > 0);
    image_.width(area.width);
    image_.height(area.height);
    image_.x(area.x);
    image_.y(area.y);
    image_.subimgs.clear();
    if (asset_ && grid_) updateScale9();
    if (uirect) uirect = area;
    if (hasNewSize) resized();
}

// Draws the picture in nine parts: the corners keep their size, and the other parts are stretched.
void Image::updateScale9() {
    auto [left, top, right, bottom] = *grid_;
    Rectangle source = partInTexture();
    fit(left, right, source.width);
    fit(top, bottom, source.height);
    auto columns = bands(left, right, width(), source.width, asset_->w / asset_->width());
    auto rows = bands(top, bottom, height(), source.height, asset_->h / asset_->height());
    for (const Band& column : columns)
        for (const Band& row : rows) {
            bool isEmpty = toInt(column.size) <= 0 || toInt(row.size) <= 0;
            if (isEmpty) continue;
            image_.subimgs.push_back({
                .x = toInt(column.place),
                .y = toInt(row.place),
                .width = toInt(column.size),
                .height = toInt(row.size),
                .sourceX = toInt(source.x + column.sourcePlace),
                .sourceY = toInt(source.y + row.sourcePlace),
                .sourceWidth = toInt(column.sourceSize),
                .sourceHeight = toInt(row.sourceSize),
            });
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
    constexpr uint32_t white = 0xFFFFFF;  // leaves the picture's own colours
    uint32_t colour = tinted_ ? color() & 0xFFFFFF : white;
    auto opacity = static_cast<uint32_t>(toInt(std::clamp(shownAlpha(), 0.0, 1.0) * 255));
    image_.color(opacity << 24 | colour);
    image_.gray = shownGray();
}

void Image::setBlendMode(std::string_view name) { image_.setBlendMode(name); }

void Image::rotationAble(bool on) { image_.rotationAble = on; }
