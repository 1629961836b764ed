#include "screens/widgets/PagDianView.h"

#include "velm/Clip.h"

void PagDianView::setLen(int dots, int gap) {
    removeAllChild();
    for (int i = 0; i < dots; ++i) {
        auto& dot = addChild<Clip>(skin_, 1, 2);
        dot.mouseEnabled = false;
        dot.x(gap + i * (gap + dotWidth_));
    }
    show_Width = dots * (dotWidth_ + gap);
}

void PagDianView::setIndex(int index) {
    for (int i = 0; i < numChildren(); ++i) static_cast<Clip&>(*getChildAt(i)).index(i == index);
}
