#include "screens/widgets/ByItself.h"

#include "script/Unasked.h"
#include "velm/UIMouseMgr.h"

void ByItself::in(int milliseconds) {
    UIMouseMgr::stage.add(UIEvent::mouseDown, then(&ByItself::stop));
    doOnce(milliseconds, &ByItself::take);
}

void ByItself::stop() {
    UIMouseMgr::stage.remove(UIEvent::mouseDown, then(&ByItself::stop));
    clearTimer(&ByItself::take);
}

void ByItself::take() {
    stop();
    Unasked unasked;
    step_();
}
