#include "base/Log.h"
#include "script/arguments.h"
#include "script/DY.h"
#include "script/Script.h"

// The part of DY that evaluates expressions.

ScriptArgs DY::values(const GNode& node) {
    ScriptArgs all;
    for (size_t i = 0; node.size() && i < node[0].size(); ++i) all.push_back(getValue(node[0][i]));
    return all;
}

ScriptValue DY::getValue(const GNode& node) {
    if (isTooDeep()) throw ScriptStopped("an expression is nested too deeply");
    switch (node.nodeType) {
        case GNodeType::IDENT: return path(node);
        case GNodeType::ConstID: return node.value;
        case GNodeType::VarID: return node.word;
        case GNodeType::MOP:
        case GNodeType::COP: {
            ScriptValue left = getValue(node[0]);
            return scriptOperator(node.word, left, getValue(node[1]));
        }
        case GNodeType::LOP: {
            ScriptValue left = getValue(node[0]);
            bool isOr = node.word == "||" || node.word == "or";
            return left.truthy() == isOr ? left : getValue(node[1]);
        }
        case GNodeType::LOPNot: return !getValue(node[0]).truthy();
        case GNodeType::Nagtive: return -getValue(node[0]).number();
        case GNodeType::INCREMENT:
        case GNodeType::PREINCREMENT: return increment(node);
        case GNodeType::newArray: return std::make_shared<ScriptList>(values(node));
        case GNodeType::newObject: {
            auto made = std::make_shared<ScriptMap>();
            for (size_t i = 0; i + 1 < node.size(); i += 2) made->set(node[i].word, getValue(node[i + 1]));
            return ScriptValue(std::move(made));
        }
        case GNodeType::newClass: return newClass(node);
        case GNodeType::threeStm: return getValue(node[getValue(node[0]).truthy() ? 1 : 2]);
        default: return {};
    }
}

// Calculates "++" and "--". If the variable holds a text, x++ converts it into a number first, but ++x appends: "5"
// becomes "51", as with x + 1.
ScriptValue DY::increment(const GNode& node) {
    if (node[0].nodeType != GNodeType::IDENT) return 0;
    LValue target;
    path(node[0], &target);
    if (!target.scope.object()) return 0;  // there is no such variable
    ScriptValue oldValue = target.get();
    std::string_view sign = node.word == "++" ? "+" : "-";
    if (node.nodeType == GNodeType::INCREMENT) {
        target.set(scriptOperator(sign, oldValue.number(), 1));
        return oldValue.number();
    }
    ScriptValue newValue = scriptOperator(sign, oldValue, 1);
    target.set(newValue);
    return newValue.number();
}

// Runs `new NAME(...)`. The result is null if there is no class of this name.
ScriptValue DY::newClass(const GNode& node) {
    const std::string& name = node[0].word;
    ScriptArgs args;
    for (size_t i = 0; node.size() > 1 && i < node[1].size(); ++i) args.push_back(getValue(node[1][i]));
    if (ScriptValue known = findClass(name); known.object()) return known.object()->construct(args);
    if (Script::hasScript(name)) return ScriptValue(Script::New(name, std::move(args)));
    Log::warn("脚本类=" + name + "尚未定义");
    return nullptr;
}

// Whether this is the name of the instance's class or of a script's class that it extends.
bool DY::isOwnClass(const std::string& name) const {
    auto* base = dynamic_cast<const DY*>(super_.get());
    return name == _classname() || (base && base->isOwnClass(name));
}

// Returns the object that holds the static members of a script's class. Null if the class isn't loaded.
static std::shared_ptr<DY> staticMembersOf(const std::string& className) {
    auto known = Script::staticBranch.find(className);
    return known == Script::staticBranch.end() ? nullptr : known->second->instance;
}

// Finds what `name` means: a local variable, a member of this instance, a static member of its class, and otherwise a
// global function or a class. Variables and members are returned as the object that has them, and `isValue` is false. A
// function or class is returned itself, and `isValue` is true. An unknown name counts as a local variable.
ScriptValue DY::scopeOf(const std::string& name, bool& isValue) {
    isValue = false;
    if (frame_ && !frame_->vars->get(name).isNothing()) return ScriptValue(frame_->vars);
    if (!isOwnClass(name) && has(name)) return shared_from_this();  // a constructor's name means the class
    auto own = staticMembersOf(_classname());
    if (own && own.get() != this && own->has(name)) return ScriptValue(own);

    isValue = true;
    auto imported = tree_->API.find(name);
    if (imported != tree_->API.end() && imported->second.truthy()) return imported->second;
    auto global = Script::globalAPI.find(name);
    if (global != Script::globalAPI.end() && global->second.truthy()) return global->second;
    if (Script::hasScript(name))
        if (auto script = staticMembersOf(name)) return ScriptValue(script);
    if (ScriptValue compiled = Script::getDef(name); compiled.object()) return compiled;

    isValue = false;
    bool looksLikeClass = std::isupper(static_cast<unsigned char>(name[0]));
    if (looksLikeClass) logUnknown("nothing is called", name);
    return frame_ ? ScriptValue(frame_->vars) : ScriptValue();
}

// Evaluates the indexes and arguments in a chain, from left to right.
std::vector<DY::Step> DY::stepsOf(const GNode& node) {
    std::vector<Step> steps;
    for (size_t i = 1; i < node.size(); ++i) {
        const GNode& part = node[i];
        if (part.nodeType == GNodeType::FunCall) steps.push_back({part.word, values(part), true});
        else if (part.nodeType == GNodeType::Index) steps.push_back({getValue(part[0]).text(), {}, false});
        else steps.push_back({part.word, {}, false});
    }
    return steps;
}

// Evaluates a chain such as a.b[c].d(e). With `target` the last member isn't read. Instead `target` is set to this
// member, so that the caller can write to it. It stays empty if the chain ends with a call.
ScriptValue DY::path(const GNode& node, LValue* target) {
    std::vector<Step> steps = stepsOf(node);
    if (target && !steps.empty() && steps.back().isCall) return {};

    const GNode& head = node[0];
    if (head.nodeType != GNodeType::VarID) return follow(steps, getValue(head), {}, head.word, target);
    if (head.word == "this") return follow(steps, shared_from_this(), {}, head.word, target);
    if (head.word == "super") {
        bool isConstructorCall = steps.size() == 1 && steps[0].isCall;
        if (!isConstructorCall) return follow(steps, super_, {}, head.word, target);
        if (!tree_->baseClass.empty()) super_ = makeBase(std::move(steps[0].args), nullptr);
        return {};
    }

    bool isValue = false;
    ScriptValue container = scopeOf(head.word, isValue);
    if (target && steps.empty()) {
        // Scripts can't replace a global function or a class. A local variable of this name is written instead.
        if (isValue && frame_) container = ScriptValue(frame_->vars);
        *target = {container, head.word};
        return {};
    }
    ScriptValue value = isValue ? container : container.get(head.word);
    return follow(steps, std::move(value), std::move(container), head.word, target);
}

// Follows the steps of a chain from `value` on. `container` is the object that has `value` as a member, and `called`
// its name for the log. `target` is the same as in path().
ScriptValue DY::follow(std::vector<Step>& steps, ScriptValue value, ScriptValue container, std::string_view called,
                       LValue* target) {
    for (Step& step : steps) {
        if (step.isCall) {
            bool isFunction = value.object() && value.object()->isFunction();
            if (!isFunction) {
                Log::warn("executeError=" + _classname() + ">不存在此方法=" + std::string(called));
                return nullptr;
            }
            value = value.object()->call(container, step.args);
        } else {
            bool isLast = &step == &steps.back();
            if (target && (isLast || value.isNothing())) {
                *target = {value, step.name};
                return {};
            }
            if (value.isNothing()) return {};
            container = std::exchange(value, value.get(step.name));
        }
        called = step.name;
    }
    return value;
}
