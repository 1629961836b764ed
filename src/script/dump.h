#pragma once
#include <string>
#include <string_view>

struct GenTree;
struct GNode;

// What the parser has understood, for developers: a line for each node, or much as it was written.
std::string toString(const GNode& node, int depth = 0);
std::string toAS(const GNode& node);
std::string toString(const GenTree& tree);
std::string toAS(const GenTree& tree);
// Of a GNodeType; nothing for other numbers.
std::string_view getName(int kind);
