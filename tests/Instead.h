#pragma once
#include "base/Hook.h"

#include <functional>

// Replaces the functions behind hooks (see base/Hook.h) while this object lives. The destructor restores the original
// functions.
class Instead {
public:
    Instead() = default;
    template <class Signature> Instead(Hook<Signature>& hook, typename Hook<Signature>::Ask ask) { answer(hook, ask); }
    ~Instead() {
        for (auto& restore : restores_) restore();
    }
    Instead(const Instead&) = delete;

    template <class Signature> void answer(Hook<Signature>& hook, typename Hook<Signature>::Ask ask) {
        typename Hook<Signature>::Ask former = hook.exchange(ask);
        restores_.insert(restores_.begin(), [&hook, former] { hook.exchange(former); });
    }

private:
    std::vector<std::function<void()>> restores_;  // the last replaced hook first
};
