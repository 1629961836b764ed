#pragma once
#include "velm/Box.h"

// A row of dots below a window with several pages. There is one for each page, and that of the present page is lit.
class PagDianView : public Box {
public:
    explicit PagDianView(std::string_view skin = "png.gonggao.btn_fy", int dotWidth = 18)
        : skin_(skin), dotWidth_(dotWidth) {}

    void setLen(int dots, int gap = 3);
    void setIndex(int index);  // the index of the first page is 0
    // Centres the dots in a window of this width.
    void upDatePos(double width) { x((width - show_Width) / 2); }

    int show_Width = 0;

private:
    const std::string skin_;
    const int dotWidth_;
};
