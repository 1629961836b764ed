#pragma once
#include "velm/Image.h"
#include "velm/UILabel.h"

// A progress bar that is filled from the left, with a label. The picture of the full bar covers that of the empty one.
class UIProgressBar : public UIBase3D {
public:
    // The picture of the empty bar. The picture of the full bar has the same name with "$bar" appended.
    const std::string& skin() const { return bg.skin(); }
    void skin(std::string_view skin);
    double value() const { return value_; }  // the filled fraction, from 0 to 1
    void value(double fraction);
    const std::string& label() const { return uilabel.text(); }
    void label(std::string_view text) { uilabel.text(text); }

    // updatelabelY() centers the label vertically, and setLabelOffy() moves it down. Only scripts call these functions.
    void updatelabelY();
    void setLabelOffy(int pixels) { uilabel.y(uilabel.y() + pixels); }

    Image& bg = add<Image>();
    Image& bar = add<Image>();
    UILabel& uilabel = add<UILabel>();

    UIProgressBar();

private:
    double value_ = 1;
};
