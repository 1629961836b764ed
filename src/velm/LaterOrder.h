#pragma once
#include "base/order.h"
#include "velm/Asker.h"

// An order that is stored now and carried out by a timer. It remembers which button the player had tapped when the
// order was stored, so that this button takes no further tap until the server has answered.
class LaterOrder {
public:
    LaterOrder() = default;
    LaterOrder(Order order) : order_(std::move(order)), asker_(Asker::current) {}

    explicit operator bool() const { return static_cast<bool>(order_); }
    void operator()() const {
        Asker asker(asker_.lock());
        order_();
    }

private:
    Order order_;
    std::weak_ptr<Node3D> asker_;
};
