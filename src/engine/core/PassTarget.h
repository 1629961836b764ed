#pragma once
#include "engine/core/GpuState.h"

// A render target: a texture that is drawn into, and then drawn on the screen itself.
class PassTarget {
public:
    PassTarget(int width, int height);
    ~PassTarget();
    PassTarget(const PassTarget&) = delete;
    PassTarget& operator=(const PassTarget&) = delete;

    void select();  // everything that is drawn next goes into this target
    void bind(int slot);

    const int width, height;
    double usedTime = 0;  // when it was selected last, see CacheTimer::time

private:
    GpuObject frameBuffer_, texture_, depth_;
};
