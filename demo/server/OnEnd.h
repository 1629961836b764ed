#pragma once
#include "base/Rows.h"
#include "Role.h"

namespace demo {

// Called for each character when the server ends, after he has left the game. The functions give him what he would lose
// otherwise. Everything is saved afterwards.
struct OnEnd : ManyRows<OnEnd, void (*)(Role& role)> {
    using ManyRows::ManyRows;
};

}  // namespace demo
