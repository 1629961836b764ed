#pragma once
#include "base/owner.h"
#include "script/GenTree.h"

// Keeps a script that has no compiled object, for whoever asked for one by name.
struct Lone : Owner {
    explicit Lone(std::shared_ptr<ScriptObject> script) : script(std::move(script)) {}
    const std::shared_ptr<ScriptObject> script;
};

// An instance of a script's class. It runs the class's methods by walking their trees. What the class doesn't define
// is looked for in its base object, which is compiled or an instance of another script.
class DY : public ScriptObject {
public:
    // `offered` becomes the base object when it fits.
    static std::shared_ptr<DY> make(std::shared_ptr<GenTree> tree, ScriptArgs args = {},
                                    std::shared_ptr<ScriptObject> offered = nullptr);

    // A method, getter or setter.
    ScriptValue call(const std::string& name, ScriptArgs args = {});
    // Statements that stand outside of any method; the value of a `return` among them.
    ScriptValue run(const GNode& statements);

    const std::shared_ptr<ScriptObject>& base() const { return super_; }
    const std::string& _classname() const { return tree_->name; }
    // Whose method runs just now, for the log. Outside of methods, and in a constructor, it has no name.
    struct Place {
        std::string owner, method;
    };
    static Place place();
    // A method as a value. It is the same one each time, so that whoever listens with it can stop listening.
    ScriptValue getAFunc(const std::string& name);

    using ScriptObject::call;
    ScriptValue get(const std::string& name) override;
    void set(const std::string& name, const ScriptValue& value) override;
    bool has(const std::string& name) override;
    std::string text() override { return _classname(); }
    bool isInstance(const ScriptValue& value) override;
    std::shared_ptr<Owner> handOver() override;
    std::shared_ptr<Owner> behind() override { return super_ ? super_->behind() : nullptr; }
    // Whether a script says what this method or setter does, here or in a base class.
    bool defines(const std::string& method) const;
    // Nobody has it but the object that it goes on from, and its own methods.
    bool isUnused() const;
    void release() override {
        object_.release();
        super_.reset();
    }

private:
    // What a statement leads to.
    enum Flow : uint8_t { Next, Break, Continue, Return };
    struct Frame {
        const std::shared_ptr<ScriptMap> vars = std::make_shared<ScriptMap>();
        ScriptValue returned = {};
        std::string_view method = {};
    };
    class Running;
    // Where a path ends, for who writes there.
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
    ScriptArgs values(const GNode& node);  // of the expressions in its one child, if there is one
    ScriptValue increment(const GNode& node);
    ScriptValue newClass(const GNode& node);
    ScriptValue path(const GNode& node, LValue* end = nullptr);
    ScriptValue scopeOf(const std::string& name, bool& isItself);
    bool isOwnClass(const std::string& name) const;
    ScriptValue findClass(const std::string& name) const;

    const std::shared_ptr<GenTree> tree_;
    ScriptMap object_;  // the fields
    std::shared_ptr<ScriptObject> super_;
    std::map<std::string, std::weak_ptr<ScriptObject>> functions_;
    Frame* frame_ = nullptr;  // of the running call
};
