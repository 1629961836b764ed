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

// The button of an activity in the list.
struct XinHuoDongAnNiu : fuli_anniuUI {
    void dataSource(const int32_t& hid) {
        lab_name.text(table("activity_info")[hid].s("name"));
        followTishi(*this, width() - 24, 0, [hid] { return session<XinHuoDongGanS>().sateByHid(hid); });
    }
    // In lists of scripts the row has the name.
    void dataSource(const Value& row) override {
        dataSource(row.i("hid"));
        lab_name.text(row.s("name"));
    }
};
struct XinHfZuoList : XinHuoDongAnNiu {};
struct XinNvShenListBtn : XinHuoDongAnNiu {};
const Registered<XinHuoDongAnNiu, XinHfZuoList, XinNvShenListBtn> forScripts;

// Adds all visible slots in a part.
void addSlots(const Node3D& part, std::vector<Basebox*>& slots) {
    for (const auto& child : part.children()) {
        if (!child->visible()) continue;
        if (auto* slot = dynamic_cast<Basebox*>(child.get())) slots.push_back(slot);
        else addSlots(*child, slots);
    }
}

// For each item the first slot in the part that shows it.
std::vector<Basebox*> slotsWith(const Node3D& part, const Value& items) {
    std::vector<Basebox*> slots, found;
    addSlots(part, slots);
    for (const Value& item : items.items()) {
        auto shows = [&](const Basebox* slot) { return slot->data() && slot->data()->cid == item.i(); };
        if (auto slot = std::ranges::find_if(slots, shows); slot != slots.end()) found.push_back(*slot);
    }
    return found;
}

// The table row of a reward. The rewards for recharging on each day are in another table.
Value rowOf(int32_t hid, int32_t row) {
    if (hid != XinHuoDongGanS::dayChongzhiId) return table("other_activity")[hid][row];
    for (const auto& [data, index] : Recharges::dayRows())
        if (index == row) return data;
    return {};
}

// Lets the icons of a claimed reward fly from the page into the bag. Several rows may show the same items, so the slots
// closest to the tapped button are taken.
void flyAwards(const Node3D& page, int32_t hid, int32_t row) {
    // There the player gets only one of the items in the row.
    constexpr int32_t lotteries[] = {XinHuoDongGanS::XingYunZPid, XinHuoDongGanS::ShenMiShangId};
    if (has(lotteries, hid)) return;
    Value items = rowOf(hid, row)["award_items"];
    std::vector<Basebox*> slots;
    auto button = Asker::current.lock();
    for (const Node3D* part = button.get(); part && part != &page && slots.empty(); part = part->parent())
        slots = slotsWith(*part, items);
    if (slots.empty()) slots = slotsWith(page, items);
    ToolFlyUtlis::flyIntoBag(slots);
}

// For scripts: lets the icons of all slots in a part fly into the bag.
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
    addEvent(claimed, &ActivityMenu::stateChanged);
    addEvent(Events::activityChanged, [this](int32_t hid) { stateChanged(hid, 0, false); });  // no reward was claimed
    addEvent(Events::activitiesRenewed, &ActivityMenu::renewed);
}

// The ids of the running activities in the group of this menu.
std::vector<int32_t> ActivityMenu::running() const {
    const auto& activities = session<XinHuoDongGanS>();
    std::vector<int32_t> running;
    for (int32_t hid : activities.getHDArr(panelType_)) {
        bool isListed = keepsOver_ || !activities.isActivityOver(hid);
        if (isListed && activities.ActivityHave(hid)) running.push_back(hid);
    }
    return running;
}

// Fills the list with the running activities of a group.
void ActivityMenu::show(int32_t panelType, bool keepsOver) {
    auto* selected = panelType == panelType_ ? buttons_.selectedItem<int32_t>() : nullptr;
    bool hasSelectedEnded = selected && !has(running(), *selected);
    // While an open window is only refreshed (isShownAnew), an activity that has just ended stays in the list, because
    // the player may still be reading its page.
    if (isShownAnew && hasSelectedEnded) return refresh();
    panelType_ = panelType;
    keepsOver_ = keepsOver;
    listed_ = running();
    buttons_.array<XinHuoDongAnNiu>(listed_);
    none_.visible(isEmpty());
    if (isEmpty()) {
        if (shown_) shown_->removeSelf();  // the page of an earlier activity
        shown_ = nullptr;
        return;
    }
    // Keeps the player's selection. If there is none, selects the first activity with a red dot, but only if he would
    // have to scroll to see the dot, and otherwise the first activity in the list.
    int firstWithDot = indexOf(listed_, true, [](int32_t hid) { return session<XinHuoDongGanS>().sateByHid(hid); });
    bool isDotInView = firstWithDot < buttons_.repeatY();
    buttons_.keep(isDotInView ? 0 : firstWithDot);
}

void ActivityMenu::select(int32_t hid) {
    if (!hid || isShownAnew) return;  // when the window is only refreshed, the player's own choice stays
    int place = std::max(placeOf(keyOf(hid), listed_), 0);
    buttons_.selectedIndex(place);
    buttons_.scrollTo(place);
}

void ActivityMenu::choose(int index) {
    if (auto* hid = buttons_.getItem<int32_t>(index)) shown_ = ActivityPanel::change(shown_, place_, *hid, panelType_);
}

// Updates the page of an activity, even if the player has opened another page by now. What he has selected there is
// reset only when he has claimed a reward.
void ActivityMenu::stateChanged(int32_t hid, int32_t row, bool isClaimed) {
    ShownAnew anew(!isClaimed);
    if (UIBase3D* page = ActivityPanel::showing(hid)) {
        if (isClaimed) View::startAll(*page);
        if (isClaimed && page->scene()) flyAwards(*page, hid, row);
        if (auto* panel = dynamic_cast<ActivityPanel*>(page)) panel->returnAward(hid, row, isClaimed);
        Extension::goOn(*page, "returnAward", {hid, row, isClaimed});
    }
    refresh();
}

// Updates an open window after another day has begun: activities may have ended or started.
void ActivityMenu::renewed() {
    if (!panelType_ || !place_.scene()) return;
    auto* selected = buttons_.selectedItem<int32_t>();
    bool hasSameActivities = running() == listed_;
    if (hasSameActivities) stateChanged(selected ? *selected : 0, 0, false);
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
