#pragma once
#include "base/Rows.h"
#include "Thing.h"

namespace demo {

// Called when a player, or a companion of his, has hit a monster or another player. `damage` is the life that the
// target loses.
struct OnHurt : ManyRows<OnHurt, void (*)(Living& target, int64_t damage, Player& by)> {
    using ManyRows::ManyRows;
};

}  // namespace demo
