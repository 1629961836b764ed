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

#include <sstream>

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
    if (known.object()) return known.object()->construct(given);
    logUnknown("no class is called", name);
    return nullptr;
}

// Elements of a document, as scripts walk through them: xml.shop[0]["@id"], for each (var one in xml.children()).
struct Elements : ScriptObject {
    using Document = std::shared_ptr<const pugi::xml_document>;
    Elements(Document document, std::vector<pugi::xml_node> all, bool isList)
        : document(std::move(document)), all(std::move(all)), isList(isList) {}

    ScriptValue get(const std::string& name) override {
        using Function = ScriptValue (*)(Elements & these, const std::string& given);
        static const std::map<std::string_view, Function> functions = {
            {"length", [](Elements& these, const std::string&) -> ScriptValue { return double(these.all.size()); }},
            {"name", [](Elements& these, const std::string&) -> ScriptValue { return these.first().name(); }},
            {"text", [](Elements& these, const std::string&) -> ScriptValue { return these.first().text().get(); }},
            {"toString", [](Elements& these, const std::string&) -> ScriptValue { return these.text(); }},
            {"attribute", [](Elements& these, const std::string& name) { return these.get("@" + name); }},
            {"child", [](Elements& these, const std::string& name) { return these.within(name); }},
            {"children", [](Elements& these, const std::string&) { return these.within(""); }}};
        if (name.starts_with('@')) return first().attribute(name.c_str() + 1).value();
        if (std::ranges::all_of(name, [](char c) { return c >= '0' && c <= '9'; })) {
            auto at = static_cast<size_t>(toNumber(name));
            return at < all.size() ? ScriptValue(std::make_shared<Elements>(document, std::vector{all[at]}, false))
                                   : ScriptValue();
        }
        auto known = functions.find(name);
        if (known == functions.end()) return within(name);
        auto self = std::static_pointer_cast<Elements>(shared_from_this());
        return scriptFunction([self, f = known->second](const ScriptValue&, ScriptArgs& args) {
            return f(*self, args.empty() ? "" : args[0].text());
        });
    }
    std::vector<std::string> keys() override {
        std::vector<std::string> places;
        for (size_t i = 0; isList && i < all.size(); ++i) places.push_back(std::to_string(i));
        return places;
    }
    // What stands in it; the markup when there are elements among that.
    std::string text() override {
        if (all.size() == 1 && std::ranges::none_of(all[0], isElement)) return all[0].text().get();
        std::ostringstream markup;
        for (const pugi::xml_node& one : all) one.print(markup, "  ");
        return markup.str();
    }

    pugi::xml_node first() const { return all.empty() ? pugi::xml_node() : all[0]; }
    // Those of this name, or all.
    ScriptValue within(const std::string& name) const {
        std::vector<pugi::xml_node> found;
        for (const pugi::xml_node& one : all)
            std::ranges::copy_if(one, std::back_inserter(found), [&](const pugi::xml_node& child) {
                return isElement(child) && (name.empty() || name == child.name());
            });
        return std::make_shared<Elements>(document, std::move(found), true);
    }
    static bool isElement(const pugi::xml_node& node) { return node.type() == pugi::node_element; }

    const Document document;
    const std::vector<pugi::xml_node> all;
    const bool isList;
};

// A document that came with the scripts. An empty copy among the downloads means that there is none.
ScriptValue getXML(const ScriptValue&, ScriptArgs& args) {
    std::string path = "assets/script/xml/" + (args.empty() ? "" : args[0].text()) + ".xml";
    auto document = std::make_shared<pugi::xml_document>();
    document->load_string(AIRUtils::readString(AIRUtils::appStoOrDirResolvePath(path)).c_str());
    pugi::xml_node root = document->document_element();
    return root ? ScriptValue(std::make_shared<Elements>(document, std::vector{root}, false)) : ScriptValue(nullptr);
}

// What every script calls by its name alone stands here as well, beside the session's one object of a class.
const bool areHere = [] {
    for (const char* name : {"runScript", "getXML", "getObjectKeys", "getVecNumber", "getVecUInt"})
        OfferAs("ScriptApp." + std::string(name), Told{[name] { return Script::globalAPI[name]; }});
    return true;
}();
// A set of functions, such as SystemOpen, is one itself.
ScriptValue getInstanceScript(const std::string& name) {
    ScriptArgs none;
    if (PartNames::all().contains(name)) return Script::getDef(name).object()->construct(none);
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
