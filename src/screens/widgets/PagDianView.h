#pragma once
#include "velm/Box.h"

// A dot for each page; the one of the page that is shown is lit.
class PagDianView : public Box {
public:
    explicit PagDianView(std::string_view skin = "png.gonggao.btn_fy", int dotWidth = 18)
        : skin_(skin), dotWidth_(dotWidth) {}

    void setLen(int dots, int gap = 3);
    // From 0.
    void setIndex(int index);
    // Into the middle of something that is so wide.
    void upDatePos(double width) { x((width - show_Width) / 2); }

    int show_Width = 0;

private:
    const std::string skin_;
    const int dotWidth_;
};
