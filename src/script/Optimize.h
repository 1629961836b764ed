#pragma once
#include "script/GenTree.h"

// Leaves out what can't run, and calculates what is known beforehand.
struct Optimize {
    static void optimizeTree(GenTree& tree);
    static void optimize(GNode& node);
};
