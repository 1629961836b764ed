#pragma once
#include "velm/ObjFilterUtil.h"
#include "velm/UIBase3D.h"

// Shows the state of a reward. The button glows while the player can take the reward. Afterwards the `stamp` is visible
// instead. The parts in `missing` are visible until the player has earned the reward.
template <class... Part> void showReward(int32_t state, UIBase3D& button, UIBase3D& stamp, Part&... missing) {
    enum State { NotEarned, Claimable, Taken };  // as the server sends it
    showIf(state == Claimable, button);
    showIf(state >= Taken, stamp);
    (missing.visible(state == NotEarned), ...);
    ObjFilterUtil::showEffect(button, state == Claimable);
}
