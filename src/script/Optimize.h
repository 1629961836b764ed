#pragma once
#include "script/GenTree.h"

// Simplifies syntax trees: removes statements behind a `return`, and replaces calculations with constants by their
// results.
struct Optimize {
    static void optimizeTree(GenTree& tree);
    static void optimize(GNode& node);
};
