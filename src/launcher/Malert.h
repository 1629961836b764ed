#pragma once
#include "velm/UIBase3D.h"

// How a notice looks: pictures below "assets/loading/", and where everything stands in its panel.
struct UIAlertStyle {
    std::string bg = "xiaoxi.wdp";
    double imagew = 383, imageh = 304;
    double tfx = 30, tfy = 105, tfw = 350, tfh = 110;  // the text
    std::string btna = "buta", btnb = "butb";
    double btnx = 117, btnax = 17, btnbx = 217, btny = 220;  // the only button, or two

    static UIAlertStyle getGonggaoStyle() {
        return {"gonggao/bg.wdp", 672, 463, 50, 105, 572, 250, "gonggao/qd", "gonggao/qx", 262.5, 150, 375, 382};
    }
};

// A notice that has to be answered: it takes every tap outside of its buttons, and goes with the answer.
class Malert : public UIBase3D {
public:
    // With a second callback it has a second button, for no.
    Malert(std::string_view text, Callback yes, Callback no = {}, UIAlertStyle style = UIAlertStyle::getGonggaoStyle());
    void updateLayout() override;

private:
    void addButton(const std::string& key, const char* name, double x, const Callback& answer);

    const UIAlertStyle style_;
    Callback yes_, no_;
    UIBase3D &veil_, &panel_;
};
