/*
 * Checks before each step, when its timer fires, whether the player can still stop the action.
 */
#include "screens/widgets/Steps.h"

#include "platform/Application.h"
#include "velm/UIMouseMgr.h"

void Steps::take() {
    bool canBeStopped = !Application::inBackground && UIMouseMgr::isInReach(stops_);
    if (canBeStopped) step_();
    else over_();
}
