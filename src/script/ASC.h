#pragma once
#include "base/value.h"
#include "script/GenTree.h"

// Converts parsed script classes into plain values and back. Packages can deliver their classes in this form, which
// saves the client the parsing.
struct ASC {
    static Value encode(const GenTree& tree);
    // Throws a ScriptError if `stored` isn't a complete class.
    static std::shared_ptr<GenTree> decode(const Value& stored);
};
