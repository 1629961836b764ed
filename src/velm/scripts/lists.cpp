// The properties and methods of lists and trees that scripts can use.
#include "script/Extension.h"
#include "script/Offer.h"
#include "script/ScriptListener.h"
#include "velm/Group.h"
#include "velm/List.h"
#include "velm/scripts/layouts.h"
#include "velm/scripts/listeners.h"
#include "velm/scripts/scripted.h"
#include "velm/ScrollBar.h"
#include "velm/Tree.h"
#include "velm/ViewBuilder.h"
#include "velm/ViewStack.h"

namespace {

constexpr auto allRecords = [](List& list) {
    ScriptArgs all;
    while (list.length() > std::ssize(all)) all.push_back(list.shownItem(static_cast<int>(all.size())));
    return all;
};

// Selects the record that is equal to this one, or none.
constexpr auto chooseRecord = [](List& list, Value record) {
    auto all = allRecords(list);
    auto found = std::ranges::find(all, record, toValue);
    list.selectedIndex(found == all.end() ? -1 : static_cast<int>(found - all.begin()));
};

// Calls a script's scroll handler when a list was scrolled by another page, which is the height of the list. The script
// then requests further records from the server.
void tellPage(List& list) {
    auto& extension = Extension::of(list);
    double page = std::ceil(list.scrollBar()->value() / list.height()),
           lastPage = extension.own.get("scrollIndex").number();
    if (page == 0 || page == lastPage) return;
    extension.own.set("scrollIndex", page);
    static_cast<ScriptListener&>(*extension.listeners.at("scroll")).run({page});
}

// Sets the component for the rows of a list or a tree, by the name of its class or by the path of its layout.
constexpr auto rowsBy = [](auto& list, ScriptValue row) {
    std::string name = row.text();
    if (name.ends_with(".xml")) name = layoutAt(name) + "UI";
    list.itemRender([name] { return ViewBuilder({}, name, {}).runtimeInstance(name); });
};

// Returns the records of a tree. A script can change them and set them again:
//   tree.source[2].isOpen = true; tree.array = tree.source
// In these records "nodeParent" is the parent's record, while Tree itself stores the parent's index there.
constexpr auto sourceOf = [](Tree& tree) {
    ScriptMap& own = Extension::of(tree).own;
    if (!own.get("source").isUndefined()) return own.get("source");
    ScriptValue records = toScript(tree.source());
    for (const ScriptValue& record : shapes::listOf(records)->items) {
        ScriptValue parentIndex = record.get("nodeParent");
        if (parentIndex.isNumber()) record.object()->set("nodeParent", records.get(parentIndex.text()));
    }
    own.set("source", records);
    return records;
};
// Converts a script's records for a tree, with the index of the parent's record as "nodeParent".
std::vector<Value> recordsOf(const ScriptValue& given) {
    auto records = fromScript<std::optional<std::vector<Value>>>(given).value_or(std::vector<Value>());
    for (size_t i = 0; i < records.size(); ++i) {
        const ScriptArgs& all = shapes::listOf(given)->items;
        auto* parent = all[i].get("nodeParent").object();
        if (!parent) continue;
        auto found = std::ranges::find(all, parent, &ScriptValue::object);
        records[i].set("nodeParent", found == all.end() ? -1 : found - all.begin());
    }
    return records;
}
// Sets the records of a tree. If they come from tree.source, their "isOpen" counts. Otherwise the directories stay open
// or closed as they were, if keepOpenStatus is set.
constexpr auto fillTree = [](Tree& tree, ScriptValue given) {
    auto records = recordsOf(given);
    bool areOwnRecords = given.object() && given.object() == sourceOf(tree).object();
    bool keepBefore = tree.keepOpenStatus;
    if (areOwnRecords) tree.keepOpenStatus = false;
    tree.array(std::move(records));
    tree.keepOpenStatus = keepBefore;
    Extension::of(tree).own.set("source", given);
};
constexpr auto readTree = [](Tree& tree, std::string xml) {
    Extension::of(tree).own.set("source", {});
    tree.xml(xml);
};

void fillList(List& list, std::optional<std::vector<Value>> records) {
    list.array(records.value_or(std::vector<Value>()));
}
void chooseRow(List& list, const UIBase3D* row) {
    const auto& cells = list.cells();
    auto cell = std::ranges::find(cells, row, &std::shared_ptr<UIBase3D>::get);
    bool isInList = cell != cells.end();
    list.selectedIndex(isInList ? list.startIndex() + static_cast<int>(cell - cells.begin()) : -1);
}

const OfferProperty ofLists[] = {
    {"array", allRecords, fillList},
    {"selectedItem", [](List& list) { return list.shownItem(list.selectedIndex()); }, chooseRecord},
    {"selection", [](List& list) { return list.selection(); }, chooseRow},
    {"startIndex", [](List& list) { return list.startIndex(); }, [](List& list, int index) { list.startIndex(index); }},
    {"page", [](List& list) { return list.page(); }, [](List& list, int page) { list.page(page); }},
    {"cells", &List::cells},
    {"length", &List::length},
    {"totalPage", &List::totalPage},
};
const OfferProperty ofTrees[] = {
    {"list", [](Tree& tree) { return &tree.list; }},
    {"source", sourceOf},
    {"array", [](Tree& tree) { return allRecords(tree.list); }, fillTree},
    {"selectedIndex", [](Tree& tree) { return tree.list.selectedIndex(); },
     [](Tree& tree, int row) { tree.list.selectedIndex(row); }},
    {"selectedItem", [](Tree& tree) { return tree.list.shownItem(tree.list.selectedIndex()); },
     [](Tree& tree, Value record) { chooseRecord(tree.list, record); }},
};
const OfferProperty listHandlers[] = {
    {"selectHandler", nullptr, [](List& list, ScriptValue f) { list.selectHandler(hear(list, "select", f)); }},
    {"renderHandler", nullptr, [](List& list, ScriptValue f) { list.renderHandler(hear(list, "render", f)); }},
    {"mouseHandler", nullptr, [](List& list, ScriptValue f) { list.mouseHandler(hear(list, "mouse", f)); }},
    {"mouseHandler", nullptr, [](Tree& tree, ScriptValue f) { tree.list.mouseHandler(hear(tree, "mouse", f)); }},
    {"itemRender", nullptr, [](List& list, ScriptValue row) { rowsBy(list, row); }},
    {"itemRender", nullptr, [](Tree& tree, ScriptValue row) { rowsBy(tree, row); }},
    {"xml", nullptr, readTree},
};
const OfferMember listMethods[] = {
    {"getItem", &List::shownItem},
    {"setScrollHandler",
     [](List& list, int, ScriptValue f) {
         bool hears = hear(list, "scroll", f).alive();
         list.setScrollHandler(hears ? list.then([of = &list] { tellPage(*of); }) : Callback());
     }},
};

}  // namespace
