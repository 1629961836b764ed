#include "script/SharedTable.h"

#include "base/lists.h"
#include "base/value.h"
#include "script/arguments.h"

namespace {

using Changed = std::function<void()>;  // empty for what is a script's own
ScriptValue shown(const Value& value, const Changed& changed);

struct SharedList : ScriptList {
    explicit SharedList(Changed changed) : changed(std::move(changed)) {}
    ScriptValue get(const std::string& name) override {
        constexpr std::string_view changing[] = {"push",   "unshift", "pop",  "shift",
                                                 "splice", "reverse", "sort", "sortOn"};
        ScriptValue member = ScriptList::get(name);
        if (std::ranges::find(changing, name) == std::end(changing)) return member;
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

// A table of the game or a row of one, read where it stands. What a script writes there stays its own, unless it is
// shared.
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
        if (changed) settle(name, value);
        own.set(name, value);
    }
    bool has(const std::string& name) override {  // it may hold null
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

    // What stood there already, the game has at once; for the rest it asks settled().
    void settle(const std::string& name, const ScriptValue& value) {
        if (value.object() && value.object()->isFunction()) return;
        Value now = toValue(value);
        const Value& there = fields[name];
        if (there == now && !now.isNull()) return;
        if (holds(now, fields)) throw ScriptError("a value holds itself");
        if (!there.isNull()) return overwrite(there, std::move(now));
        fields.set(name, std::move(now));  // copies them only when the game has them as well
        changed();
    }
    static bool holds(const Value& value, const Value& object) {
        if (value.fields().size() && value.fields().data() == object.fields().data()) return true;
        return any(value.items(), [&](const Value& item) { return holds(item, object); }) ||
               any(value.fields(), [&](const Value::Field& field) { return holds(field.value, object); });
    }
    // As the game is to have it, with all that has changed in its parts.
    const Value& settled() {
        if (std::exchange(isSettling, true)) return fields;  // one of its parts holds it
        for (const std::string& name : own.keys()) {
            ScriptValue part = own.get(name);
            try {
                if (part.object()) settle(name, part);
            } catch (const std::runtime_error&) {  // by now it holds itself: the game keeps what it had
            }
        }
        isSettling = false;
        return fields;
    }
    // In place, so that all who hold the table have it. Whoever is at what stood there may go on reading that.
    static void overwrite(const Value& there, Value now) {
        static std::vector<Value> earlier;
        if (there.kind() > Value::Number) earlier.push_back(there);
        const_cast<Value&>(there) = std::move(now);
    }

    Value fields;
    const Changed changed;
    bool isSettling = false;
    ScriptMap own;
};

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
    static int depth = 0;
    struct Deeper {
        Deeper() { ++depth; }
        ~Deeper() { --depth; }
    } deeper;
    if (depth > 100) throw ScriptError("a value holds itself");
    countCopied(sizeof(Value));
    if (value.isText()) return value.text();
    if (value.isNumber()) return value.number();
    if (value.isFlag()) return value.truthy();
    ScriptObject* object = value.object();
    if (!object) return {};
    if (auto* table = dynamic_cast<ScriptTable*>(object); table && table->changed) return table->settled();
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
