#include "screens/panels/ActivityMenu.h"

#include "base/lists.h"
#include "fuli_anniuUI.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/Recharges.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Basebox.h"
#include "screens/widgets/ToolFlyUtlis.h"
#include "script/Extension.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "script/session.h"
#include "velm/anew.h"
#include "velm/Asker.h"
#include "velm/List.h"
#include "velm/View.h"

namespace {

struct XinHuoDongAnNiu : fuli_anniuUI {
    void dataSource(const int32_t& hid) {
        lab_name.text(table("activity_info")[hid].s("name"));
        followTishi(*this, width() - 24, 0, [hid] { return session<XinHuoDongGanS>().sateByHid(hid); });
    }
    // A script's row names its activity itself.
    void dataSource(const Value& row) override {
        dataSource(row.i("hid"));
        lab_name.text(row.s("name"));
    }
};
struct XinHfZuoList : XinHuoDongAnNiu {};
struct XinNvShenListBtn : XinHuoDongAnNiu {};
const Registered<XinHuoDongAnNiu, XinHfZuoList, XinNvShenListBtn> forScripts;

void addSlots(const Node3D& part, std::vector<Basebox*>& slots) {
    for (const auto& child : part.children()) {
        if (!child->visible()) continue;
        if (auto* slot = dynamic_cast<Basebox*>(child.get())) slots.push_back(slot);
        else addSlots(*child, slots);
    }
}

// The slots in there that show these items, one for each.
std::vector<Basebox*> showing(const Node3D& part, const Value& items) {
    std::vector<Basebox*> slots, found;
    addSlots(part, slots);
    for (const Value& item : items.items()) {
        auto shows = [&](const Basebox* slot) { return slot->data() && slot->data()->cid == item.i(); };
        if (auto slot = std::ranges::find_if(slots, shows); slot != slots.end()) found.push_back(*slot);
    }
    return found;
}

// Those of the daily recharge have a table of their own.
Value rowOf(int32_t hid, int32_t row) {
    if (hid != XinHuoDongGanS::dayChongzhiId) return table("other_activity")[hid][row];
    for (const auto& [data, index] : Recharges::dayRows())
        if (index == row) return data;
    return {};
}

// What a row has brought, from where it was shown into the bag. Other rows may bring the same: those next to the button
// that has claimed it are meant.
void flyAwards(const Node3D& panel, int32_t hid, int32_t row) {
    constexpr int32_t pools[] = {XinHuoDongGanS::XingYunZPid, XinHuoDongGanS::ShenMiShangId};  // one of all is his
    if (has(pools, hid)) return;
    Value data = rowOf(hid, row);
    std::vector<Basebox*> flying;
    auto button = Asker::current.lock();
    for (const Node3D* part = button.get(); part && part != &panel && flying.empty(); part = part->parent())
        flying = showing(*part, data["award_items"]);
    ToolFlyUtlis::flyIntoBag(flying.empty() ? showing(panel, data["award_items"]) : flying);
}

// Rows and pages of the game do it in windows of scripts as well.
void flyAll(UIBase3D& part) {
    std::vector<Basebox*> slots;
    addSlots(part, slots);
    ToolFlyUtlis::flyIntoBag(slots);
}
const OfferMember flying[] = {{"FlyAwad", flyAll}, {"toFlyBag", flyAll}};

}  // namespace

ActivityMenu::ActivityMenu(List& buttons, UIBase3D& place, UIBase3D& none, ClaimEvent claimed)
    : place_(place), none_(none), buttons_(buttons) {
    buttons.selectHandler(then(&ActivityMenu::choose));
    addEvent(claimed, &ActivityMenu::awarded);
    addEvent(Events::activityChanged, [this](int32_t hid) { awarded(hid, 0, false); });
    addEvent(Events::activitiesRenewed, &ActivityMenu::renewed);
}

std::vector<int32_t> ActivityMenu::running() const {
    const auto& all = session<XinHuoDongGanS>();
    std::vector<int32_t> running;
    for (int32_t hid : all.getHDArr(panelType_))
        if (all.ActivityHave(hid) && (keepsOver_ || !all.isActivityOver(hid))) running.push_back(hid);
    return running;
}

void ActivityMenu::show(int32_t panelType, bool keepsOver) {
    auto* chosen = panelType == panelType_ ? buttons_.selectedItem<int32_t>() : nullptr;
    if (isShownAnew && chosen && !has(running(), *chosen)) return refresh();  // he still reads what it has brought
    panelType_ = panelType;
    keepsOver_ = keepsOver;
    listed_ = running();
    buttons_.array<XinHuoDongAnNiu>(listed_);
    none_.visible(isEmpty());
    if (isEmpty() && shown_) {
        shown_->removeSelf();
        shown_ = nullptr;
    }
    // Where all that calls stands farther down than he sees, it begins there.
    int calling = indexOf(listed_, true, [](int32_t hid) { return session<XinHuoDongGanS>().sateByHid(hid); });
    if (!isEmpty()) buttons_.keep(calling < buttons_.repeatY() ? 0 : calling);
}

// He may have chosen another one since.
void ActivityMenu::select(int32_t hid) {
    if (!hid || isShownAnew) return;
    int found = std::max(placeOf(keyOf(hid), listed_), 0);
    buttons_.selectedIndex(found);
    buttons_.scrollTo(found);
}

void ActivityMenu::choose(int index) {
    if (auto* hid = buttons_.getItem<int32_t>(index)) shown_ = ActivityPanel::change(shown_, place_, *hid, panelType_);
}

// Another page may lie open by now. What he has chosen there stays, unless he has claimed it.
void ActivityMenu::awarded(int32_t hid, int32_t row, bool claimed) {
    ShownAnew anew(!claimed);
    if (UIBase3D* page = ActivityPanel::showing(hid)) {
        if (claimed) View::startAll(*page);
        if (page->scene() && claimed) flyAwards(*page, hid, row);
        if (auto* panel = dynamic_cast<ActivityPanel*>(page)) panel->returnAward(hid, row, claimed);
        Extension::goOn(*page, "returnAward", {hid, row, claimed});
    }
    refresh();
}

// What lies open would go on showing yesterday, or what has ended.
void ActivityMenu::renewed() {
    if (!panelType_ || !place_.scene()) return;
    auto* chosen = buttons_.selectedItem<int32_t>();
    int32_t hid = chosen ? *chosen : 0;
    if (running() == listed_) awarded(hid, 0, false);
    else show(panelType_, keepsOver_);
}

void ActivityMenu::refresh() { buttons_.refresh(); }
void ActivityMenu::clears() {
    panelType_ = 0;
    buttons_.selectedIndex(-1);
    if (auto* panel = dynamic_cast<ActivityPanel*>(shown_)) panel->clears();
    if (shown_) Extension::goOn(*shown_, "clears");
}
bool ActivityMenu::isEmpty() const { return !buttons_.length(); }
