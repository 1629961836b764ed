#pragma once
#include "Role.h"

namespace demo {

// Before what can't be taken back: whoever has a second password must have entered it since he came. Else the client
// is told to ask for it, and Refused is thrown.
void checkSecondPassword(Role& role);

}  // namespace demo
