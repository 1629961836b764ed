#pragma once
#include "velm/UIBase3D.h"

// The look of a Malert: the pictures, which are files in "assets/loading/", and the places of the parts in pixels.
struct UIAlertStyle {
    std::string bg = "xiaoxi.wdp";
    double imagew = 383, imageh = 304;                 // the size of the background picture
    double tfx = 30, tfy = 105, tfw = 350, tfh = 110;  // the place and size of the text
    std::string btna = "buta", btnb = "butb";          // the pictures of the buttons for yes and no
    double btnx = 117;                                 // the left edge of the button for yes, if it is the only one
    double btnax = 17, btnbx = 217;                    // the left edges of both buttons
    double btny = 220;

    // The usual look, with room for a long text.
    static UIAlertStyle getGonggaoStyle() {
        return {"gonggao/bg.wdp", 672, 463, 50, 105, 572, 250, "gonggao/qd", "gonggao/qx", 262.5, 150, 375, 382};
    }
};

// A message or question before the game has begun, or when the connection was lost. The player must answer it before he
// can do anything else.
class Malert : public UIBase3D {
public:
    // `yes` and `no` are called when the player taps the button. Without `no` there is only the button for yes.
    Malert(std::string_view text, Callback yes, Callback no = {}, UIAlertStyle style = UIAlertStyle::getGonggaoStyle());
    void updateLayout() override;

private:
    void addText(std::string_view text);
    void addButtons();
    void addButton(const std::string& key, const char* name, double x, const Callback& tapped);

    const UIAlertStyle style_;
    Callback yes_, no_;
    UIBase3D &veil_, &panel_;
};
