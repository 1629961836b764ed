#pragma once
#include "data/Document.h"

// What the code reads of a value: fields of their own shapes, or one value of a type. Types are "int", "number",
// "text", "bool", "any", and the name of a table for an id of one of its rows. "[]" behind it makes a list, and "?"
// lets it be absent.
class Shape {
public:
    // "npc.*.posX" stands for posX of each entry of npc.
    void add(std::string_view path, const std::string& type);

    Value toValue() const;  // types by the names of fields
    bool has(const std::string& name) const { return fields_.contains(name); }
    // Adds what is wrong with the tables of a document to `mistakes`. `tables` are those of all documents.
    void checkTables(const Document& document, const Value& tables, Mistakes& mistakes) const;

    // Adds the paths of fields that no player ever meets, as they are absent, or the same in all `values` of this
    // shape.
    void addUnplayed(const std::vector<Value>& values, const std::string& path, std::vector<std::string>& found) const;

private:
    void check(const Value& value, const std::string& path, const Document& document, const Value& tables,
               Mistakes& mistakes) const;
    bool isNeeded() const;
    bool fits(const Value& value, std::string_view type, const Value& tables) const;

    std::string type_;  // of what has no fields
    std::map<std::string, Shape, std::less<>> fields_;
};
