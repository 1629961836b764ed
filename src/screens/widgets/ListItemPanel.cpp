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

// What a cell shows: an item of a panel.
struct Shown {
    ListItemPanel* panel;
    int index;
    RowKey item;
    RowKey key() const { return item; }
};

struct listBoxItem : Box {
    Itembox* slot = nullptr;
    std::shared_ptr<ListItemPanel> unseen;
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
    // The list shows its frame around the cell that was tapped: empty ones have none.
    void dataSource(const Shown& shown) {
        ListItemPanel& panel = *shown.panel;
        ListItem& item = *panel.getItemData(shown.index);
        if (!slot) build(panel);
        if (!item.data) item.select = false;
        frame.name = item.data && panel.isFramed ? "selectBox" : "";
        if (frame.name.empty()) frame.visible(false);
        slot->showTips = panel.showTips;
        slot->data(item.data);
        slot->name = item.data ? std::to_string(item.data->cid) : "";
        slot->lock(item.data && session<ItemDataManager>().isGrey(item.data->id));
        if (item.data) mark(item, panel);
    }
    // In a list of a script it has a panel of its own, which nobody sees. The first record says how that looks.
    void dataSource(const Value& told) override {
        Box::dataSource(told);
        if (told.isNull()) return;
        ListItemPanel::Look look{.row = 1, .col = 1, .skin = told.s("skin")};
        if (!unseen) unseen = make<ListItemPanel>(told.s("itemform"), look);
        unseen->showAsThere();
        unseen->showTips &= told["showTips"].truthy();
        unseen->showJiantou = told["showJiantou"].truthy();
        ListItem& item = *unseen->getItemData(0);
        item.data = fromScript<Hooks::Item>(fromValue(told["data"]));
        item.select = told["select"].truthy();
        item.asked.reset();
        dataSource(Shown{unseen.get(), 0, {}});
    }
    void mark(ListItem& item, const ListItemPanel& panel) const {
        const ListItem::Known& known = item.known(panel);
        if (panel.showJiantou) slot->showJianTou(known.better);
        if (known.isTishi) showTishi(*slot, true);
        if (known.isShouCang) need("clip_sc", 30);
        if (known.isDaZao) need("clip_qh", 0);
        if (item.select) slot->itemSelect(true);
    }
    void need(const std::string& skin, double y) const {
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
    bool needs = panel.showNeeds;
    auto* equip = dynamic_cast<const EquipVO*>(data.get());
    bool isSpare = needs && equip && isUseless(*equip);  // better than what he wears, but he has another one
    asked = {isSpare ? Better::None : Hooks::isBetter(*data),
             panel.itemFrom == "beibao" && Hooks::isTishiUseItem(*data), needs && Hooks::isGanShouCang(*data),
             needs && Hooks::canDaZao(*data)};
    return *asked;
}

ListItemPanel::ListItemPanel(std::string from, Look look) : itemFrom(std::move(from)), look(std::move(look)) {
    const Look& l = this->look;
    list_.vScrollBarSkin("1");
    list_.repeatX(l.row);
    list_.repeatY(static_cast<int>(std::ceil(l.listY)));
    list_.spaceX(l.offx);
    list_.spaceY(l.offy);
    list_.setSize(l.row * (cellSize + l.offx), l.listY * (cellSize + l.offy) - l.offy);
    list_.clickRest = true;
    list_.selectHandler(then(&ListItemPanel::tapped));
    setData({});
}

void ListItemPanel::setData(const std::vector<Hooks::Item>& items) {
    std::set<RowKey> ticked;
    for (const ListItem& item : items_)
        if (item.select) ticked.insert(keyOf(item.data));
    size_t row = static_cast<size_t>(look.row), lines = (items.size() + row - 1) / row;
    items_.resize(row * std::max(lines, static_cast<size_t>(look.col)));
    std::vector<Shown> cells;
    for (int i = 0; i < static_cast<int>(items_.size()); ++i) {
        items_[i].index = i;
        items_[i].data = i < static_cast<int>(items.size()) ? items[i] : nullptr;
        items_[i].select = items_[i].data && ticked.contains(keyOf(items_[i].data));
        items_[i].asked.reset();
        cells.push_back({this, i, keyOf(items_[i].data)});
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
    if (item && !(item->data && session<ItemDataManager>().isGrey(item->data->id))) click_(item);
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
