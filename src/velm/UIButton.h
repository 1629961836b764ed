#pragma once
#include "velm/Image.h"
#include "velm/UILabel.h"

// A button with a picture and a label. The picture consists of up to three strips, one below the other, for the states
// of the button: normal, under the mouse, and pressed. A picture with a single strip shrinks while the button is
// pressed. Once selected() was called, the button works as a switch: it looks pressed while it is selected.
class UIButton : public UIBase3D {
public:
    UIButton();
    void receive(const UIMouseEvent& event) override;

    const std::string& skin() const { return image.skin(); }
    void skin(std::string_view skin);
    int stateNum() const { return stateNum_; }  // the number of strips in the picture
    void stateNum(int strips);
    void sizeGrid(std::string_view insets) { image.sizeGrid(insets); }

    const std::string& label() const { return label_; }
    void label(std::string_view text);
    int labelSize() const { return labelSize_; }
    void labelSize(int size);
    // The colour of the label, as in "0xF9F5E0". A list of colours for several states is accepted, but only the first
    // one is used.
    void labelColors(std::string_view colors);

    double width() const override { return width_ ? width_ : image.imageWidth(); }
    double height() const override { return height_ ? height_ : image.imageHeight(); }
    void width(double value) override {
        width_ = value;
        resized();
    }
    void height(double value) override {
        height_ = value;
        resized();
    }
    double measureWidth() const override { return width(); }
    double measureHeight() const override { return height(); }

    using UIBase3D::selected;
    void selected(bool on) override;

    Image& image = add<Image>();
    UILabel* uilabel = nullptr;  // null until the button has a label
    bool isDown = false, isRollOver = false;
    bool scaleEffect = true;  // the picture shrinks while the button is pressed
    int labelOffsetY = -1;

protected:
    void resized() override {
        changeState();
        UIBase3D::resized();
    }
    virtual void placeLabel(double scale);
    virtual void makeLabel();
    uint32_t labelColor() const { return labelColor_; }

private:
    void press();
    void release();
    void setState(bool down, bool over);
    void changeState();
    void showStrip();
    double imageScale() const;

    std::string label_;
    uint32_t labelColor_;
    int stateNum_, labelSize_;
    double width_ = 0, height_ = 0;
};
