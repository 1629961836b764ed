#pragma once
#include "velm/Image.h"
#include "velm/UILabel.h"

// A bar that is filled from the left up to a share, over its empty picture, and with a text if it has one.
class UIProgressBar : public UIBase3D {
public:
    // The empty picture; the full one has the same name and "$bar".
    const std::string& skin() const { return bg.skin(); }
    void skin(std::string_view skin);
    double value() const { return value_; }  // from 0 to 1
    void value(double share);
    const std::string& label() const { return uilabel.text(); }
    void label(std::string_view text) { uilabel.text(text); }

    // Nothing of ours calls these: the text in the middle of its box, and so far below where it is.
    void updatelabelY();
    void setLabelOffy(int pixels) { uilabel.y(uilabel.y() + pixels); }

    Image& bg = add<Image>();
    Image& bar = add<Image>();
    UILabel& uilabel = add<UILabel>();

    UIProgressBar();

private:
    double value_ = 1;
};
