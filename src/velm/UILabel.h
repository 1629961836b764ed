#pragma once
#include "velm/UIBase3D.h"

// A text.
class UILabel : public UIBase3D {
public:
    UILabel();
    bool set(std::string_view property, std::string_view value) override;

    const std::string& text() const { return text_; }
    void text(std::string_view text);
    // As it is, past the replacements that the operator asks for.
    void show(std::string_view text);
    bool isHtml() const { return isHtml_; }  // the text is markup
    void isHtml(bool on);

    using UIBase3D::color;
    void color(uint32_t value) override;
    int size() const { return size_; }
    void size(int pixels);
    // "left", "center" or "right"; "none" cuts off what doesn't fit.
    void align(std::string_view align);
    void leading(double pixels);  // between the lines
    void wordWrap(bool on);

    double width() const override { return width_; }
    double height() const override { return height_; }
    void width(double value) override { width_ = value; }
    void height(double value) override { height_ = value; }
    double measureWidth() const override { return width(); }
    double measureHeight() const override { return textHeight() + 2; }
    double textWidth() const { return 0; }
    double textHeight() const { return 0; }

private:
    std::string text_;
    double width_ = 100, height_ = 100;
    int size_ = 12;
    bool isHtml_ = false;
};
