// What scripts find by a name in brackets, as in WarVar.dicCamps[id], where the game has a function.
#include "script/Offer.h"
#include "script/Script.h"

namespace {

struct LookUp {
    std::string name, className, function;
};
const LookUp lookUps[] = {
    {"AllScript.name2class", "ScriptApp", "getStaticClass"},
    {"PackMgr.packs", "PackMgr", "getAsset"},
    {"View.xmlMap", "View", "getUIXML"},
    {"WarVar.dicCamps", "WarVar", "getCamp"},
};

struct ByName : ScriptObject {
    explicit ByName(const LookUp& by) : by(by) {}
    ScriptValue get(const std::string& name) override {
        ScriptArgs args{name};
        return Script::getDef(by.className).get(by.function).object()->call({}, args);
    }
    const LookUp& by;
};
const bool areFound = [] {
    for (const LookUp& by : lookUps)
        OfferAs(by.name, Told{[&by]() -> ScriptValue { return std::make_shared<ByName>(by); }});
    return true;
}();

}  // namespace
