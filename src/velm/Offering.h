#pragma once

// Windows that are shown while one lives are offered: nobody has asked for them. They go again when he doesn't look at
// them for long, and no others do.
struct Offering {
    [[nodiscard]] Offering() { ++all; }
    ~Offering() { --all; }
    static inline int all = 0;
};
