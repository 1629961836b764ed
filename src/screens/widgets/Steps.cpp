#include "screens/widgets/Steps.h"

#include "platform/Application.h"
#include "velm/UIMouseMgr.h"

void Steps::take() {
    if (Application::inBackground || !UIMouseMgr::isInReach(stops_)) over_();
    else step_();
}
