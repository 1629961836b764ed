#pragma once
#include "engine/core/GpuState.h"

// A picture that is drawn into before it is drawn itself.
class PassTarget {
public:
    PassTarget(int width, int height);
    ~PassTarget();
    PassTarget(const PassTarget&) = delete;
    PassTarget& operator=(const PassTarget&) = delete;

    void select();  // for all that is drawn next
    void bind(int slot);

    const int width, height;
    double usedTime = 0;

private:
    GpuObject frameBuffer_, texture_, depth_;
};
