#include "script/Script.h"

#include "base/files.h"
#include "base/Log.h"
#include "platform/Folders.h"
#include "script/arguments.h"
#include "script/ASC.h"
#include "script/Extension.h"
#include "script/library.h"
#include "script/Optimize.h"
#include "script/registry.h"
#include "script/ScriptListener.h"
#include "script/ScriptParser.h"

#include <set>

namespace {

constexpr const char* globalClass = "____globalclass";

std::map<std::string, ScriptValue> classes;              // the results of getDef()
std::map<std::string, std::shared_ptr<GNode>> treecach;  // the parsed texts of eval() and execute()
std::shared_ptr<DY> vm;                                  // the object on which eval() and execute() run

// Adds a parsed class and the further classes from the same text. Moves the static members into a tree of their own.
void enter(const std::shared_ptr<GenTree>& tree) {
    auto staticMembers = std::make_shared<GenTree>();
    staticMembers->name = tree->name;
    staticMembers->API = tree->API;
    staticMembers->motheds = tree->motheds.takeStatic();
    staticMembers->fields = tree->fields.takeStatic();
    Script::Branch[tree->name] = tree;
    auto& known = Script::staticBranch[tree->name];
    if (known) known->instance.reset();  // the earlier class and its instance refer to each other
    known = staticMembers;
    for (const auto& inner : tree->innerClasss) enter(inner);
    try {
        staticMembers->instance = DY::make(staticMembers);
    } catch (...) {  // the next use of the class loads it again, and fails with the same error
        Script::Branch.erase(tree->name);
        Script::staticBranch.erase(tree->name);
        throw;
    }
}

// Whether the text can be split into tokens and has any. If not, it is ignored, and the game's own class is used. A
// text with a syntax error counts as readable: that error is reported when the class is used.
bool isReadable(const std::string& name, const std::string& text) {
    try {
        return !Lex{text}.words.empty();
    } catch (const ScriptError& error) {
        Log::warn(name, "词法分析出错", error.what());
        return false;
    }
}

// Parses statements, or returns the result of an earlier call with the same text.
std::shared_ptr<GNode> snippet(const std::string& text) {
    constexpr size_t maxCached = 1000;
    if (treecach.size() > maxCached) treecach.clear();
    auto& known = treecach[text];
    if (!known) {
        Lex lex(text);
        known = ScriptParser(lex, *Script::Branch.at(globalClass)).declares();
    }
    return known;
}

void encodeText(std::string& to, const std::string& text) {
    constexpr std::string_view special = "\"\\\b\f\n\r\t", letters = "\"\\bfnrt";
    to += '"';
    for (char c : text) {
        size_t known = special.find(c);
        if (known == special.npos) to += c;
        else {
            to += '\\';
            to += letters[known];
        }
    }
    to += '"';
}

void encodeInto(std::string& to, const ScriptValue& value, int depth) {
    constexpr int maxDepth = 100;
    if (depth > maxDepth) throw ScriptError("a value holds itself");
    checkLength(to.size());
    ScriptObject* object = value.object();
    if (value.isText()) return encodeText(to, value.text());
    if (!object) {
        to += value.isNothing() ? "null" : value.text();
        return;
    }
    bool isList = dynamic_cast<ScriptList*>(object);
    to += isList ? '[' : '{';
    std::string_view separator;
    for (const std::string& key : object->keys()) {
        to += separator;
        separator = ",";
        if (!isList) to += key + ":";
        ScriptValue member = object->get(key);
        bool isLeftOut = isList && member.isNothing();  // in a list a null is written as an empty place: [1,,3]
        if (!isLeftOut) encodeInto(to, member, depth + 1);
    }
    to += isList ? ']' : '}';
}

}  // namespace

void Script::init(const std::string& source) {
    addLibrary();
    treecach.clear();
    Branch[globalClass] = LoadFromString(source.empty() ? "class " + std::string(globalClass) + "{}" : source);
    vm = New(globalClass);
}

void Script::define(const std::string& name, std::shared_ptr<ScriptObject> compiled) {
    classes[name] = std::move(compiled);
}

// Scripts write the package before the name of a class, as in "ui.BagView". The game's classes have no packages, so
// only the last part counts. In "Vector.<int>" the dot belongs to the name.
ScriptValue Script::getDef(const std::string& wholeName) {
    std::string name = wholeName.substr(wholeName.rfind('.') + 1);
    if (wholeName.starts_with("Vector.")) name = wholeName;
    if (auto known = classes.find(name); known != classes.end()) return known->second;
    auto ownClass = compiled ? compiled(name) : nullptr;
    if (!ownClass) return {};
    classes[name] = ownClass;
    return classes[name];
}

ScriptValue Script::askedForOne(const std::string& key, std::function<ScriptValue()> one) {
    std::string_view name = std::string_view(key).substr(key.starts_with('_'));
    if (name == "instance" || name == "Instance" || name == "thisView") return one();
    if (key != "getInstance") return {};
    return scriptFunction([one = std::move(one)](const ScriptValue&, ScriptArgs&) { return one(); });
}

bool Script::hasScript(const std::string& name) {
    if (!Branch.count(name)) {
        if (auto text = scripts.find(name); text != scripts.end()) {
            if (isReadable(name, text->second)) LoadFromString(text->second);
            else scripts.erase(text);
        } else if (auto stored = ascs.find(name); stored != ascs.end()) {
            LoadFromObj(stored->second);
        }
    }
    return Branch.count(name);
}

bool Script::extendsCompiled(const std::string& name) { return hasScript(name) && Branch[name]->baseClass == name; }

std::shared_ptr<DY> Script::New(const std::string& name, ScriptArgs args) {
    return NewWithBase(name, nullptr, std::move(args));
}

std::shared_ptr<DY> Script::NewWithBase(const std::string& name, std::shared_ptr<ScriptObject> base, ScriptArgs args) {
    if (!hasScript(name)) throw ScriptError("there is no script of the class " + name);
    return DY::make(Branch[name], std::move(args), std::move(base));
}

std::shared_ptr<GenTree> Script::LoadFromString(const std::string& text) {
    Lex lex(text);
    auto tree = std::make_shared<GenTree>();
    ScriptParser(lex, *tree).classes();
    if (optimize) Optimize::optimizeTree(*tree);
    enter(tree);
    return tree;
}

std::shared_ptr<GenTree> Script::LoadFromObj(const Value& stored) {
    auto tree = ASC::decode(stored);
    enter(tree);
    return tree;
}

std::shared_ptr<GenTree> Script::LoadFromFile(const std::string& path) {
    auto file = safeJoin(Folders::package, path);
    auto text = file ? readFile(*file) : std::nullopt;
    if (!text) throw ScriptError("the package has no script " + path);
    return LoadFromString(*text);
}

ScriptValue Script::declare(const std::string& text, const std::string& className) {
    if (!hasScript(className)) return {};
    Lex lex(text);
    return vm->run(*ScriptParser(lex, *Branch[className]).declares());
}

ScriptValue Script::eval(const std::string& expression, ScriptArgs args) {
    return execute("return " + expression + ";", std::move(args));
}

// With arguments the statements become the body of a function, which is then called. All these functions have the same
// name, so the one that is to run is added to the class again before each call.
ScriptValue Script::execute(const std::string& statements, ScriptArgs args) {
    if (args.empty()) return vm->run(*snippet(statements));
    const std::string functionName = "__niming";
    const std::string text = "function " + functionName + "(args){" + statements + "}";
    auto& function = treecach[text];
    GenTree& global = *Branch.at(globalClass);
    if (!function) {
        Lex lex(text);
        ScriptParser(lex, global).declares();
        for (const auto& method : global.motheds.all())
            if (method->word == functionName) function = method;
    }
    global.motheds.set(function);
    return vm->call(functionName, {ScriptValue(std::make_shared<ScriptList>(std::move(args)))});
}

ScriptValue Script::getFunc(const std::string& method) { return vm->getAFunc(method); }

ScriptValue Script::getStaticFunc(const std::string& className, const std::string& member) {
    auto known = staticBranch.find(className);
    return known == staticBranch.end() ? ScriptValue(nullptr) : known->second->instance->get(member);
}

std::string Script::encode(const ScriptValue& value) {
    std::string text;
    encodeInto(text, value, 0);
    return text;
}

ScriptValue Script::decode(const std::string& text) {
    Lex lex("return " + text + ";", true);
    return vm->run(*ScriptParser(lex, *Branch.at(globalClass)).declares());
}

void logUnknown(std::string_view what, const std::string& name) {
    static std::set<std::string, std::less<>> loggedNames;
    if (Log::level < Log::LOG_LEVEL) return;
    bool isNew = loggedNames.insert(name).second;
    if (isNew) Log::log(what, name);
}

void Script::dispose() {
    Extension::clear();
    ScriptListener::clear();
    vm.reset();
    for (auto& [name, tree] : staticBranch) tree->instance.reset();
    Branch.clear();
    staticBranch.clear();
    classes.clear();
    treecach.clear();
    globalAPI.clear();
    ScriptObject::releaseAll();
}
