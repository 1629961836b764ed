#pragma once
#include "base/Rows.h"
#include "Server.h"

namespace demo {

// What goes on where the last server has ended. Nobody is there yet: whoever comes finds it as it stands by now.
struct OnBegin : ManyRows<OnBegin, void (*)(Server& server)> {
    using ManyRows::ManyRows;
};

}  // namespace demo
