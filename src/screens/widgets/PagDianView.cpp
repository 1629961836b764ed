/*
 * Builds a row of clips as dots and lights one of them; setLen() discards the old dots, so
 * setIndex() has to follow it.
 */
#include "screens/widgets/PagDianView.h"

#include "script/Offer.h"
#include "velm/Clip.h"

void PagDianView::setLen(int dots, int gap) {
    constexpr int most = 100;
    dots = std::min(dots, most);
    removeAllChild();
    for (int i = 0; i < dots; ++i) {
        auto& dot = addChild<Clip>(skin_, 1, 2);
        dot.mouseEnabled = false;
        dot.x(gap + i * (gap + dotWidth_));
    }
    // The gap before the first dot counts, and none follows the last: 3 dots of 18 with gap 3
    // start at 3, 24 and 45 and end at 63.
    show_Width = dots * (dotWidth_ + gap);
}

void PagDianView::setIndex(int index) {
    for (int i = 0; i < numChildren(); ++i) static_cast<Clip&>(*getChildAt(i)).index(i == index);
}

static const Registered<PagDianView> dots;
static const OfferMember dotMembers[] = {
    {"setLen", &PagDianView::setLen, 3},
    {"setIndex", &PagDianView::setIndex},
    {"upDatePos",
     [](PagDianView& dots, UIBase3D* view) {
         if (view) dots.upDatePos(view->width());
     }},
};
static const OfferProperty dotsWidth("show_Width", &PagDianView::show_Width);
