#include "screens/widgets/ByItself.h"

#include "platform/Application.h"
#include "script/SpendsNothing.h"
#include "velm/UIMouseMgr.h"

void ByItself::in(int milliseconds) {
    milliseconds_ = milliseconds;
    UIMouseMgr::stage.add(UIEvent::mouseDown, then(&ByItself::stop));
    doOnce(milliseconds, &ByItself::take);
}

void ByItself::stop() {
    UIMouseMgr::stage.remove(UIEvent::mouseDown, then(&ByItself::stop));
    clearTimer(&ByItself::take);
}

void ByItself::take() {
    if (Application::inBackground) return in(milliseconds_);
    stop();
    std::optional<SpendsNothing> spendsNothing;
    if (!mayPay_) spendsNothing.emplace();
    step_();
}
