#pragma once
#include "base/Hook.h"

#include <functional>

// Other answers to hooks, for as long as it lives.
class Instead {
public:
    Instead() = default;
    template <class Signature> Instead(Hook<Signature>& hook, typename Hook<Signature>::Ask ask) { answer(hook, ask); }
    ~Instead() {
        for (auto& giveBack : usual_) giveBack();
    }
    Instead(const Instead&) = delete;

    template <class Signature> void answer(Hook<Signature>& hook, typename Hook<Signature>::Ask ask) {
        usual_.insert(usual_.begin(), [&hook, usual = hook.exchange(ask)] { hook.exchange(usual); });
    }

private:
    std::vector<std::function<void()>> usual_;
};
