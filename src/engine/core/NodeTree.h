#pragma once
#include "base/value.h"

class Node3D;

// What hangs in the tree, for whoever looks for a fault: each child as its class with its name in brackets, and its own
// children as "c".
Value getNodeTree(const Node3D& root);
