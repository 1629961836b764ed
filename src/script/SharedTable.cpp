#include "script/SharedTable.h"

#include "base/lists.h"
#include "base/value.h"
#include "script/arguments.h"

namespace {

// The callback of sharedTable(). It is empty for tables that scripts can only change for themselves.
using Changed = std::function<void()>;
ScriptValue shown(const Value& value, const Changed& changed);

// A list in a shared table. It calls `changed` after each change.
struct SharedList : ScriptList {
    explicit SharedList(Changed changed) : changed(std::move(changed)) {}
    ScriptValue get(const std::string& name) override {
        constexpr std::string_view changingFunctions[] = {"push",   "unshift", "pop",  "shift",
                                                          "splice", "reverse", "sort", "sortOn"};
        ScriptValue member = ScriptList::get(name);
        if (std::ranges::find(changingFunctions, name) == std::end(changingFunctions)) return member;
        return scriptFunction([member, changed = changed](const ScriptValue& receiver, ScriptArgs& args) {
            ScriptValue result = member.object()->call(receiver, args);
            changed();
            return result;
        });
    }
    void set(const std::string& name, const ScriptValue& value) override {
        ScriptList::set(name, value);
        changed();
    }

    const Changed changed;
};

// A table of the game, or a row of one. Each field is only converted when a script reads it. Fields that a script
// writes are stored in `own`, and the game sees them only if the table is shared.
struct ScriptTable : ScriptObject {
    explicit ScriptTable(Value fields, Changed changed = {}) : fields(std::move(fields)), changed(std::move(changed)) {}
    ScriptValue get(const std::string& name) override {
        if (ScriptValue* known = own.find(name)) return *known;
        const Value& field = fields[name];
        ScriptValue value = field.isNull() ? ScriptValue() : shown(field, changed);
        if (value.object()) own.set(name, value);
        return value;
    }
    void set(const std::string& name, const ScriptValue& value) override {
        if (changed) writeToGame(name, value);
        own.set(name, value);
    }
    // Returns whether there is a field with this name, even if it contains null.
    bool has(const std::string& name) override {
        return own.has(name) || std::ranges::find(fields.fields(), name, &Value::Field::name) != fields.fields().end();
    }
    std::vector<std::string> keys() override {
        std::vector<std::string> all;
        for (const Value::Field& field : fields.fields()) all.emplace_back(field.name());
        for (const std::string& name : own.keys())
            if (fields[name].isNull() && std::ranges::find(all, name) == all.end()) all.push_back(name);
        return all;
    }
    void release() override { own.release(); }

    // Writes a changed field for the game. An existing field is overwritten in the game's table. A new field is added
    // to `fields`, which may be a copy by then, and the game gets it when it calls updatedFields().
    void writeToGame(const std::string& name, const ScriptValue& value) {
        if (value.object() && value.object()->isFunction()) return;
        Value newValue = toValue(value);
        const Value& field = fields[name];
        if (field == newValue && !newValue.isNull()) return;
        if (contains(newValue, fields)) throw ScriptError("a value holds itself");
        if (!field.isNull()) return overwrite(field, std::move(newValue));
        fields.set(name, std::move(newValue));
        changed();
    }
    // Whether `object` is `value` itself or a part of it.
    static bool contains(const Value& value, const Value& object) {
        if (value.fields().size() && value.fields().data() == object.fields().data()) return true;
        return any(value.items(), [&](const Value& item) { return contains(item, object); }) ||
               any(value.fields(), [&](const Value::Field& field) { return contains(field.value, object); });
    }
    // Returns the table for the game, with all changes in the lists and tables that it contains.
    const Value& updatedFields() {
        if (isUpdating) return fields;  // the table contains itself
        isUpdating = true;
        for (const std::string& name : own.keys()) {
            ScriptValue part = own.get(name);
            try {
                if (part.object()) writeToGame(name, part);
            } catch (const std::runtime_error&) {
                // A script has changed the part so that it contains itself. The game keeps the previous value.
            }
        }
        isUpdating = false;
        return fields;
    }
    // Changes a value in place, so that all copies of the game's table share the change. The previous list, table or
    // text is never freed, because the caller may still be reading it.
    static void overwrite(const Value& field, Value newValue) {
        static std::vector<Value> previousValues;
        if (field.kind() > Value::Number) previousValues.push_back(field);
        const_cast<Value&>(field) = std::move(newValue);
    }

    Value fields;
    const Changed changed;
    bool isUpdating = false;
    ScriptMap own;  // the fields that scripts have written or that have been converted into objects
};

// Converts a value of the game for scripts.
ScriptValue shown(const Value& value, const Changed& changed) {
    switch (value.kind()) {
        case Value::Text: return value.s();
        case Value::Number: return value.d();
        case Value::Bool: return value.b();
        case Value::List: {
            auto list = changed ? std::make_shared<SharedList>(changed) : std::make_shared<ScriptList>();
            for (const Value& item : value.items()) list->items.push_back(shown(item, changed));
            return ScriptValue(std::move(list));
        }
        case Value::Object: return std::make_shared<ScriptTable>(value, changed);
        default: return nullptr;
    }
}

}  // namespace

Value toValue(const ScriptValue& value) {
    constexpr int maxDepth = 100;
    static int depth = 0;
    struct Deeper {
        Deeper() { ++depth; }
        ~Deeper() { --depth; }
    } deeper;
    if (depth > maxDepth) throw ScriptError("a value holds itself");
    countCopied(sizeof(Value));
    if (value.isText()) return value.text();
    if (value.isNumber()) return value.number();
    if (value.isFlag()) return value.truthy();
    ScriptObject* object = value.object();
    if (!object) return {};
    if (auto* table = dynamic_cast<ScriptTable*>(object); table && table->changed) return table->updatedFields();
    bool isList = dynamic_cast<ScriptList*>(object);
    Value made = isList ? Value::list() : Value::object();
    for (const std::string& key : object->keys()) {
        if (isList) made.push(toValue(object->get(key)));
        else made.set(key, toValue(object->get(key)));
    }
    return made;
}

ScriptValue fromValue(const Value& value) { return shown(value, nullptr); }
ScriptValue sharedTable(const Value& table, std::function<void()> changed) { return shown(table, changed); }
