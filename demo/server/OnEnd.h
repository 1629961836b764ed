#pragma once
#include "base/Rows.h"
#include "Role.h"

namespace demo {

// What somebody would lose because the server ends: he has left a moment ago, and what he gets here is saved.
struct OnEnd : ManyRows<OnEnd, void (*)(Role& role)> {
    using ManyRows::ManyRows;
};

}  // namespace demo
