/*
 * Shows a fraction by cropping the picture of the full bar, which lies over the empty one.
 */
#include "velm/UIProgressBar.h"

#include "velm/Properties.h"

UIProgressBar::UIProgressBar() {
    uilabel.size(20);
    uilabel.align("center");
    uilabel.y(-2);
}

static const Properties<UIProgressBar> progressBarProperties{{"skin", &UIProgressBar::skin, &UIProgressBar::skin},
                                                             {"value", &UIProgressBar::value, &UIProgressBar::value},
                                                             {"label", &UIProgressBar::label, &UIProgressBar::label}};

void UIProgressBar::skin(std::string_view skin) {
    if (skin.empty()) return;
    bg.skin(skin);
    bar.skin(std::string(skin) + "$bar");
    // The label gets the size of the full bar's picture, so that its centered text is centered on
    // the bar.
    if (bar.asset()) uilabel.setSize(bar.asset()->width(), bar.asset()->height());
}

void UIProgressBar::value(double fraction) {
    // std::clamp would let NaN through, so the bar keeps its previous value.
    if (std::isnan(fraction)) return;
    value_ = fraction;
    bar.setUVRect(0, 0, std::clamp(fraction, 0.0, 1.0), 1);
}

void UIProgressBar::updatelabelY() {
    // A label 30 high with text size 20 gets y = 5. This overwrites an earlier setLabelOffy().
    if (uilabel.height() != 0) uilabel.y((uilabel.height() - uilabel.size()) / 2);
}
