#include "script/DY.h"

#include "base/Log.h"
#include "base/owner.h"
#include "base/text.h"
#include "script/arguments.h"
#include "script/Script.h"

namespace {

constexpr int maxStatements = 5'000'000;
constexpr size_t maxCopiedBytes = 512u << 20;

// The state of the run that the game has started by calling a script. It includes all that this script calls.
int statementCount;
int callDepth;
int64_t deadline;         // on the clock below
const GNode* entryPoint;  // the function or the statements that the game has called

// Every eighth statement reads this clock, so it is a coarse one, which is ten times as fast as an exact one.
int64_t coarseMilliseconds() {
    timespec now{};
    clock_gettime(CLOCK_MONOTONIC_COARSE, &now);
    return int64_t{now.tv_sec} * 1000 + now.tv_nsec / 1'000'000;
}

void executeError(const std::string& text) { Log::warn("executeError=" + text); }

// The value of a variable of this type that is declared without one.
ScriptValue startValue(const std::string& type) {
    if (type == "int" || type == "uint") return 0;
    if (type == "Number") return NAN;
    if (type == "Boolean") return false;
    return nullptr;
}

// A method of a script's instance as a function value.
struct BoundMethod : ScriptObject {
    BoundMethod(std::shared_ptr<DY> self, std::string name) : self(std::move(self)), name(std::move(name)) {}
    bool isFunction() const override { return true; }
    ScriptValue call(const ScriptValue&, ScriptArgs& args) override { return self->call(name, args); }
    std::shared_ptr<Owner> behind() override { return self->behind(); }
    std::string text() override { return "function"; }
    const std::shared_ptr<DY> self;
    const std::string name;
};

std::string lastPart(const std::string& name) { return name.substr(name.rfind('.') + 1); }

}  // namespace

void stopScript(const std::string& why) {
    // The game may catch the exception and return to the script. Then the next statement ends the script again.
    statementCount = maxStatements;
    throw ScriptStopped(why + ", and what was called isn't called again");
}

// Exists while an instance runs code. The first one starts the limits for the run, and each destructor restores the
// instance's previous frame.
class DY::Running {
public:
    Running(DY& self, Frame* frame, const GNode* code) : self_(self), before_(self.frame_), outer_(innermost) {
        if (isTooDeep()) throw ScriptStopped("a script calls itself without end");
        self.frame_ = frame;
        innermost = this;
        if (callDepth == 0) {
            statementCount = 0;
            copyBytesLeft = maxCopiedBytes;
            deadline = coarseMilliseconds() + maxRunMilliseconds;
            entryPoint = nullptr;
        }
        ++callDepth;
        if (!entryPoint) entryPoint = code;
    }
    ~Running() {
        self_.frame_ = before_;
        innermost = outer_;
        --callDepth;
        if (callDepth > 0) return;
        copyBytesLeft = SIZE_MAX;
        bool wasStopped = statementCount >= maxStatements;
        if (wasStopped && entryPoint && entryPoint->nodeType == GNodeType::FunDecl) disable(*entryPoint);
    }

    static inline const Running* innermost = nullptr;
    DY& self_;

private:
    // Replaces the body of a function by an empty one.
    static void disable(const GNode& function) {
        const_cast<GNode&>(function).childs[1] = std::make_shared<GNode>(GNode{GNodeType::Stms});
    }

    Frame* before_;
    const Running* outer_;
};

DY::Place DY::place() {
    if (!Running::innermost) return {};
    const DY& self = Running::innermost->self_;
    std::string_view method = self.frame_ ? self.frame_->method : "";
    return {self._classname(), std::string(method == self._classname() ? "" : method)};
}

std::shared_ptr<DY> DY::make(std::shared_ptr<GenTree> tree, ScriptArgs args, std::shared_ptr<ScriptObject> offered) {
    std::shared_ptr<DY> made(new DY(std::move(tree)));
    made->construct(std::move(args), offered);
    return made;
}

// First creates the base object, then the fields, and then runs the constructor. If the constructor calls super(...)
// itself, the base object is created by that call.
void DY::construct(ScriptArgs args, const std::shared_ptr<ScriptObject>& offered) {
    Running running(*this, nullptr, nullptr);
    if (!tree_->baseClass.empty() && !tree_->callSuper) super_ = makeBase({}, offered);
    for (const auto& field : tree_->fields.all()) {
        bool hasValue = field->nodeType == GNodeType::AssignStm;
        object_.set(field->name(), hasValue ? getValue((*field)[1]) : startValue(field->vartype));
    }
    if (tree_->motheds.find(tree_->name)) call(tree_->name, std::move(args));
}

// Returns `offered` if it is an object of the base class, or else creates one. Null if there is no such class.
std::shared_ptr<ScriptObject> DY::makeBase(ScriptArgs args, const std::shared_ptr<ScriptObject>& offered) {
    const std::string& name = tree_->baseClass;
    std::shared_ptr<ScriptObject> base;
    ScriptValue compiled = findClass(name);
    if (compiled.object()) {
        bool isOfferedFitting = offered && compiled.object()->isInstance(offered);
        base = isOfferedFitting ? offered : compiled.object()->construct(args).shared();
    } else if (name != _classname() && Script::hasScript(name)) {
        base = Script::New(name, std::move(args));
    }
    if (!base) {
        Log::warn(_classname() + ": Error: 不存在" + name);
        return nullptr;
    }
    // An object of the game has this property, and calls the script's methods with it.
    if (base->has("__child")) base->set("__child", shared_from_this());
    return base;
}

// Returns the compiled class that `name` means in this script, or undefined if it means a script's class. A script's
// class goes before a compiled class of the same name, with two exceptions: if the script has imported the compiled
// class, and if the script's own class has this name, because it then extends the compiled class.
ScriptValue DY::findClass(const std::string& name) const {
    auto imported = tree_->API.find(lastPart(name));
    if (imported != tree_->API.end() && imported->second.truthy()) return imported->second;
    return name != _classname() && Script::hasScript(name) ? ScriptValue() : Script::getDef(name);
}

std::shared_ptr<Owner> DY::handOver() {
    bool isCompiled = super_ && super_->has("__child");
    return isCompiled ? super_->handOver() : ::make<ScriptOwner>(shared_from_this());
}

bool DY::defines(const std::string& method) const {
    auto* base = dynamic_cast<DY*>(super_.get());
    return tree_->motheds.find(method) || tree_->sets.find(method) || (base && base->defines(method));
}

ScriptValue DY::call(const std::string& name, ScriptArgs args) {
    const GNode* function = tree_->motheds.find(name);
    if (!function) function = (args.empty() ? tree_->gets : tree_->sets).find(name);
    if (function) return invoke(*function, args);
    if (ScriptValue* field = object_.find(name); field && field->object()) return field->object()->call({}, args);
    executeError(_classname() + "的方法:" + name + " 未定义");
    return nullptr;
}

// Runs a function with its own local variables. Missing arguments get the default values of their parameters.
ScriptValue DY::invoke(const GNode& function, ScriptArgs& args) {
    Frame frame;
    frame.method = function.word;
    Running running(*this, &frame, &function);
    const GNode& params = function[0];
    for (size_t i = 0; i < params.size(); ++i) {
        const GNode& param = params[i];
        bool hasDefault = param.size() > 0;
        bool isMissing = args.size() <= i || args[i].isNothing();
        if (hasDefault && isMissing) {
            args.resize(std::max(args.size(), i + 1));
            args[i] = getValue(param[0]);
        }
        frame.vars->set(param.word, i < args.size() ? args[i] : ScriptValue());
    }
    frame.vars->set("arguments", std::make_shared<ScriptList>(args));
    const GNode& body = function[1];
    executeST(body);
    return frame.returned;
}

// The variables of these statements become fields of the instance, so that methods and later statements can use them.
ScriptValue DY::run(const GNode& statements) {
    Frame frame{std::shared_ptr<ScriptMap>(shared_from_this(), &object_)};
    Running running(*this, &frame, &statements);
    executeST(statements);
    return frame.returned;
}

ScriptValue DY::getAFunc(const std::string& name) {
    auto& known = functions_[name];
    if (auto function = known.lock()) return function;
    auto made = std::make_shared<BoundMethod>(std::static_pointer_cast<DY>(shared_from_this()), name);
    known = made;
    return ScriptValue(std::move(made));
}

ScriptValue DY::get(const std::string& name) {
    if (name == "base") return super_;
    if (name == "_classname") return _classname();
    if (tree_->motheds.find(name)) return getAFunc(name);
    if (ScriptValue* field = object_.find(name)) return *field;
    if (tree_->gets.find(name)) return call(name);
    return super_ ? super_->get(name) : ScriptValue();
}

void DY::set(const std::string& name, const ScriptValue& value) {
    if (ScriptValue* field = object_.find(name)) *field = value;
    else if (tree_->sets.find(name)) call(name, {value});
    else if (super_) super_->set(name, value);
    else throw ScriptError(_classname() + " has no field " + name);
}

bool DY::has(const std::string& name) {
    return object_.has(name) || tree_->motheds.find(name) || tree_->gets.find(name) || tree_->sets.find(name) ||
           name == "base" || name == "_classname" || name == "toString" || (super_ && super_->has(name));
}

bool DY::isInstance(const ScriptValue& value) {
    auto* instance = dynamic_cast<DY*>(value.object());
    while (instance && instance->_classname() != _classname()) instance = dynamic_cast<DY*>(instance->super_.get());
    return instance != nullptr;
}

bool DY::isUnused() const {
    auto ownReferences = std::ranges::count_if(functions_, [](const auto& entry) { return !entry.second.expired(); });
    return !frame_ && weak_from_this().use_count() == 1 + ownReferences;
}

DY::Flow DY::block(const GNode& node, size_t from) {
    for (size_t i = from; i < node.size(); ++i)
        if (Flow flow = executeST(node[i])) return flow;
    return Next;
}

DY::Flow DY::executeST(const GNode& node) {
    ++statementCount;
    bool isTimeUp = statementCount % 8 == 0 && coarseMilliseconds() > deadline;
    if (statementCount > maxStatements || isTimeUp) stopScript("a script ran too long");
    switch (node.nodeType) {
        case GNodeType::Stms: return block(node);
        case GNodeType::AssignStm: return assign(node);
        case GNodeType::VarDecl: frame_->vars->set(node.word, startValue(node.vartype)); return Next;
        case GNodeType::IfElseStm: return choose(node);
        case GNodeType::SWITCH: return switchCase(node);
        case GNodeType::WhileStm:
        case GNodeType::ForStm: return loop(node);
        case GNodeType::ForInStm:
        case GNodeType::ForEACHStm: return forEach(node);
        case GNodeType::TRY: return tryCatch(node);
        case GNodeType::ReturnStm: frame_->returned = node.size() ? getValue(node[0]) : ScriptValue(); return Return;
        case GNodeType::BREAK: return Break;
        case GNodeType::CONTINUE: return Continue;
        case GNodeType::importStm: return Next;  // the parser has already imported the class
        default: getValue(node); return Next;
    }
}

// Evaluates the target first: in a[f()] = g() the function f runs before g.
DY::Flow DY::assign(const GNode& node) {
    LValue target;
    if (node[0].nodeType != GNodeType::VarDecl) path(node[0], &target);
    else target = {frame_ ? ScriptValue(frame_->vars) : ScriptValue(shared_from_this()), node[0].word};
    if (!target.scope.object())
        throw ScriptError("左值取值失败=" + (node.code ? replaceAll(*node.code, "\t", "    ") : "null"));
    ScriptValue value = getValue(node[1]);
    const std::string& sign = node.word;  // "=", or an operator and "=", as in "+="
    if (sign.size() > 1) value = scriptOperator(sign.substr(0, sign.size() - 1), target.get(), value);
    target.set(value);
    return Next;
}

DY::Flow DY::choose(const GNode& node) {
    for (const auto& branch : node.childs) {
        if (branch->nodeType != GNodeType::ELSEIF) return executeST(*branch);
        if (getValue((*branch)[0]).truthy()) return executeST((*branch)[1]);
    }
    return Next;
}

// Runs the branches from the first matching one on, until one of them ends with "break".
DY::Flow DY::switchCase(const GNode& node) {
    ScriptValue value = getValue(node[0]);
    bool entered = false;
    for (size_t i = 1; i < node.size(); ++i) {
        const GNode& branch = node[i];
        bool isCase = branch.nodeType == GNodeType::CASE;
        entered = entered || !isCase || value.looselyEquals(getValue(branch[0]));
        if (!entered) continue;
        Flow flow = block(branch, isCase ? 1 : 0);  // the first child of a case is its value
        if (flow == Break) return Next;
        if (flow) return flow;
    }
    return Next;
}

// Runs a "while" or a "for" with three parts.
DY::Flow DY::loop(const GNode& node) {
    bool isFor = node.nodeType == GNodeType::ForStm;
    const GNode& condition = node[isFor ? 1 : 0];
    const GNode& body = node[isFor ? 3 : 1];
    if (isFor) executeST(node[0]);
    while (getValue(condition).truthy()) {
        Flow flow = executeST(body);
        if (flow == Return) return Return;
        if (flow == Break) break;
        if (isFor) executeST(node[2]);
    }
    return Next;
}

// Runs a "for in" or "for each". The keys are read once at the start, because the body may change the collection.
DY::Flow DY::forEach(const GNode& node) {
    ScriptValue collection = getValue(node[1]);
    if (!collection.object()) return Next;
    for (const std::string& key : collection.object()->keys()) {
        frame_->vars->set(node[0].word, node.nodeType == GNodeType::ForInStm ? ScriptValue(key) : collection.get(key));
        Flow flow = executeST(node[2]);
        if (flow == Return) return Return;
        if (flow == Break) break;
    }
    return Next;
}

// A "break" or "return" in the "finally" block goes before one in the other blocks.
DY::Flow DY::tryCatch(const GNode& node) {
    Flow flow = Next;
    try {
        flow = executeST(node[0]);
    } catch (const ScriptStopped&) { throw; } catch (const std::exception& error) {
        frame_->vars->set(node[1][0].word, error.what());
        flow = executeST(node[1][1]);
    }
    Flow finallyFlow = node.size() > 2 ? executeST(node[2]) : Next;
    return finallyFlow == Next ? flow : finallyFlow;
}
