#pragma once

// While one lives, somebody of the session is made, or starts anew.
struct Starting {
    Starting() { ++all; }
    ~Starting() { --all; }
    static inline int all = 0;
};
