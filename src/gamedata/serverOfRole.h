#pragma once
#include <cstdint>

// Returns the number of the server on which a role was created. The id of the role begins with this number.
inline int64_t serverOfRole(int64_t role) { return role / 100000; }
