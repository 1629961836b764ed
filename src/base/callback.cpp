#include "base/callback.h"

Callback::Callback(std::weak_ptr<const double> life, const Code& code)
    : life_(std::move(life)), run_{code.take, code.call, {}} {
    std::memcpy(run_.captured, code.captured, code.size);
}

void Callback::run(const void* input, double asked) const {
    auto life = life_.lock();
    if (!life) return;
    bool hears = asked <= *life;
    life.reset();    // so that the owner's other callbacks stop at once if the owner ends while the code runs
    Run run = run_;  // a copy, because the code may replace this callback while it runs
    run.take(hears ? run.call : nullptr, run.captured, input);
}

bool Callback::operator==(const Callback& other) const {
    return !std::memcmp(&run_, &other.run_, sizeof run_) && !life_.owner_before(other.life_) &&
           !other.life_.owner_before(life_);
}
