#include "screens/widgets/Countdown.h"

#include "config/GlobalConfig.h"
#include "config/ServerConfig.h"
#include "platform/Application.h"
#include "velm/UILabel.h"

Countdown::Countdown(UILabel& label, Format format)
    : label_(&label),
      format_(format),
      isFilledIn_(label.text().find("{0}") != std::string::npos),
      show_(then(&Countdown::showText)) {}

Countdown::Countdown(Callback show) : show_(std::move(show)) {}

void Countdown::start(int64_t seconds) {
    endTime_ = GlobalConfig::serverTime() + std::max<int64_t>(0, seconds) * 1000;
    doLoop(1000, &Countdown::tick);
    tick();
}

void Countdown::stop() { clearTimer(&Countdown::tick); }

// Rounds to the nearest second, because the timer calls tick() a little late.
int64_t Countdown::left() const {
    constexpr int64_t half = 500, second = 1000;
    return std::max<int64_t>(0, (endTime_ - GlobalConfig::serverTime() + half) / second);
}

void Countdown::tick() {
    if (ServerConfig::serverErr || Application::inBackground) return;
    int64_t seconds = left();
    if (!seconds) stop();
    show_(seconds);
    if (!seconds) over_();
}

void Countdown::showText(int64_t seconds) {
    if (isFilledIn_) label_->fillIn(format_(seconds));
    else label_->text(format_(seconds));
}
