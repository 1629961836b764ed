#pragma once

// Whose rules hold: asset folders, prompts, what is loaded ahead. Our window stands in for an Android phone; the launch
// parameters may make it the other one.
struct OS {
    static inline bool isAndroid = true, isIphone = false;
};
