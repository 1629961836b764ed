#include "data/Shape.h"

#include "base/lists.h"
#include "base/number.h"

#include <set>

void Shape::add(std::string_view path, const std::string& type) {
    size_t point = std::min(path.find('.'), path.size());
    Shape& field = fields_[std::string(path.substr(0, point))];
    if (point == path.size()) field.type_ = type;
    else field.add(path.substr(point + 1), type);
}

Value Shape::toValue() const {
    if (fields_.empty()) return type_;
    Value types = Value::object();
    for (const auto& [name, field] : fields_) types.set(name, field.toValue());
    return types;
}

// Whether every value of this shape must have the field: its type, or that of a field within it, doesn't end in "?".
bool Shape::isNeeded() const {
    if (fields_.empty()) return !type_.ends_with('?');
    return any(fields_, [](const auto& field) { return field.first != "*" && field.second.isNeeded(); });
}

void Shape::checkTables(const Document& document, const Value& tables, Mistakes& mistakes) const {
    for (const Value::Field& table : document.value.fields()) {
        auto shape = fields_.find(table.name());
        if (shape != fields_.end()) {
            shape->second.check(table.value, shape->first, document, tables, mistakes);
        } else if (table.name() != "fields") {
            mistakes.add(document.file, document.lines.at(table.key.s()),
                         "\"fields\" doesn't say what the code reads of table \"" + table.key.s() + "\"");
        }
    }
}

// Compares a value and everything in it with this shape. `path` is the place of the value in the document.
void Shape::check(const Value& value, const std::string& path, const Document& document, const Value& tables,
                  Mistakes& mistakes) const {
    auto addMistake = [&](const std::string& what) {
        mistakes.add(document.file, document.lines.at(path), path + " " + what);
    };
    if (fields_.empty()) {
        std::string_view type = type_;
        if (type.ends_with('?')) type.remove_suffix(1);
        if (!fits(value, type, tables)) addMistake("should be: " + std::string(type));
        return;
    }
    if (!value.size() && value.kind() != Value::Object) return addMistake("should have fields");
    auto checkField = [&](const std::string& name, const Value& field) {
        auto shape = fields_.find(name);
        if (shape == fields_.end()) shape = fields_.find("*");
        if (shape == fields_.end()) addMistake("has \"" + name + "\", which the code doesn't read");
        else shape->second.check(field, path + "." + name, document, tables, mistakes);
    };
    for (const Value::Field& field : value.fields()) checkField(field.key.s(), field.value);
    for (size_t i = 0; i < value.items().size(); ++i) checkField(std::to_string(i), value.items()[i]);
    for (const auto& [name, field] : fields_) {
        bool isMissing = name != "*" && field.isNeeded() && value[name].isNull();
        if (isMissing) addMistake("lacks \"" + name + "\"");
    }
}

// The values of a field in all of `values`. The name "*" stands for all items, and for all fields without a shape of
// their own.
std::vector<Value> Shape::valuesOfField(const std::vector<Value>& values, const std::string& name) const {
    std::vector<Value> found;
    for (const Value& value : values) {
        if (name != "*") {
            found.push_back(value[name]);
            continue;
        }
        for (const Value& item : value.items()) found.push_back(item);
        for (const Value::Field& entry : value.fields())
            if (!fields_.contains(entry.key.s())) found.push_back(entry.value);
    }
    return found;
}

void Shape::addUnplayed(const std::vector<Value>& values, const std::string& path,
                        std::vector<std::string>& found) const {
    std::set<std::string> differentValues;
    for (const Value& value : values) differentValues.insert(toJson(value));
    bool isAbsent = differentValues.empty() || (differentValues.size() == 1 && values[0].isNull());
    bool isAlwaysTheSame = fields_.empty() && differentValues.size() == 1 && values.size() > 1;
    if (isAbsent || isAlwaysTheSame) return found.push_back(path);
    for (const auto& [name, field] : fields_) field.addUnplayed(valuesOfField(values, name), path + "." + name, found);
}

// Whether a value has the type. An id fits the name of a table if the table has a row with this id.
bool Shape::fits(const Value& value, std::string_view type, const Value& tables) const {
    if (type.ends_with("[]")) {
        type.remove_suffix(2);
        auto isWrong = [&](const Value& item) { return !fits(item, type, tables); };
        return value.kind() == Value::List && !any(value.items(), isWrong);
    }
    if (type == "any") return true;
    if (type == "int") return value.kind() == Value::Number && value.d() == toInt(value.d());
    if (type == "number") return value.kind() == Value::Number;
    if (type == "text") return value.kind() == Value::Text;
    if (type == "bool") return value.kind() == Value::Bool;
    return !tables[type][value.s()].isNull();
}
