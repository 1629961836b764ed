/*
 * Splits the row's text at its commas and returns one part, or an empty string past the end.
 */
#include "features/shops/partOf.h"

#include "base/text.h"
#include "base/value.h"

std::string partOf(const Value& row, size_t part) {
    std::string all = row.s("special_condition_desc");
    auto parts = split(all, ',');
    return part < parts.size() ? std::string(parts[part]) : "";
}
