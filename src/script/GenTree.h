#pragma once
#include "script/GNode.h"

class DY;

// Declarations of a class by their names, in the order of the source text.
class GNodeTable {
public:
    // Returns null if there is no declaration of this name.
    const GNode* find(std::string_view name) const;
    // Adds a declaration. It replaces an earlier declaration of the same name.
    void set(std::shared_ptr<GNode> node);
    const GNodes& all() const { return nodes_; }
    // Removes the static declarations from this table and returns them as a table of their own.
    GNodeTable takeStatic();

private:
    GNodes nodes_;
};

// A parsed class of a script.
struct GenTree {
    std::string name, Package;
    std::string baseClass;             // empty if the class extends no other
    bool callSuper = false;            // whether the constructor calls super(...), which creates the base object
    std::vector<std::string> imports;  // full names with their packages
    // The imported classes by their short names. A class that the game doesn't have is undefined here.
    std::map<std::string, ScriptValue> API;
    GNodeTable fields, motheds, gets, sets;
    // The further classes in the same source text.
    std::vector<std::shared_ptr<GenTree>> innerClasss;
    // The object that holds the values of a class's static members. It is only set in Script::staticBranch, where a
    // tree consists of these members.
    std::shared_ptr<DY> instance;

    void import(const std::string& wholeName);
};
