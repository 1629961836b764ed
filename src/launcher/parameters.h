#pragma once
#include "base/value.h"

// Sets the addresses of the servers and other settings of the program. `parameters` comes from the parameters file,
// from the program's start, from the web service for test servers, or from the list of servers. An address that is
// missing in it is reset to its default.
void GetParams(const Value& parameters);
