#pragma once
#include <string>

class Value;

// Some rows of activities say several things in one text, with "," between them: pictures, names, models. Nothing where
// a row has fewer.
std::string partOf(const Value& row, size_t part);
