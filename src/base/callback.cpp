#include "base/callback.h"

Callback::Callback(std::weak_ptr<const double> life, const Code& code)
    : life_(std::move(life)), run_{code.take, code.call, {}} {
    std::memcpy(run_.captured, code.captured, code.size);
}

// Runs a copy: the code may replace this very callback.
void Callback::run(const void* input, double asked) const {
    auto life = life_.lock();
    if (!life) return;
    bool hears = asked <= *life;
    life.reset();  // the owner may end meanwhile
    Run run = run_;
    run.take(hears ? run.call : nullptr, run.captured, input);
}

bool Callback::operator==(const Callback& other) const {
    return !std::memcmp(&run_, &other.run_, sizeof run_) && !life_.owner_before(other.life_) &&
           !other.life_.owner_before(life_);
}
