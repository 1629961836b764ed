#pragma once
#include "Role.h"

namespace demo {

void ride(Role& role, bool on);  // his mount looks as he has dressed it
int32_t coverOf(Role& role);     // of his mount, 0 when it has none
void entitle(Role& role, int32_t title);
int32_t comboOf(Role& role);     // the skill that he uses together with his heroes, 0 for the usual one
int32_t comboLevel(Role& role);  // of all such skills: his shield makes them stronger

}  // namespace demo
