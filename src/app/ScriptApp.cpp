#include "app/ScriptApp.h"

#include "base/files.h"
#include "base/Log.h"
#include "base/report.h"
#include "config/AIRUtils.h"
#include "platform/Folders.h"
#include "script/names.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "script/Script.h"
#include "velm/scripts/scripted.h"
#include "velm/UI3D.h"
#include "velm/ViewBuilder.h"

#include <pugixml.hpp>

namespace {

template <class F> void eachFile(const std::string& folder, std::string_view ending, F take) {
    for (const std::string& name : listFolder(folder))
        if (name.ends_with(ending))
            take(name.substr(0, name.size() - ending.size()), AIRUtils::readString(folder + "/" + name));
}

// A new object by the name of its class; a script's class goes before the compiled one.
ScriptValue newObject(const ScriptValue&, ScriptArgs& args) {
    std::string name = args.empty() ? "" : args[0].text();
    ScriptArgs given(args.begin() + !args.empty(), args.end());
    if (std::string script = scriptFor(name); !script.empty()) return Script::New(script, std::move(given));
    ScriptValue known = Script::getDef(name);
    return known.object() ? known.object()->construct(given) : ScriptValue(nullptr);
}

// An element: its name, its attributes behind "@", and what is in it.
ScriptValue elementOf(const pugi::xml_node& element, int depth = 0) {
    constexpr int deepest = 200;
    if (depth > deepest) throw ScriptError("elements stand within one another without end");
    auto made = std::make_shared<ScriptMap>();
    auto children = std::make_shared<ScriptList>();
    made->set("name", element.name());
    for (const pugi::xml_attribute& attribute : element.attributes())
        made->set(std::string("@") + attribute.name(), attribute.value());
    for (const pugi::xml_node& child : element.children())
        if (child.type() == pugi::node_element) children->items.push_back(elementOf(child, depth + 1));
    made->set("text", element.child_value());
    made->set("children", children);
    return made;
}

// A document that came with the scripts. An empty copy among the downloads means that there is none.
ScriptValue getXML(const ScriptValue&, ScriptArgs& args) {
    std::string path = "assets/script/xml/" + (args.empty() ? "" : args[0].text()) + ".xml";
    pugi::xml_document document;
    document.load_string(AIRUtils::readString(AIRUtils::appStoOrDirResolvePath(path)).c_str());
    return document.document_element() ? elementOf(document.document_element()) : ScriptValue(nullptr);
}

// What every script calls by its name alone stands here as well, beside the session's one object of a class.
const bool areHere = [] {
    for (const char* name : {"runScript", "getXML", "getObjectKeys", "getVecNumber", "getVecUInt"})
        OfferAs("ScriptApp." + std::string(name), Told{[name] { return Script::globalAPI[name]; }});
    return true;
}();
// A set of functions, such as SystemOpen, is one itself.
ScriptValue getInstanceScript(const std::string& name) {
    bool isSet = !findClass(name) && !Script::hasScript(name) && ScriptOffers::statics().contains(name);
    return isSet ? Script::getDef(name) : toScript(session().getInstanceScript(name));
}
const OfferAs sharedOnes[] = {
    {"ScriptApp.getInstanceScript", getInstanceScript},
    {"ScriptApp.hasInstanceScript", [](std::string name) { return session().hasInstanceScript(name); }},
    {"ScriptApp.getStaticClass", Script::getDef},
};

// Snippets, and what they give as a text.
template <ScriptValue (*run)(const std::string&, ScriptArgs)> ScriptValue snippet(const ScriptArgs& args) {
    return args.empty() ? ScriptValue() : run(args[0].text(), {args.begin() + 1, args.end()});
}
const OfferAs snippets[] = {{"Script.eval", snippet<Script::eval>}, {"Script.execute", snippet<Script::execute>}};
const OfferAs made[] = {
    {"Script.New",
     [](const ScriptArgs& args) -> ScriptValue {
         return args.empty() ? nullptr : Script::New(args[0].text(), {args.begin() + 1, args.end()});
     }},
    {"Script.LoadFromString", [](std::string text) { Script::LoadFromString(text); }},
    {"Script.declare", &Script::declare, "____globalclass"},  // what snippets run on
};
const Offer<&Script::getDef, &Script::addAPI, &Script::hasScript, &Script::encode, &Script::decode, &Script::getFunc,
            &Script::getStaticFunc>
    host;

// What hangs in the tree, for whoever looks for a fault: each child as its class with its name in brackets, and its own
// children as "c".
Value getNodeTree(const Node3D& root) {
    Value children = Value::list();
    for (const auto& child : root.children()) {
        Value one = child->numChildren() ? getNodeTree(*child) : Value::object();
        one.set("name", classNameOf(*child) + (child->name.empty() ? "" : "(" + child->name + ")"));
        children.push(std::move(one));
    }
    return Value::object({{"c", std::move(children)}});
}

ScriptValue tree(const ScriptValue&, ScriptArgs&) { return fromValue(getNodeTree(UI3D::main())); }

void addFunctions() {
    Script::addAPI("getNodeTree", scriptFunction(tree));
    Script::addAPI("runScript", scriptFunction(newObject));
    Script::addAPI("getXML", scriptFunction(getXML));
    Script::addAPI("_root", scripted(UI3D::main()));
    constexpr std::pair<const char*, bool> all[] = {
        {"CONFIG::mobile", true}, {"CONFIG::debug", false}, {"CONFIG::browser", false}, {"CONFIG::tamsel", true}};
    for (auto [name, on] : all) Script::addAPI(name, on);
    addForScripts();
}

}  // namespace

void ScriptApp::start() {
    Log::log("拥有mainclass");
    Script::init();
    addFunctions();
    std::string folder = Folders::package + "/assets/script";
    eachFile(folder, ".as", [](const std::string& name, std::string text) { Script::scripts[name] = std::move(text); });
    eachFile(folder + "/xml", ".xml",
             [](const std::string& name, std::string text) { Layouts::add("test/" + name + ".xml", std::move(text)); });
    Log::log("脚本版本", "2020/12/8");
    guarded("ScriptMain", [] { runScript("ScriptMain"); });
}
