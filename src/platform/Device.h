#pragma once

struct Device {
    // Once a frame: what web servers answered, which sounds ended, what was said, what the channel reports.
    static void poll();
};
