#include "screens/widgets/ListItemPanel.h"

#include "base/lists.h"
#include "gamedata/ItemDataManager.h"
#include "screens/whyDear.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Itembox.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "velm/Clip.h"

#include <set>

namespace {

constexpr double cellSize = 70;

// The record for a cell of the list. The cell shows the ListItem with this index in the panel.
struct Shown {
    ListItemPanel* panel;
    int index;
    RowKey item;
    RowKey key() const { return item; }
};

struct listBoxItem : Box {
    Itembox* slot = nullptr;
    std::shared_ptr<ListItemPanel> hiddenPanel;  // only in lists of scripts, see below
    Image& frame = add<Image>("png.comp.gezi_cloose_1");

    listBoxItem() {
        setSize(cellSize, cellSize);
        frame.setPosition(2, 2);
        frame.setSize(cellSize - 4, cellSize - 4);
        frame.mouseEnabled = false;
        frame.visible(false);
    }
    void build(const ListItemPanel& panel) {
        slot = &add<Itembox>(panel.look.skin);
        slot->itemFrom = panel.itemFrom;
        add(frame.self());
    }
    // Shows an item of the panel in this cell, or an empty slot.
    void dataSource(const Shown& shown) {
        ListItemPanel& panel = *shown.panel;
        ListItem& item = *panel.getItemData(shown.index);
        if (!slot) build(panel);
        slot->showTips = panel.showTips;
        slot->data(item.data);
        // In the selected cell the list shows the child with the name "selectBox". Empty cells have no such child, so
        // they never get a frame.
        bool canBeFramed = item.data && panel.isFramed;
        frame.name = canBeFramed ? "selectBox" : "";
        if (!canBeFramed) frame.visible(false);
        if (!item.data) {
            item.select = false;
            slot->name = "";
            slot->lock(false);
            return;
        }
        slot->name = std::to_string(item.data->cid);
        slot->lock(session<ItemDataManager>().isGrey(item.data->id));
        mark(item, panel);
    }
    // For lists of scripts, whose cells don't belong to a ListItemPanel. The record has an item and the options that a
    // panel would have, so the cell makes a panel for them, which is never shown.
    void dataSource(const Value& record) override {
        Box::dataSource(record);
        if (record.isNull()) return;
        ListItemPanel::Look look{.row = 1, .col = 1, .skin = record.s("skin")};
        if (!hiddenPanel) hiddenPanel = make<ListItemPanel>(record.s("itemform"), look);
        hiddenPanel->showAsThere();
        if (!record["showTips"].truthy()) hiddenPanel->showTips = false;
        hiddenPanel->showJiantou = record["showJiantou"].truthy();
        ListItem& item = *hiddenPanel->getItemData(0);
        item.data = fromScript<Hooks::Item>(fromValue(record["data"]));
        item.select = record["select"].truthy();
        item.asked.reset();  // the marks are computed again
        dataSource(Shown{hiddenPanel.get(), 0, {}});
    }
    void mark(ListItem& item, const ListItemPanel& panel) const {
        const ListItem::Known& known = item.known(panel);
        if (panel.showJiantou) slot->showJianTou(known.better);
        if (known.isTishi) showTishi(*slot, true);
        if (known.isShouCang) addClip("clip_sc", 30);
        if (known.isDaZao) addClip("clip_qh", 0);
        if (item.select) slot->itemSelect(true);
    }
    void addClip(const std::string& skin, double y) const {
        auto& clip = slot->mark<Clip>(skin, 0, y);
        clip.clipX(5);
        clip.clipY(2);
        clip.skin("png.comp." + skin);
        clip.mouseEnabled = false;
        clip.autoPlay(true);
    }
};

void burst(UIBase3D& cell) { UIeffadd::playOnceEff("huishou", cell, cellSize / 2, cellSize / 2, 60); }
const OfferMember showEff("showEff", [](listBoxItem& cell) { burst(cell); });

}  // namespace

const ListItem::Known& ListItem::known(const ListItemPanel& panel) {
    if (asked) return *asked;
    auto* equip = dynamic_cast<const EquipVO*>(data.get());
    // A piece may be better than the one that the player wears, and still be useless, because he has an even better
    // one.
    bool isSpare = panel.showNeeds && equip && isUseless(*equip);
    asked = {.better = isSpare ? Better::None : Hooks::isBetter(*data),
             .isTishi = panel.itemFrom == "beibao" && Hooks::isTishiUseItem(*data),
             .isShouCang = panel.showNeeds && Hooks::isGanShouCang(*data),
             .isDaZao = panel.showNeeds && Hooks::canDaZao(*data)};
    return *asked;
}

ListItemPanel::ListItemPanel(std::string from, Look look) : itemFrom(std::move(from)), look(std::move(look)) {
    const Look& grid = this->look;
    list_.vScrollBarSkin("1");
    list_.repeatX(grid.row);
    list_.repeatY(static_cast<int>(std::ceil(grid.listY)));
    list_.spaceX(grid.offx);
    list_.spaceY(grid.offy);
    list_.setSize(grid.row * (cellSize + grid.offx), grid.listY * (cellSize + grid.offy) - grid.offy);
    list_.clickRest = true;
    list_.selectHandler(then(&ListItemPanel::tapped));
    setData({});
}

// Shows these items, and behind them empty slots up to the end of the line. Ticked items stay ticked, even if they have
// moved to another slot.
void ListItemPanel::setData(const std::vector<Hooks::Item>& items) {
    std::set<RowKey> ticked;
    for (const ListItem& item : items_)
        if (item.select) ticked.insert(keyOf(item.data));
    auto slotsInLine = static_cast<size_t>(look.row), leastLines = static_cast<size_t>(look.col);
    size_t filledLines = (items.size() + slotsInLine - 1) / slotsInLine;
    items_.resize(slotsInLine * std::max(filledLines, leastLines));
    std::vector<Shown> cells;
    for (int i = 0; i < static_cast<int>(items_.size()); ++i) {
        ListItem& item = items_[i];
        item.index = i;
        item.data = i < static_cast<int>(items.size()) ? items[i] : nullptr;
        item.select = item.data && ticked.contains(keyOf(item.data));
        item.asked.reset();  // the marks are computed again
        cells.push_back({this, i, keyOf(item.data)});
    }
    list_.array<listBoxItem>(std::move(cells));
}

ListItem* ListItemPanel::getItemData(int index) {
    return index < 0 || index >= static_cast<int>(items_.size()) ? nullptr : &items_[index];
}

void ListItemPanel::additem(int index, const Hooks::Item& item) {
    ListItem* known = getItemData(index);
    if (!known) return;
    known->data = item;
    known->asked.reset();
    itemrefresh(index);
}

int ListItemPanel::getSize() const {
    return static_cast<int>(std::ranges::count_if(items_, [](const ListItem& item) { return item.data != nullptr; }));
}

void ListItemPanel::itemrefresh(int index) {
    if (const ListItem* item = getItemData(index)) list_.changeItem(index, Shown{this, index, keyOf(item->data)});
}

void ListItemPanel::untick() {
    for (ListItem& item : items_) item.select = false;
}

Hooks::Item ListItemPanel::selected() const {
    int index = list_.selectedIndex();
    return index < 0 || index >= static_cast<int>(items_.size()) ? nullptr : items_[index].data;
}

void ListItemPanel::refresh() {
    for (ListItem& item : items_) item.asked.reset();
    list_.refresh();
}

void ListItemPanel::tapped(int index) {
    ListItem* item = getItemData(index);
    if (!item) return;
    bool isLocked = item->data && session<ItemDataManager>().isGrey(item->data->id);
    if (!isLocked) click_(item);
}

UIBase3D* ListItemPanel::getCell(int index) {
    bool isInView = index >= list_.startIndex() && index < list_.startIndex() + static_cast<int>(list_.cells().size());
    return isInView ? list_.getCell(index) : nullptr;
}

std::optional<UIPoint> ListItemPanel::getCellPoint(int index) {
    constexpr double below = 5;
    UIBase3D* cell = getCell(index);
    if (!cell) return {};
    return UIPoint{cell->x(), cell->y() + cell->parent()->y() + below};
}

void ListItemPanel::showEff(int index) {
    if (UIBase3D* cell = getCell(index)) burst(*cell);
}

void ListItemPanel::showAsThere() {
    auto isOneOf = [this](std::initializer_list<std::string_view> all) { return has(all, itemFrom); };
    showTips = !isOneOf({"baozang", "chat", "huishou"});
    showNeeds = isOneOf({"huishou", "baozang", "hcangku", "hbag"});
    isFramed = itemFrom != "huishou";
}

void ListItemPanel::addedToStage() {
    list_.selectedIndex(-1);
    list_.scrollTo(0);
}
