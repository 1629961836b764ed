#pragma once
#include "engine/core/Node3D.h"

#include <vector>

// On whose account the code runs that runs now: a component that was tapped, or a window that is being shown.
class Asker {
public:
    explicit Asker(const std::shared_ptr<Node3D>& asker) : before_(std::exchange(current, asker)) {}
    Asker(const Asker&) = delete;
    Asker& operator=(const Asker&) = delete;
    ~Asker() { current = std::move(before_); }

    static inline std::weak_ptr<Node3D> current;
    // Components that take no tap, because what the last one has set going hasn't ended.
    static inline std::vector<std::weak_ptr<Node3D>> busy;

private:
    std::weak_ptr<Node3D> before_;
};
