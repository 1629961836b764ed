#pragma once
#include "data/Document.h"

// Describes which fields the code reads of a value, and of which types. A shape has either fields, with a shape for
// each, or a type: "int", "number", "text", "bool", "any", or the name of a table for the id of one of its rows. A type
// that ends in "[]" is a list, and one that ends in "?" may be absent.
class Shape {
public:
    // Adds a field by its path. "*" in the path stands for all entries: "npc.*.posX" is the field posX of each NPC.
    void add(std::string_view path, const std::string& type);

    // The shape as an object: the key is the name of a field, the value its type or its own fields.
    Value toValue() const;
    bool has(const std::string& name) const { return fields_.contains(name); }
    // Compares all tables of the document with this shape, and adds the differences to `mistakes`. `tables` has the
    // tables of all documents, to look up ids.
    void checkTables(const Document& document, const Value& tables, Mistakes& mistakes) const;

    // Finds fields whose code never runs in different ways in the demo world: they are absent in all `values`, or have
    // the same content everywhere. Adds their paths to `found`.
    void addUnplayed(const std::vector<Value>& values, const std::string& path, std::vector<std::string>& found) const;

private:
    void check(const Value& value, const std::string& path, const Document& document, const Value& tables,
               Mistakes& mistakes) const;
    bool isNeeded() const;
    std::vector<Value> valuesOfField(const std::vector<Value>& values, const std::string& name) const;
    bool fits(const Value& value, std::string_view type, const Value& tables) const;

    std::string type_;  // empty if the shape has fields
    std::map<std::string, Shape, std::less<>> fields_;
};
