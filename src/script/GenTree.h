#pragma once
#include "script/GNode.h"

class DY;

// Nodes by name, in the order in which they were written. A later one of a name replaces the earlier one.
class GNodeTable {
public:
    const GNode* find(std::string_view name) const;
    void set(std::shared_ptr<GNode> node);
    const GNodes& all() const { return nodes_; }
    // Takes out what is static.
    GNodeTable takeStatic();

private:
    GNodes nodes_;
};

// One class of a script.
struct GenTree {
    std::string name, Package;
    std::string baseClass;                   // empty when it names none
    bool callSuper = false;                  // its constructor makes the base object itself
    std::vector<std::string> imports;        // whole names
    std::map<std::string, ScriptValue> API;  // what they stand for, by their last part
    GNodeTable fields, motheds, gets, sets;
    std::vector<std::shared_ptr<GenTree>> innerClasss;  // the further ones of its text
    std::shared_ptr<DY> instance;                       // of a static side: what holds its values

    void import(const std::string& wholeName);
};
