#pragma once
#include "base/Rows.h"
#include "Thing.h"

namespace demo {

// Whoever counts how much players do to monsters and to each other enters himself at the end of his file.
struct OnHurt : ManyRows<OnHurt, void (*)(Living& target, int64_t damage, Player& by)> {
    using ManyRows::ManyRows;
};

}  // namespace demo
