// The scripts of packages use classes, members and fields of the game by their names. A renamed one would no longer be
// found by them, so offered.txt lists all names, and this test fails if one of them is missing.
#include "base/files.h"
#include "base/text.h"
#include "clone.h"
#include "script/names.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "structs.h"
#include "velm/Properties.h"

#include <gtest/gtest.h>

#include <cxxabi.h>

namespace {

// The offered names, by the class that they belong to.
using Names = std::map<std::string, std::set<std::string, std::less<>>>;

// The name of a class without its namespaces.
std::string nameOf(const std::type_info& type) {
    std::unique_ptr<char, decltype(&std::free)> whole(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                      &std::free);
    std::string name = whole.get();
    return name.substr(name.rfind(':') + 1);
}

// All names that scripts and layouts of packages can use.
Names offered() {
    Names all;
    auto add = [&](std::string_view owner, std::string_view name) {
        bool isName = std::ranges::all_of(name, [](unsigned char c) { return c > ' ' && c != '>'; });
        if (isName && !name.empty()) all[std::string(owner)].emplace(name);
    };
    // Static functions and members of classes, and properties that layouts can set.
    for (const auto& [className, statics] : ScriptOffers::statics())
        for (const auto& [name, offer] : statics) add(className, name);
    for (auto use : {ScriptOffers::Called, ScriptOffers::Read, ScriptOffers::Written})
        for (const auto& [name, member] : ScriptOffers::members(use)) add(nameOf(*member.of), name);
    for (const PropertyTable& table : propertyTables())
        for (const LayoutProperty& property : table.all) add(table.of, property.name);

    // Fields of messages.
    for (auto& entry : std::filesystem::recursive_directory_iterator(inSources("src")))
        if (entry.path().filename() == "messages.h") readStructs(entry.path());
    for (const auto& [name, declared] : structs)
        if (declared.file.ends_with("messages.h"))
            for (const std::string& field : declared.fields) add(name, field);

    // Events, and the names under which runScript() creates objects and windows are opened.
    for (const auto& [name, event] : ScriptEvents::all()) add("EventControl", name);
    for (const auto& names : {ClassNames::all(), PartNames::all()})
        for (auto [name, className] : names) add("runScript", name);
    for (const PanelKey& panel : panels()) {
        add("runScript", panel.view.name);
        add("uicladic", panel.key);
    }
    return all;
}

}  // namespace

// Scripts and layouts of packages use the names of the game that offered.txt lists. The game must still have all of
// them. The present names are written to build/offered.txt.
TEST(Offered, NamesStay) {
    Names now = offered();
    std::string list;
    for (const auto& [owner, names] : now) {
        list += owner + ":";
        for (const std::string& name : names) list += " " + name;
        list += "\n";
    }

    // Each line of offered.txt has the name of a class and then those of its members.
    std::string known = *readFile(inSources("tests/offered.txt"));
    for (std::string_view line : split(known, '\n')) {
        std::string owner(line.substr(0, line.find(':')));
        for (std::string_view name : split(line.substr(std::min(owner.size() + 2, line.size())), ' '))
            EXPECT_TRUE(name.empty() || now[owner].contains(name)) << "packages use " << owner << "." << name;
    }
    writeFile(inBuild("offered.txt"), list);
    EXPECT_TRUE(list == known) << "there are new names: cp build/offered.txt tests";
}
