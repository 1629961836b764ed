#pragma once
#include "velm/PackMgr.h"
#include "velm/UIBase3D.h"

class Image3D;

// Shows a picture, or a part of it. When the picture is stretched, its borders can keep their size (see sizeGrid).
class Image : public UIBase3D {
public:
    explicit Image(std::string_view skin = {});

    // The name of the picture, see PackMgr::findSkin(). Empty: nothing is shown.
    const std::string& skin() const { return skin_; }
    virtual void skin(std::string_view skin);
    // Where the picture is stored. Null without a skin.
    const PackMgr::Entry* asset() const { return asset_; }

    // The size in which the picture is drawn. Without a set size it is the picture's own. NAN removes a set size.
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

    // Sets the widths of the left, upper, right and lower border, which aren't stretched with the rest of the picture.
    // As a text they are separated by commas.
    void sizeGrid(const std::array<double, 4>& insets);
    void sizeGrid(std::string_view insets);
    // Shows only this part of the picture, which is given in fractions of its width and height.
    void setUVRect(double x, double y, double width, double height);
    // The anchor point, in fractions of the size: with 0.5 and 0.5 the middle of the picture lies at x() and y().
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
    void color(uint32_t value) override;  // the picture's colours are multiplied by this one
    void setBlendMode(std::string_view name);
    void rotationAble(bool on);  // whether the picture rotates with its parent

    bool isHideMissImage = false;  // an unknown skin shows nothing instead of the noise picture

protected:
    void updateScale();
    void paint() override;

private:
    Rectangle partInTexture() const;
    void showPart();
    void updateScale9();

    Image3D& image_;
    std::string skin_;
    const PackMgr::Entry* asset_ = nullptr;
    Rectangle part_{0, 0, 1, 1};                 // see setUVRect()
    std::optional<std::array<double, 4>> grid_;  // see sizeGrid()
    double width_ = NAN, height_ = NAN, offsetX_ = 0, offsetY_ = 0;
    bool tinted_ = false;  // a colour was set
};
