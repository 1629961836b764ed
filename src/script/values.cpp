#include "base/Log.h"
#include "script/arguments.h"
#include "script/DY.h"
#include "script/Script.h"

// Expressions of a running script.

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

// Before a value, "+" joins as it always does: "5" becomes "51". Behind it, the old value counts as a number.
ScriptValue DY::increment(const GNode& node) {
    if (node[0].nodeType != GNodeType::IDENT) return 0;
    LValue target;
    path(node[0], &target);
    if (!target.scope.object()) return 0;  // there is nothing to count
    ScriptValue old = target.get();
    std::string_view word = node.word == "++" ? "+" : "-";
    if (node.nodeType == GNodeType::INCREMENT) {
        target.set(scriptOperator(word, old.number(), 1));
        return old.number();
    }
    ScriptValue now = scriptOperator(word, old, 1);
    target.set(now);
    return now.number();
}

ScriptValue DY::newClass(const GNode& node) {
    const std::string& name = node[0].word;
    ScriptArgs args;
    for (size_t i = 0; node.size() > 1 && i < node[1].size(); ++i) args.push_back(getValue(node[1][i]));
    if (ScriptValue known = findClass(name); known.object()) return known.object()->construct(args);
    if (Script::hasScript(name)) return ScriptValue(Script::New(name, std::move(args)));
    Log::warn("脚本类=" + name + "尚未定义");
    return nullptr;
}

// Its own, or one that it extends.
bool DY::isOwnClass(const std::string& name) const {
    auto* base = dynamic_cast<const DY*>(super_.get());
    return name == _classname() || (base && base->isOwnClass(name));
}

// What a name means, from the closest to the farthest: what holds it, or the thing itself.
ScriptValue DY::scopeOf(const std::string& name, bool& isItself) {
    isItself = false;
    if (frame_ && !frame_->vars->get(name).isNothing()) return ScriptValue(frame_->vars);
    if (!isOwnClass(name) && has(name)) return shared_from_this();  // a constructor's name means the class
    auto staticSide = [](const std::string& name) -> std::shared_ptr<DY> {
        auto known = Script::staticBranch.find(name);
        return known == Script::staticBranch.end() ? nullptr : known->second->instance;
    };
    if (auto own = staticSide(_classname()); own && own.get() != this && own->has(name)) return ScriptValue(own);
    isItself = true;
    if (auto api = tree_->API.find(name); api != tree_->API.end() && api->second.truthy()) return api->second;
    if (auto api = Script::globalAPI.find(name); api != Script::globalAPI.end() && api->second.truthy())
        return api->second;
    if (Script::hasScript(name))
        if (auto other = staticSide(name)) return ScriptValue(other);
    if (ScriptValue known = Script::getDef(name); known.object()) return known;
    if (std::isupper(static_cast<unsigned char>(name[0]))) tellMissed("nothing is called", name);
    isItself = false;
    return frame_ ? ScriptValue(frame_->vars) : ScriptValue();
}

// Walks along a.b[c].d(e). All indexes and arguments are calculated first, from left to right. With `end` it stops
// before the last step, which is what is written to.
ScriptValue DY::path(const GNode& node, LValue* end) {
    struct Step {
        std::string name;
        ScriptArgs args;
        bool isCall;
    };
    std::vector<Step> steps;
    for (size_t i = 1; i < node.size(); ++i) {
        bool isCall = node[i].nodeType == GNodeType::FunCall;
        bool isIndex = node[i].nodeType == GNodeType::Index;
        steps.push_back(
            {isIndex ? getValue(node[i][0]).text() : node[i].word, isCall ? values(node[i]) : ScriptArgs(), isCall});
    }
    if (end && !steps.empty() && steps.back().isCall) return {};  // nothing to write to

    const GNode& head = node[0];
    ScriptValue container, value;
    if (head.nodeType != GNodeType::VarID) {
        value = getValue(head);
    } else if (head.word == "this") {
        value = shared_from_this();
    } else if (head.word == "super") {
        if (steps.size() == 1 && steps[0].isCall) {
            if (!tree_->baseClass.empty()) super_ = makeBase(std::move(steps[0].args), nullptr);
            return {};
        }
        value = super_;
    } else {
        bool isItself = false;
        container = scopeOf(head.word, isItself);
        if (end && steps.empty() && isItself && frame_) container = ScriptValue(frame_->vars);
        if (end && steps.empty()) {
            *end = {container, head.word};
            return ScriptValue();
        }
        value = isItself ? container : container.get(head.word);
    }
    for (size_t i = 0; i < steps.size(); ++i) {
        Step& step = steps[i];
        bool isLost = value.isNothing() && !step.isCall;
        if (end && (isLost || i + 1 == steps.size())) {
            *end = {value, step.name};
            return ScriptValue();
        }
        if (isLost) return {};
        if (!step.isCall) {
            container = std::exchange(value, value.get(step.name));
        } else if (value.object() && value.object()->isFunction()) {
            value = value.object()->call(container, step.args);
        } else {
            std::string called = i ? steps[i - 1].name : head.word;
            Log::warn("executeError=" + _classname() + ">不存在此方法=" + called);
            return nullptr;
        }
    }
    return value;
}
