#include "screens/widgets/Countdown.h"

#include "base/text.h"
#include "velm/UILabel.h"

Countdown::Countdown(UILabel& label, Format format)
    : label_(label), format_(format), pattern_(label.text().find("{0}") != std::string::npos ? label.text() : "{0}") {}

void Countdown::start(int64_t seconds) {
    left_ = std::max<int64_t>(0, seconds);
    show();
    if (left_) doLoop(1000, &Countdown::tick);
    else stop(), over_();
}

void Countdown::stop() { clearTimer(&Countdown::tick); }

void Countdown::tick() {
    --left_;
    show();
    if (!left_) stop(), over_();
}

void Countdown::show() { label_.text(fillIn(pattern_, {format_(left_)})); }
