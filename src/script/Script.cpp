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

std::map<std::string, ScriptValue> classes;
std::map<std::string, std::shared_ptr<GNode>> treecach;  // of snippets, by their text
std::shared_ptr<DY> vm;

// Splits off what all instances share, of this class and of those in its text.
void enter(const std::shared_ptr<GenTree>& tree) {
    auto shared = std::make_shared<GenTree>();
    shared->name = tree->name;
    shared->API = tree->API;
    shared->motheds = tree->motheds.takeStatic();
    shared->fields = tree->fields.takeStatic();
    Script::Branch[tree->name] = tree;
    auto& known = Script::staticBranch[tree->name];
    if (known) known->instance.reset();  // it holds its class in turn
    known = shared;
    for (const auto& inner : tree->innerClasss) enter(inner);
    try {
        shared->instance = DY::make(shared);
    } catch (...) {  // whoever asks for it next hears why as well
        Script::Branch.erase(tree->name);
        Script::staticBranch.erase(tree->name);
        throw;
    }
}

// A text without words, or whose words can't be told apart, is no script at all: then the game's own class is used.
bool isReadable(const std::string& name, const std::string& text) {
    try {
        return !Lex{text}.words.empty();
    } catch (const ScriptError& error) {
        Log::warn(name, "词法分析出错", error.what());
        return false;
    }
}

std::shared_ptr<GNode> snippet(const std::string& text) {
    if (treecach.size() > 1000) treecach.clear();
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
    if (depth > 100) throw ScriptError("a value holds itself");
    checkLength(to.size());
    ScriptObject* object = value.object();
    if (value.isText()) return encodeText(to, value.text());
    if (!object) {
        to += value.isNothing() ? "null" : value.text();
        return;
    }
    bool isList = dynamic_cast<ScriptList*>(object);
    to += isList ? '[' : '{';
    for (bool first = true; const std::string& key : object->keys()) {
        if (!std::exchange(first, false)) to += ',';
        if (!isList) to += key + ":";
        ScriptValue member = object->get(key);
        if (!isList || !member.isNothing()) encodeInto(to, member, depth + 1);  // a list leaves out what is null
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

// The game's classes have no packages: the last part of the name tells them.
ScriptValue Script::getDef(const std::string& wholeName) {
    std::string name = wholeName.substr(wholeName.rfind('.') + 1);
    if (wholeName.starts_with("Vector.")) name = wholeName;
    if (auto known = classes.find(name); known != classes.end()) return known->second;
    auto own = compiled ? compiled(name) : nullptr;
    return own ? classes[name] = own : ScriptValue();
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

// With arguments a snippet is the body of a function, which all of them share by name.
ScriptValue Script::execute(const std::string& statements, ScriptArgs args) {
    if (args.empty()) return vm->run(*snippet(statements));
    const std::string text = "function __niming(args){" + statements + "}";
    auto& known = treecach[text];
    GenTree& global = *Branch.at(globalClass);
    if (!known) {
        Lex lex(text);
        ScriptParser(lex, global).declares();
        for (const auto& method : global.motheds.all())
            if (method->word == "__niming") known = method;
    }
    global.motheds.set(known);
    return vm->call("__niming", {ScriptValue(std::make_shared<ScriptList>(std::move(args)))});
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

void tellMissed(std::string_view what, const std::string& name) {
    static std::set<std::string, std::less<>> told;
    if (Log::level >= Log::LOG_LEVEL && told.insert(name).second) Log::log(what, name);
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
