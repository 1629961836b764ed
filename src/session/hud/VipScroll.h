#pragma once
#include "velm/FontClip.h"
#include "VIPshengjiUI.h"

// Unrolls below the portrait: what is missing for the next VIP level.
class VipScroll : public VIPshengjiUI {
public:
    VipScroll();
    void vipShengJi(int32_t level, int32_t done, int32_t needed);

private:
    void unroll();
    void showWidth(double width) { scrollRect({0, 0, width, height()}); }

    FontClip& left_ = add<FontClip>();  // bosses that are still to be killed
    const double centre_ = clip_bossnum.x() + 12, end_ = juanzhou2.x();
};
