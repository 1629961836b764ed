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
    Value all = Value::object();
    for (const auto& [name, field] : fields_) all.set(name, field.toValue());
    return all;
}

bool Shape::isNeeded() const {
    if (fields_.empty()) return !type_.ends_with('?');
    return any(fields_, [](const auto& field) { return field.first != "*" && field.second.isNeeded(); });
}

void Shape::checkTables(const Document& document, const Value& tables, Mistakes& mistakes) const {
    for (const Value::Field& table : document.value.fields()) {
        auto known = fields_.find(table.name());
        if (known != fields_.end()) known->second.check(table.value, known->first, document, tables, mistakes);
        else if (table.name() != "fields")
            mistakes.add(document.file, document.lines.at(table.key.s()),
                         "\"fields\" doesn't say what the code reads of table \"" + table.key.s() + "\"");
    }
}

void Shape::check(const Value& value, const std::string& path, const Document& document, const Value& tables,
                  Mistakes& mistakes) const {
    auto wrong = [&](const std::string& what) {
        mistakes.add(document.file, document.lines.at(path), path + " " + what);
    };
    if (fields_.empty()) {
        std::string_view type = type_;
        if (type.ends_with('?')) type.remove_suffix(1);
        if (!fits(value, type, tables)) wrong("should be: " + std::string(type));
        return;
    }
    if (!value.size() && value.kind() != Value::Object) return wrong("should have fields");
    auto checkField = [&](const std::string& name, const Value& field) {
        auto known = fields_.find(name);
        if (known == fields_.end()) known = fields_.find("*");
        if (known == fields_.end()) wrong("has \"" + name + "\", which the code doesn't read");
        else known->second.check(field, path + "." + name, document, tables, mistakes);
    };
    for (const Value::Field& field : value.fields()) checkField(field.key.s(), field.value);
    for (size_t i = 0; i < value.items().size(); ++i) checkField(std::to_string(i), value.items()[i]);
    for (const auto& [name, field] : fields_)
        if (name != "*" && field.isNeeded() && value[name].isNull()) wrong("lacks \"" + name + "\"");
}

void Shape::addUnplayed(const std::vector<Value>& values, const std::string& path,
                        std::vector<std::string>& found) const {
    std::set<std::string> kinds;
    for (const Value& value : values) kinds.insert(toJson(value));
    bool isAbsent = kinds.empty() || (kinds.size() == 1 && values[0].isNull());
    if (isAbsent || (fields_.empty() && kinds.size() == 1 && values.size() > 1)) return found.push_back(path);
    for (const auto& [name, field] : fields_) {
        std::vector<Value> inner;
        for (const Value& value : values) {
            if (name != "*") inner.push_back(value[name]);
            else
                for (const Value& item : value.items()) inner.push_back(item);
            for (const Value::Field& entry : value.fields())
                if (name == "*" && !fields_.contains(entry.key.s())) inner.push_back(entry.value);
        }
        field.addUnplayed(inner, path + "." + name, found);
    }
}

bool Shape::fits(const Value& value, std::string_view type, const Value& tables) const {
    if (type.ends_with("[]")) {
        type.remove_suffix(2);
        return value.kind() == Value::List &&
               !any(value.items(), [&](const Value& item) { return !fits(item, type, tables); });
    }
    if (type == "any") return true;
    if (type == "int") return value.kind() == Value::Number && value.d() == toInt(value.d());
    if (type == "number") return value.kind() == Value::Number;
    if (type == "text") return value.kind() == Value::Text;
    if (type == "bool") return value.kind() == Value::Bool;
    return !tables[type][value.s()].isNull();
}
