#pragma once
#include "base/value.h"
#include "script/GenTree.h"

// Classes that are delivered already parsed: lists of plain values.
struct ASC {
    static Value encode(const GenTree& tree);
    // Throws a ScriptError when it isn't a whole class.
    static std::shared_ptr<GenTree> decode(const Value& stored);
};
