#pragma once
#include "base/Rows.h"
#include "Server.h"

namespace demo {

// What is paid or begins anew each Monday. It runs once a week, as soon as somebody is there.
struct OnWeek : ManyRows<OnWeek, void (*)(Server& server)> {
    using ManyRows::ManyRows;
};

int32_t weekOf(const Server& server);  // its number
// For whoever can't wait for the next one who enters a scene.
void beginWeek(Server& server);

}  // namespace demo
