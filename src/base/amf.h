#pragma once
#include "base/value.h"

// Reads and writes AMF3, the format of the client's data files. Dates are read as numbers, XML as text, and vectors as
// lists. The result of readAmf() is empty when the bytes are damaged.
std::optional<Value> readAmf(std::string_view bytes);
std::string writeAmf(const Value& value);
