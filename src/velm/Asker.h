#pragma once
#include "engine/core/Node3D.h"

// Records why the current code runs: because the player has tapped a component, or because a window is being shown. The
// guard lives on the call stack while that tap or window is handled. What is requested from the server in the meantime
// belongs to this component: its button takes no further tap until the server has answered.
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

    // The tapped component or the window. Expired when neither a tap nor a window is the reason, but a timer or an
    // event.
    static inline std::weak_ptr<Node3D> current;
    // Called when `window` closes. If the player has tapped a button in it, the component that had opened the window
    // takes the button's place: it can still show that the game waits for the server.
    static void leave(const Node3D& window, const std::weak_ptr<Node3D>& opener) {
        if (isInside(current, window)) current = opener;
    }
    // Whether `container` contains the current component or one of the outer guards. There are several guards when a
    // tap opens a window: one for the tapped button, and one for the window.
    static bool isIn(const Node3D& container) {
        bool isFound = isInside(current, container);
        for (const Asker* guard = innermost_; guard && !isFound; guard = guard->outer_)
            isFound = isInside(guard->before_, container);
        return isFound;
    }

private:
    static bool isInside(const std::weak_ptr<Node3D>& component, const Node3D& container) {
        auto keptAlive = component.lock();
        const Node3D* node = keptAlive.get();
        while (node && node != &container) node = node->parent();
        return node != nullptr;
    }

    std::weak_ptr<Node3D> before_;  // `current` before this guard was created
    Asker* outer_;
    static inline Asker* innermost_ = nullptr;
};
