#include "app/ScriptApp.h"

#include "base/files.h"
#include "base/Log.h"
#include "base/number.h"
#include "base/report.h"
#include "config/AIRUtils.h"
#include "platform/Folders.h"
#include "script/arguments.h"
#include "script/names.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "script/Script.h"
#include "velm/scripts/scripted.h"
#include "velm/UI3D.h"
#include "velm/ViewBuilder.h"

#include <pugixml.hpp>

#include <set>
#include <sstream>

namespace {

// Calls `take(name, text)` for each file with this ending. The name has no ending.
template <class F> void eachFile(const std::string& folder, std::string_view ending, F take) {
    for (const std::string& name : listFolder(folder))
        if (name.ends_with(ending))
            take(name.substr(0, name.size() - ending.size()), AIRUtils::readString(folder + "/" + name));
}

// The script function runScript("NAME", ...): creates an object of the class NAME. A script's class of this name goes
// before the game's own.
ScriptValue newObject(const ScriptValue&, ScriptArgs& args) {
    std::string name = args.empty() ? "" : args[0].text();
    ScriptArgs given = args;
    if (!given.empty()) given.erase(given.begin());
    if (std::string script = scriptFor(name); !script.empty()) return Script::New(script, std::move(given));
    ScriptValue known = Script::getDef(name);
    if (known.object()) return known.object()->construct(given);
    logUnknown("no class is called", name);
    return nullptr;
}

// Gives scripts access to one or more elements of an XML document, as in `xml.shop[0]["@id"]` or `for each (var item in
// xml.children())`.
struct Elements : ScriptObject {
    using Document = std::shared_ptr<const pugi::xml_document>;
    // `isList` tells whether a script can loop over the elements. A single element of a document has no items.
    Elements(Document document, std::vector<pugi::xml_node> elements, bool isList)
        : document(std::move(document)), elements(std::move(elements)), isList(isList) {}

    // Returns an attribute for "@NAME", a single element for a number, a function, or the child elements of this name.
    ScriptValue get(const std::string& name) override {
        if (name.starts_with('@')) return first().attribute(name.c_str() + 1).value();
        bool isIndex = std::ranges::all_of(name, [](char c) { return c >= '0' && c <= '9'; });
        if (isIndex) {
            auto index = static_cast<size_t>(toNumber(name));
            if (index >= elements.size()) return {};
            return std::make_shared<Elements>(document, std::vector{elements[index]}, false);
        }
        static const std::set<std::string_view> functions = {"length",    "name",  "text",    "toString",
                                                             "attribute", "child", "children"};
        if (!functions.contains(name)) return childrenCalled(name);
        auto self = std::static_pointer_cast<Elements>(shared_from_this());
        return scriptFunction([self, name](const ScriptValue&, ScriptArgs& args) {
            return self->callFunction(name, args.empty() ? "" : args[0].text());
        });
    }
    ScriptValue callFunction(const std::string& name, const std::string& argument) {
        if (name == "length") return static_cast<double>(elements.size());
        if (name == "name") return first().name();
        if (name == "text") return first().text().get();
        if (name == "toString") return text();
        if (name == "attribute") return get("@" + argument);
        return childrenCalled(name == "child" ? argument : "");
    }
    std::vector<std::string> keys() override {
        std::vector<std::string> indexes;
        for (size_t i = 0; isList && i < elements.size(); ++i) indexes.push_back(std::to_string(i));
        return indexes;
    }
    // The text of a single element that contains only text. For all others the result is their XML.
    std::string text() override {
        if (elements.size() == 1 && std::ranges::none_of(elements[0], isElement)) return elements[0].text().get();
        std::ostringstream xml;
        for (const pugi::xml_node& element : elements) element.print(xml, "  ");
        return xml.str();
    }

    pugi::xml_node first() const { return elements.empty() ? pugi::xml_node() : elements[0]; }
    // The child elements with this name. With an empty name it returns all child elements.
    ScriptValue childrenCalled(const std::string& name) const {
        auto isWanted = [&](const pugi::xml_node& child) {
            return isElement(child) && (name.empty() || name == child.name());
        };
        std::vector<pugi::xml_node> found;
        for (const pugi::xml_node& element : elements)
            std::ranges::copy_if(element, std::back_inserter(found), isWanted);
        return std::make_shared<Elements>(document, std::move(found), true);
    }
    static bool isElement(const pugi::xml_node& node) { return node.type() == pugi::node_element; }

    const Document document;
    const std::vector<pugi::xml_node> elements;
    const bool isList;
};

// The script function getXML("NAME"): returns the root element of an XML file that came with the scripts. A downloaded
// file goes before the package's own. If it is empty, the result is null.
ScriptValue getXML(const ScriptValue&, ScriptArgs& args) {
    std::string path = "assets/script/xml/" + (args.empty() ? "" : args[0].text()) + ".xml";
    auto document = std::make_shared<pugi::xml_document>();
    document->load_string(AIRUtils::readString(AIRUtils::appStoOrDirResolvePath(path)).c_str());
    pugi::xml_node root = document->document_element();
    return root ? ScriptValue(std::make_shared<Elements>(document, std::vector{root}, false)) : ScriptValue(nullptr);
}

// Scripts can call these global functions as members of ScriptApp too.
const bool areMembersOfScriptApp = [] {
    for (const char* name : {"runScript", "getXML", "getObjectKeys", "getVecNumber", "getVecUInt"})
        OfferAs("ScriptApp." + std::string(name), Told{[name] { return Script::globalAPI[name]; }});
    return true;
}();
// Returns the session's one object of a class. Some names, such as SystemOpen, have only static functions and no
// objects. For these it returns the class itself.
ScriptValue getInstanceScript(const std::string& name) {
    ScriptArgs none;
    if (PartNames::all().contains(name)) return Script::getDef(name).object()->construct(none);
    bool hasOnlyFunctions = !findClass(name) && !Script::hasScript(name) && ScriptOffers::statics().contains(name);
    return hasOnlyFunctions ? Script::getDef(name) : toScript(session().getInstanceScript(name));
}
const OfferAs instances[] = {
    {"ScriptApp.getInstanceScript", getInstanceScript},
    {"ScriptApp.hasInstanceScript", [](std::string name) { return session().hasInstanceScript(name); }},
    {"ScriptApp.getStaticClass", Script::getDef},
};

// Calls Script::eval() or Script::execute() with the script's first argument as the text and the others as `args`.
template <ScriptValue (*run)(const std::string&, ScriptArgs)> ScriptValue snippet(const ScriptArgs& args) {
    return args.empty() ? ScriptValue() : run(args[0].text(), {args.begin() + 1, args.end()});
}
const OfferAs snippets[] = {{"Script.eval", snippet<Script::eval>}, {"Script.execute", snippet<Script::execute>}};
const OfferAs loading[] = {
    {"Script.New",
     [](const ScriptArgs& args) -> ScriptValue {
         return args.empty() ? nullptr : Script::New(args[0].text(), {args.begin() + 1, args.end()});
     }},
    {"Script.LoadFromString", [](std::string text) { Script::LoadFromString(text); }},
    {"Script.declare", &Script::declare, "____globalclass"},  // the class on whose object eval() and execute() run
};
const Offer<&Script::getDef, &Script::addAPI, &Script::hasScript, &Script::encode, &Script::decode, &Script::getFunc,
            &Script::getStaticFunc>
    host;

// Describes the tree of visible parts for developers. The list "c" has an entry for each child. Its "name" is the
// child's class with the child's own name in brackets, and its "c" lists the child's own children.
Value getNodeTree(const Node3D& root) {
    Value children = Value::list();
    for (const auto& child : root.children()) {
        Value entry = child->numChildren() ? getNodeTree(*child) : Value::object();
        entry.set("name", classNameOf(*child) + (child->name.empty() ? "" : "(" + child->name + ")"));
        children.push(std::move(entry));
    }
    return Value::object({{"c", std::move(children)}});
}

ScriptValue tree(const ScriptValue&, ScriptArgs&) { return fromValue(getNodeTree(UI3D::main())); }

void addFunctions() {
    Script::addAPI("getNodeTree", scriptFunction(tree));
    Script::addAPI("runScript", scriptFunction(newObject));
    Script::addAPI("getXML", scriptFunction(getXML));
    Script::addAPI("_root", scripted(UI3D::main()));
    // Scripts switch parts of their code on or off with these constants.
    constexpr std::pair<const char*, bool> configuration[] = {
        {"CONFIG::mobile", true}, {"CONFIG::debug", false}, {"CONFIG::browser", false}, {"CONFIG::tamsel", true}};
    for (auto [name, isOn] : configuration) Script::addAPI(name, isOn);
    addForScripts();
}

}  // namespace

void ScriptApp::start() {
    Log::alert("拥有mainclass");
    Script::init();
    addFunctions();
    std::string folder = Folders::package + "/assets/script";
    eachFile(folder, ".as", [](const std::string& name, std::string text) { Script::scripts[name] = std::move(text); });
    eachFile(folder + "/xml", ".xml",
             [](const std::string& name, std::string text) { Layouts::add("test/" + name + ".xml", std::move(text)); });
    Log::alert("脚本版本 2020/12/8");
    guarded("ScriptMain", [] { runScript("ScriptMain"); });
}
