#pragma once
#include <string>
#include <string_view>

struct GenTree;
struct GNode;

// Print a syntax tree for developers. toString() prints one line for each node, toAS() prints something close to the
// source text.
std::string toString(const GNode& node, int depth = 0);
std::string toAS(const GNode& node);
std::string toString(const GenTree& tree);
std::string toAS(const GenTree& tree);
// The name of a GNodeType, or "" if no type has this number.
std::string_view getName(int kind);
