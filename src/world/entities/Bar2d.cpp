#include "world/entities/Bar2d.h"

#include "engine/sprites/Image3D.h"
#include "gamedata/UrlManager.h"

#include <algorithm>

namespace {

constexpr double barWidth = 50;
constexpr int rowHeight = 4;  // the rows touch

}  // namespace

Bar2d::Bar2d() : hpImg_(&addRow("xiaohong", -2)) { mouseEnabled = false; }

Image3D& Bar2d::addRow(const char* skin, int height) {
    auto picture = [&](double width, double rowHeight, const char* name) -> Image3D& {
        auto& image = add<Image3D>(width, rowHeight, 1, 1);
        image.loadImage(UrlManager::getCompPng(name, true), false);
        image.y(height);
        return image;
    };
    picture(barWidth + 2, rowHeight, "xiaokuang");
    return picture(barWidth, rowHeight - 2, skin);
}

void Bar2d::ngValue(double force) {
    if (!mpImg_) mpImg_ = &addRow("xiaohuang", rowHeight - 2);
    fill(*mpImg_, force);
}

// Its left end stays where it is. An image without a width would take that of its picture.
void Bar2d::fill(Image3D& row, double share) {
    row.visible(share > 0);
    row.width(barWidth * std::clamp(share, .001, 1.0));
    row.x((row.width() - barWidth) / 2);
}

void Bar2d::alpha(double value) {
    for (const auto& row : children()) row->a(value);
}
