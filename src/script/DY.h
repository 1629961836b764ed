#pragma once
#include "base/owner.h"
#include "script/GenTree.h"

// Holds the instance of a script's class that extends no compiled class. Code that asks for an object by the name of
// its class gets an Owner, and a script's instance isn't one.
struct ScriptOwner : Owner {
    explicit ScriptOwner(std::shared_ptr<ScriptObject> script) : script(std::move(script)) {}
    const std::shared_ptr<ScriptObject> script;
};

// An instance of a script's class. It runs the methods of the class by walking their syntax trees. Members that the
// class doesn't define are looked up in the base object, which is an object of the game or an instance of another
// script's class.
class DY : public ScriptObject {
public:
    // Creates an instance and runs its constructor with `args`. If `offered` is an instance of the base class, it
    // becomes the base object. Otherwise a new base object is created.
    static std::shared_ptr<DY> make(std::shared_ptr<GenTree> tree, ScriptArgs args = {},
                                    std::shared_ptr<ScriptObject> offered = nullptr);

    // Calls the method `name`. If there is none, calls the getter of this name, or with arguments the setter.
    ScriptValue call(const std::string& name, ScriptArgs args = {});
    // Runs statements that belong to no method, and returns the value of the `return` statement among them. Without one
    // the result is undefined.
    ScriptValue run(const GNode& statements);

    const std::shared_ptr<ScriptObject>& base() const { return super_; }
    const std::string& _classname() const { return tree_->name; }
    // The class and the name of the script method that is running now. Both are empty while no script runs. `method` is
    // also empty in a constructor and outside of methods.
    struct Place {
        std::string owner, method;
    };
    static Place place();
    // Returns a method as a function value. Each call returns the same object, so that a script that has added the
    // method as a listener can remove it again.
    ScriptValue getAFunc(const std::string& name);

    using ScriptObject::call;
    ScriptValue get(const std::string& name) override;
    void set(const std::string& name, const ScriptValue& value) override;
    bool has(const std::string& name) override;
    std::string text() override { return _classname(); }
    bool isInstance(const ScriptValue& value) override;
    std::shared_ptr<Owner> handOver() override;
    std::shared_ptr<Owner> behind() override { return super_ ? super_->behind() : nullptr; }
    // Whether the script's class, or a script's class that it extends, has a method or setter of this name.
    bool defines(const std::string& method) const;
    // Whether this instance isn't running, and only one other object, its base object, still refers to it. References
    // from its own method values don't count.
    bool isUnused() const;
    void release() override {
        object_.release();
        super_.reset();
    }

private:
    // Says how a script goes on after a statement: with the next statement, or by leaving the loop, the present pass of
    // the loop or the function. `Next` is 0, so that any other value can be tested as true.
    enum Flow : uint8_t { Next, Break, Continue, Return };
    // The state of a running call.
    struct Frame {
        const std::shared_ptr<ScriptMap> vars = std::make_shared<ScriptMap>();
        ScriptValue returned = {};
        std::string_view method = {};
    };
    class Running;
    // A part of a chain such as a.b[c].d(e) behind its first part: a member, an index or a call.
    struct Step {
        std::string name;  // the member's name or the index as a text, empty for a call
        ScriptArgs args;
        bool isCall;
    };
    // The target of an assignment: the member `key` of the object `scope`.
    struct LValue {
        ScriptValue scope;
        std::string key;
        ScriptValue get() const { return scope.get(key); }
        void set(const ScriptValue& value) const { scope.object()->set(key, value); }
    };

    explicit DY(std::shared_ptr<GenTree> tree) : tree_(std::move(tree)) {}
    void construct(ScriptArgs args, const std::shared_ptr<ScriptObject>& offered);
    std::shared_ptr<ScriptObject> makeBase(ScriptArgs args, const std::shared_ptr<ScriptObject>& offered);
    ScriptValue invoke(const GNode& function, ScriptArgs& args);

    Flow executeST(const GNode& node);
    Flow block(const GNode& node, size_t from = 0);
    Flow assign(const GNode& node);
    Flow choose(const GNode& node);
    Flow switchCase(const GNode& node);
    Flow loop(const GNode& node);
    Flow forEach(const GNode& node);
    Flow tryCatch(const GNode& node);

    ScriptValue getValue(const GNode& node);
    // Evaluates a list of arguments or items. `node` has it as its only child, or no child if the list is empty.
    ScriptArgs values(const GNode& node);
    ScriptValue increment(const GNode& node);
    ScriptValue newClass(const GNode& node);
    ScriptValue path(const GNode& node, LValue* target = nullptr);
    std::vector<Step> stepsOf(const GNode& node);
    ScriptValue follow(std::vector<Step>& steps, ScriptValue value, ScriptValue container, std::string_view called,
                       LValue* target);
    ScriptValue scopeOf(const std::string& name, bool& isValue);
    bool isOwnClass(const std::string& name) const;
    ScriptValue findClass(const std::string& name) const;

    const std::shared_ptr<GenTree> tree_;
    ScriptMap object_;  // the fields of this instance
    std::shared_ptr<ScriptObject> super_;
    std::map<std::string, std::weak_ptr<ScriptObject>> functions_;  // the results of getAFunc() that are still in use
    Frame* frame_ = nullptr;                                        // the innermost running call, null between calls
};
