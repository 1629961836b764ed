#pragma once
#include "velm/PackMgr.h"
#include "velm/UIBase3D.h"

class Image3D;

// A picture by the name of its skin. It may show a part of it, and stretch it without its borders.
class Image : public UIBase3D {
public:
    explicit Image(std::string_view skin = {});

    const std::string& skin() const { return skin_; }
    virtual void skin(std::string_view skin);  // none shows nothing
    // The entry that the skin names, or none.
    const PackMgr::Entry* asset() const { return asset_; }

    // Its own size unless one is set; not a number takes that back.
    double width() const override { return std::isnan(width_) ? imageWidth() : width_; }
    double height() const override { return std::isnan(height_) ? imageHeight() : height_; }
    void width(double value) override {
        width_ = value;
        updateScale();
    }
    void height(double value) override {
        height_ = value;
        updateScale();
    }
    double measureWidth() const override { return width(); }
    double measureHeight() const override { return height(); }
    double imageWidth() const { return asset_ ? asset_->width() * part_.width : 0; }
    double imageHeight() const { return asset_ ? asset_->height() * part_.height : 0; }

    // How far its borders reach in, which keep their size: left, top, right, bottom.
    void sizeGrid(const std::array<double, 4>& insets);
    void sizeGrid(std::string_view insets);
    // The part that is shown, in fractions of the picture.
    void setUVRect(double x, double y, double width, double height);
    // The point of the picture that lies on its place, in fractions of its size.
    double offsetX() const { return offsetX_; }
    double offsetY() const { return offsetY_; }
    void offsetX(double value) {
        offsetX_ = value;
        updateScale();
    }
    void offsetY(double value) {
        offsetY_ = value;
        updateScale();
    }

    using UIBase3D::color;
    void color(uint32_t value) override;  // it is multiplied by it
    void setBlendMode(std::string_view name);
    void rotationAble(bool on);  // turns with what it stands in

    bool isHideMissImage = false;  // a skin that nobody knows shows nothing, and not the noise

protected:
    void updateScale();
    void paint() override;

private:
    void showPart();
    void updateScale9();

    Image3D& image_;
    std::string skin_;
    const PackMgr::Entry* asset_ = nullptr;
    Rectangle part_{0, 0, 1, 1};
    std::optional<std::array<double, 4>> grid_;
    double width_ = NAN, height_ = NAN, offsetX_ = 0, offsetY_ = 0;
    bool tinted_ = false;
};
