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

// An error that a script has made. Scripts can catch it.
struct ScriptError : std::runtime_error {
    using std::runtime_error::runtime_error;
};
// Ends a script that runs too long or uses too much memory. Scripts can't catch it.
struct ScriptStopped : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A text value. All copies of a ScriptValue share it. It counts towards the memory that scripts may use.
struct ScriptText {
    explicit ScriptText(std::string given);
    ~ScriptText();
    const std::string letters;
};

// A value in a script: undefined, null, a boolean, a number, a text or an object.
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
    // Whether the value is undefined or null.
    bool isNothing() const { return isUndefined() || std::holds_alternative<std::nullptr_t>(value_); }
    bool isText() const { return letters(); }
    bool isNumber() const { return std::holds_alternative<double>(value_); }
    bool isFlag() const { return std::holds_alternative<bool>(value_); }
    // Null if the value isn't an object.
    ScriptObject* object() const;
    // Throws an exception if the value isn't an object.
    const std::shared_ptr<ScriptObject>& shared() const { return std::get<std::shared_ptr<ScriptObject>>(value_); }

    // The following functions convert the value to another type, by the rules of the scripts' language.
    bool truthy() const;
    double number() const;
    int32_t whole() const;  // the integer that the bit operators calculate with
    std::string text() const;
    // The text without a copy of it. Null if the value isn't a text.
    const std::string* letters() const;
    // Appends text() to `text`.
    void addTo(std::string& text) const;
    const char* kind() const;  // "undefined", "boolean", "number", "string", "function" or "object"

    // Returns the member `name`, which texts and numbers have too. Undefined if there is none.
    ScriptValue get(const std::string& name) const;

    bool looselyEquals(const ScriptValue& other) const;

private:
    using Text = std::shared_ptr<const ScriptText>;
    std::variant<Undefined, std::nullptr_t, bool, double, Text, std::shared_ptr<ScriptObject>> value_;
};

// Base class of everything that scripts can use as an object: lists, functions, classes, instances of scripts' classes,
// and objects of the game. A derived class overrides the functions that make sense for it.
class ScriptObject : public std::enable_shared_from_this<ScriptObject> {
public:
    ScriptObject();
    ScriptObject(const ScriptObject&) = delete;
    ScriptObject& operator=(const ScriptObject&) = delete;
    virtual ~ScriptObject();

    // Makes all objects release their references to other objects. Objects of scripts can refer to each other in a
    // cycle, and would otherwise never be freed.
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

    // Returns the object of the game that this object stands for, and gives up the ownership of it: from now on the
    // game decides how long both live. Null if there is no such object.
    virtual std::shared_ptr<Owner> handOver() { return nullptr; }
    // Returns the object of the game that this object stands for, or that this method belongs to. Null if there is
    // none.
    virtual std::shared_ptr<Owner> behind() { return nullptr; }

    // An estimate of the memory that this object uses, in bytes.
    virtual size_t memory() const { return memory_; }

protected:
    // Counts memory that the object uses in addition to its own size, such as the names of its members.
    void addMemory(size_t bytes);
    // Empties the list. The values are freed in a loop and not recursively, because a long chain of objects would
    // overflow the stack.
    static void freeValues(ScriptArgs& values);

private:
    size_t memory_;
};

struct ScriptList : ScriptObject {
    explicit ScriptList(ScriptArgs items = {}) : items(std::move(items)) {}
    ~ScriptList() override { freeValues(items); }
    ScriptValue get(const std::string& name) override;
    void set(const std::string& name, const ScriptValue& value) override;
    bool has(const std::string& name) override;
    std::vector<std::string> keys() override;
    std::string text() override { return join(","); }
    void release() override { freeValues(items); }
    size_t memory() const override { return ScriptObject::memory() + items.capacity() * sizeof(ScriptValue); }
    std::string join(const std::string& between);

    ScriptArgs items;
};

// An object with named members, which keep the order in which they were added.
struct ScriptMap : ScriptObject {
    ~ScriptMap() override { freeValues(members_); }
    ScriptValue get(const std::string& name) override;
    void set(const std::string& name, const ScriptValue& value) override;
    bool has(const std::string& name) override { return find(name) != nullptr; }
    std::vector<std::string> keys() override { return names_; }
    void release() override {
        freeValues(members_);
        names_.clear();
        places_.clear();
    }
    ScriptValue* find(const std::string& name);

private:
    std::vector<std::string> names_;
    ScriptArgs members_;
    std::unordered_map<std::string, size_t> places_;
};

// A C++ function that scripts can call. F has the parameters (const ScriptValue& receiver, ScriptArgs& args), where
// `receiver` is the object on which a script calls the function.
template <class F> struct ScriptNative : ScriptObject {
    explicit ScriptNative(F f) : f(std::move(f)) {}
    bool isFunction() const override { return true; }
    ScriptValue call(const ScriptValue& receiver, ScriptArgs& args) override { return f(receiver, args); }
    std::string text() override { return "function"; }
    F f;
};
template <class F> ScriptValue scriptFunction(F f) { return std::make_shared<ScriptNative<F>>(std::move(f)); }

// Converts a value into plain data and back. An object becomes a table of the members that its keys() return.
Value toValue(const ScriptValue& value);
ScriptValue fromValue(const Value& value);

// Whether so much of the stack is used that a recursive function must stop with an error. All functions that recurse
// while they parse or run a script check this.
bool isTooDeep();

// Calculates a binary operator, such as "+" or "is". The operators "&&" and "||" aren't calculated here.
ScriptValue scriptOperator(std::string_view word, const ScriptValue& left, const ScriptValue& right);
