#include "screens/widgets/Countdown.h"

#include "config/GlobalConfig.h"
#include "config/ServerConfig.h"
#include "platform/Application.h"
#include "velm/UILabel.h"

Countdown::Countdown(UILabel& label, Format format)
    : label_(&label),
      format_(format),
      isPart_(label.text().find("{0}") != std::string::npos),
      show_(then(&Countdown::showText)) {}

Countdown::Countdown(Callback show) : show_(std::move(show)) {}

void Countdown::start(int64_t seconds) {
    ends_ = GlobalConfig::serverTime() + std::max<int64_t>(0, seconds) * 1000;
    doLoop(1000, &Countdown::tick);
    tick();
}

void Countdown::stop() { clearTimer(&Countdown::tick); }

// Ticks come a little late.
int64_t Countdown::left() const { return std::max<int64_t>(0, (ends_ - GlobalConfig::serverTime() + 500) / 1000); }

void Countdown::tick() {
    if (ServerConfig::serverErr || Application::inBackground) return;
    int64_t seconds = left();
    if (!seconds) stop();
    show_(seconds);
    if (!seconds) over_();
}

void Countdown::showText(int64_t seconds) {
    isPart_ ? label_->fillIn(format_(seconds)) : label_->text(format_(seconds));
}
