// Tables that scripts read with brackets, as in `WarVar.dicCamps[id]`, and that are functions in the game.
#include "script/Offer.h"
#include "script/Script.h"

namespace {

// Reading `name[key]` calls `className.function(key)`.
struct LookUp {
    std::string name, className, function;
};
const LookUp lookUps[] = {
    {"AllScript.name2class", "ScriptApp", "getStaticClass"},
    {"PackMgr.packs", "PackMgr", "getAsset"},
    {"View.xmlMap", "View", "getUIXML"},
    {"WarVar.dicCamps", "WarVar", "getCamp"},
};

struct LookUpTable : ScriptObject {
    explicit LookUpTable(const LookUp& lookUp) : lookUp(lookUp) {}
    ScriptValue get(const std::string& key) override {
        ScriptArgs args{key};
        return Script::getDef(lookUp.className).get(lookUp.function).object()->call({}, args);
    }
    const LookUp& lookUp;
};
const bool lookUpsAreOffered = [] {
    for (const LookUp& lookUp : lookUps)
        OfferAs(lookUp.name, Told{[&lookUp]() -> ScriptValue { return std::make_shared<LookUpTable>(lookUp); }});
    return true;
}();

}  // namespace
