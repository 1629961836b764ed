#pragma once
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

class Owner;
class Value;
class ScriptObject;
class ScriptValue;
using ScriptArgs = std::vector<ScriptValue>;

// A mistake of a script. A script may catch it.
struct ScriptError : std::runtime_error {
    using std::runtime_error::runtime_error;
};
// A script that would never end, or eat all memory. It can't catch this.
struct ScriptStopped : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A text as scripts keep it, once for all copies of a value. It counts by its length as long as it lives.
struct ScriptText {
    explicit ScriptText(std::string given);
    ~ScriptText();
    const std::string letters;
};

// What scripts calculate with: undefined, null, a flag, a number, a text, or anything that has members.
class ScriptValue {
public:
    struct Undefined {
        bool operator==(const Undefined&) const = default;
    };

    ScriptValue() = default;
    ScriptValue(std::nullptr_t) : value_(nullptr) {}
    ScriptValue(bool on) : value_(on) {}
    ScriptValue(double number) : value_(number) {}
    ScriptValue(int number) : value_(static_cast<double>(number)) {}
    ScriptValue(std::string text) : value_(std::make_shared<const ScriptText>(std::move(text))) {}
    ScriptValue(const char* text) : ScriptValue(std::string(text)) {}
    ScriptValue(std::shared_ptr<ScriptObject> object);
    template <class T>
    requires std::is_base_of_v<ScriptObject, T> ScriptValue(std::shared_ptr<T> object)
        : ScriptValue(std::shared_ptr<ScriptObject>(std::move(object))) {}

    bool isUndefined() const { return std::holds_alternative<Undefined>(value_); }
    bool isNothing() const { return isUndefined() || std::holds_alternative<std::nullptr_t>(value_); }
    bool isText() const { return letters(); }
    bool isNumber() const { return std::holds_alternative<double>(value_); }
    bool isFlag() const { return std::holds_alternative<bool>(value_); }
    ScriptObject* object() const;
    const std::shared_ptr<ScriptObject>& shared() const { return std::get<std::shared_ptr<ScriptObject>>(value_); }

    bool truthy() const;
    double number() const;
    int32_t whole() const;  // of 32 bits, as the bit operators need it
    std::string text() const;
    const std::string* letters() const;  // of a text, where they stand
    void addTo(std::string& text) const;
    const char* kind() const;  // "undefined", "boolean", "number", "string", "function" or "object"

    // Members of all kinds of values; undefined where there is none.
    ScriptValue get(const std::string& name) const;

    bool looselyEquals(const ScriptValue& other) const;

private:
    using Text = std::shared_ptr<const ScriptText>;
    std::variant<Undefined, std::nullptr_t, bool, double, Text, std::shared_ptr<ScriptObject>> value_;
};

// The whole of what compiled code has to offer to be used by scripts. A class of ours takes the members that it wants
// to show; lists, functions, classes and the instances of scripts are made of the same.
class ScriptObject : public std::enable_shared_from_this<ScriptObject> {
public:
    ScriptObject();
    ScriptObject(const ScriptObject&) = delete;
    ScriptObject& operator=(const ScriptObject&) = delete;
    virtual ~ScriptObject();

    // Scripts may tie their objects into circles, which nobody would ever free: this makes all let go of each other.
    static void releaseAll();
    virtual void release() {}

    virtual ScriptValue get(const std::string&) { return {}; }
    virtual void set(const std::string& name, const ScriptValue&);
    virtual bool has(const std::string&) { return false; }
    virtual std::vector<std::string> keys() { return {}; }
    virtual std::string text() { return "[object]"; }

    // Functions.
    virtual bool isFunction() const { return false; }
    virtual ScriptValue call(const ScriptValue& receiver, ScriptArgs& args);

    // Classes.
    virtual ScriptValue construct(ScriptArgs& args);
    virtual bool isInstance(const ScriptValue&) { return false; }

    // The compiled object behind this one, for whoever asked for it by name. It owns the script from now on.
    virtual std::shared_ptr<Owner> handOver() { return nullptr; }
    // The same without a change of owners; of a method the object that it belongs to.
    virtual std::shared_ptr<Owner> behind() { return nullptr; }

    // So many bytes, for whoever counts what scripts hold.
    virtual size_t room() const { return room_; }

protected:
    // For what it keeps beside itself, such as names.
    void takeRoom(size_t bytes);
    // Frees them one after the other, however long a chain they form.
    static void letGo(ScriptArgs& values);

private:
    size_t room_;
};

struct ScriptList : ScriptObject {
    explicit ScriptList(ScriptArgs items = {}) : items(std::move(items)) {}
    ~ScriptList() override { letGo(items); }
    ScriptValue get(const std::string& name) override;
    void set(const std::string& name, const ScriptValue& value) override;
    bool has(const std::string& name) override;
    std::vector<std::string> keys() override;
    std::string text() override { return join(","); }
    void release() override { letGo(items); }
    size_t room() const override { return ScriptObject::room() + items.capacity() * sizeof(ScriptValue); }
    std::string join(const std::string& between);

    ScriptArgs items;
};

// Named values in the order of their making.
struct ScriptMap : ScriptObject {
    ~ScriptMap() override { letGo(members_); }
    ScriptValue get(const std::string& name) override;
    void set(const std::string& name, const ScriptValue& value) override;
    bool has(const std::string& name) override { return find(name) != nullptr; }
    std::vector<std::string> keys() override { return names_; }
    void release() override {
        letGo(members_);
        names_.clear();
        places_.clear();
    }
    ScriptValue* find(const std::string& name);

private:
    std::vector<std::string> names_;
    ScriptArgs members_;
    std::unordered_map<std::string, size_t> places_;
};

// F takes (const ScriptValue& receiver, ScriptArgs& args).
template <class F> struct ScriptNative : ScriptObject {
    explicit ScriptNative(F f) : f(std::move(f)) {}
    bool isFunction() const override { return true; }
    ScriptValue call(const ScriptValue& receiver, ScriptArgs& args) override { return f(receiver, args); }
    std::string text() override { return "function"; }
    F f;
};
template <class F> ScriptValue scriptFunction(F f) { return std::make_shared<ScriptNative<F>>(std::move(f)); }

// The same as plain data: of objects what their keys() name.
Value toValue(const ScriptValue& value);
ScriptValue fromValue(const Value& value);

// The stack has an end: whatever goes deeper with each step of a script, or of reading one, asks before it does.
bool isTooDeep();

// Binary operators but "&&" and "||", by their word.
ScriptValue scriptOperator(std::string_view word, const ScriptValue& left, const ScriptValue& right);
