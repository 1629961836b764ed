#pragma once
#include "Role.h"

namespace demo {

// Is called before an action that can't be undone. If the player has set a second password and hasn't entered it since
// he logged in, his client is told to ask for it, and Refused{} is thrown.
void checkSecondPassword(Role& role);

}  // namespace demo
