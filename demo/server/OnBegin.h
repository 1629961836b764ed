#pragma once
#include "base/Rows.h"
#include "Server.h"

namespace demo {

// Called when the server starts, before the first player logs in. The functions restore what the previous server has
// left unfinished, such as a battle.
struct OnBegin : ManyRows<OnBegin, void (*)(Server& server)> {
    using ManyRows::ManyRows;
};

}  // namespace demo
