#pragma once
#include "engine/core/Node3D.h"

// On whose account the code runs that runs now: a component that was tapped, or a window that is being shown. What the
// server is asked meanwhile belongs to it, and so does all that the answer leads to.
class Asker {
public:
    [[nodiscard]] explicit Asker(const std::shared_ptr<Node3D>& asker)
        : before_(std::exchange(current, asker)), outer_(std::exchange(innermost_, this)) {}
    Asker(const Asker&) = delete;
    Asker& operator=(const Asker&) = delete;
    ~Asker() {
        current = std::move(before_);
        innermost_ = outer_;
    }

    static inline std::weak_ptr<Node3D> current;
    // A window that closes with a tap hands over to what has led to it: that one waits for what comes of it.
    static void leave(const Node3D& window, const std::weak_ptr<Node3D>& opener) {
        if (stands(current, window)) current = opener;
    }
    // Whether one of them stands in there: the window that is shown now, or the button that has led to it.
    static bool isIn(const Node3D& sheet) {
        bool isThere = stands(current, sheet);
        for (const Asker* asker = innermost_; asker && !isThere; asker = asker->outer_)
            isThere = stands(asker->before_, sheet);
        return isThere;
    }

private:
    static bool stands(const std::weak_ptr<Node3D>& asker, const Node3D& sheet) {
        auto kept = asker.lock();
        const Node3D* node = kept.get();
        while (node && node != &sheet) node = node->parent();
        return node != nullptr;
    }

    std::weak_ptr<Node3D> before_;
    Asker* outer_;
    static inline Asker* innermost_ = nullptr;
};
