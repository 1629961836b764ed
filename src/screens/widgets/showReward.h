#pragma once
#include "velm/ObjFilterUtil.h"
#include "velm/UIBase3D.h"

// A reward as the server tells how it stands: 0 not yet, 1 it can be taken, 2 it was. Its button is there while it can
// be taken, and glows; then there is a stamp; and until then some words may tell what is missing.
template <class... Part> void showReward(int32_t state, UIBase3D& button, UIBase3D& stamp, Part&... missing) {
    showIf(state == 1, button);
    showIf(state > 1, stamp);
    (missing.visible(!state), ...);
    ObjFilterUtil::showEffect(button, state == 1);
}
