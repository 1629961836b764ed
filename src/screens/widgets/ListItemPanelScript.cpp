#include "screens/widgets/ListItemPanel.h"
#include "script/Offer.h"
#include "script/registry.h"

namespace {

// The ListItemPanel for scripts. They create it without arguments, so the panel itself is only made by setInIt().
struct ListItemPanelScript : Box {
    void setInIt(const std::string& from, int row, int col, int offx, int offy, const std::string& skin, double listY,
                 int) {
        removeAllChild();
        row = std::clamp(row, 1, 100);
        col = std::clamp(col, 1, 1000);
        panel_ = &add<ListItemPanel>(from, ListItemPanel::Look{row, col, offx, offy, listY, skin});
        panel_->showAsThere();
        panel_->setClickhander(then([this](ListItem* item) { click_(getItemData(item->index)); }));
    }
    ListItemPanel& panel() const {
        if (!panel_) throw ScriptError("setInIt comes first");
        return *panel_;
    }
    void setClickhander(Callback handler) { click_ = std::move(handler); }
    ScriptValue getItemData(int index);
    void setData(std::vector<Hooks::Item> items) {
        if (len_ >= 0) items.resize(static_cast<size_t>(len_));
        panel().setData(items);
    }
    void upDateLen(int cells) { len_ = std::clamp(cells, 0, 10000); }

private:
    ListItemPanel* panel_ = nullptr;
    Callback click_;
    int len_ = -1;  // the number of slots that are filled; -1 for as many as there are items
};

// A slot of the list as a script object. Scripts set its `select` to tick the slot, and call refresh() afterwards.
struct CellRecord : ScriptObject {
    CellRecord(const std::shared_ptr<Node3D>& list, int index) : list(list), index(index) {}
    ListItemPanel* panel() const {
        auto there = std::static_pointer_cast<ListItemPanelScript>(list.lock());
        return there ? &there->panel() : nullptr;
    }
    // Returns a field of this object to a script, for example the item in the slot for `cell.data`. Returns null after
    // the list was destroyed, and undefined for an unknown field.
    ScriptValue get(const std::string& name) override {
        if (name == "index") return index;
        ListItemPanel* panel = this->panel();
        ListItem* item = panel ? panel->getItemData(index) : nullptr;
        if (!item) return nullptr;
        if (name == "data") return toScript(item->data);
        if (name == "select") return item->select;
        if (name == "itemform") return panel->itemFrom;
        if (name == "skin") return panel->look.skin;
        if (name == "showTips") return panel->showTips;
        if (name == "showJiantou") return panel->showJiantou;
        // Whether the player needs the item for his collection, or for the forge.
        if (name == "isShouCang") return item->data && item->known(*panel).isShouCang;
        if (name == "isDaZao") return item->data && item->known(*panel).isDaZao;
        return {};
    }
    void set(const std::string& name, const ScriptValue& value) override {
        if (name != "select") return ScriptObject::set(name, value);
        ListItem* item = panel() ? panel()->getItemData(index) : nullptr;
        if (item) item->select = value.truthy();
    }
    std::vector<std::string> keys() override { return {"index", "data", "select"}; }

    const std::weak_ptr<Node3D> list;
    const int index;
};

ScriptValue ListItemPanelScript::getItemData(int index) {
    if (!panel().getItemData(index)) return nullptr;
    return std::make_shared<CellRecord>(self(), index);
}

using Cells = ListItemPanelScript;
const OfferMember listMembers[] = {
    {"setInIt", &Cells::setInIt, 7, 7, "png.comp.gezi_beibao1", 5, 70},
    {"setData", &Cells::setData},
    {"upDateLen", &Cells::upDateLen},
    {"clearSelected", [](Cells& list) { list.panel().clearSelected(); }},
    {"additem", [](Cells& list, int index, Hooks::Item item) { list.panel().additem(index, item); }},
    {"deleteitem", [](Cells& list, int index) { list.panel().deleteitem(index); }},
    {"getItemData", &Cells::getItemData},
    {"getDataArr",
     [](Cells& list) {
         std::vector<ScriptValue> all;
         for (const ListItem& item : list.panel().getDataArr()) all.push_back(list.getItemData(item.index));
         return all;
     }},
    {"getCellPoint", [](Cells& list, int index) { return list.panel().getCellPoint(index); }},
    {"getSize", [](Cells& list) { return list.panel().getSize(); }},
    {"refresh", [](Cells& list) { list.panel().refresh(); }},
    {"upDateJianTou", [](Cells& list) { list.panel().refresh(); }},
    {"getCell", [](Cells& list, int index) { return list.panel().getCell(index); }},
    {"itemrefresh", [](Cells& list, int index) { list.panel().itemrefresh(index); }},
    {"setShowTips",
     [](Cells& list, bool on) {
         list.panel().showAsThere();  // some screens never open a tip, because a tap ticks the item
         list.panel().showTips &= on;
         list.panel().refresh();
     }},
    {"setShowJiantou",
     [](Cells& list, bool on) {
         list.panel().showJiantou = on;
         list.panel().refresh();
     }},
    {"setClickhander", &Cells::setClickhander},
};
const OfferProperty listItself("list", [](Cells& list) { return list.panel().getChildAt(0); });
const Registered<ListItemPanelScript> isMadeByName;
const OfferAs madeAtOnce(
    "ListItemPanel.new",
    [](std::string from, int row, int col, int offx, int offy, std::string skin, double listY,
       int size) -> std::shared_ptr<Owner> {
        auto made = make<ListItemPanelScript>();
        made->setInIt(from, row, col, offx, offy, skin, listY, size);
        return made;
    },
    7, 7, "png.comp.gezi_beibao1", 5, 70);

}  // namespace
