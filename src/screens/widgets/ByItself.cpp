#include "screens/widgets/ByItself.h"

#include "platform/Application.h"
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
    constexpr int toLookAgain = 2000;
    if (Application::inBackground) return in(toLookAgain);
    stop();
    Unasked unasked;
    step_();
}
