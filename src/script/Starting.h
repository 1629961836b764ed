#pragma once

// Exists while the session creates or restarts one of its objects. Commands that are sent in this time are remembered,
// and sent again if the server has refused them (net/Unanswered.h).
struct Starting {
    Starting() { ++all; }
    ~Starting() { --all; }
    static inline int all = 0;
};
