#include "screens/widgets/MobileOtherView.h"

#include "base/clock.h"
#include "gamedata/TeamDataManager.h"
#include "hanghuilist_1_listUI.h"
#include "screens/Watcher.h"
#include "script/session.h"
#include "velm/Asker.h"
#include "velm/DialogManager.h"
#include "velm/OfferRow.h"
#include "velm/StageObj.h"
#include "velm/Taps.h"
#include "velm/UIMouseMgr.h"

namespace {

constexpr double edgeMargin = 20;
constexpr double toLastEntry = 32;  // from the lower edge of the menu to the middle of its last entry

// The text of an action in UserGNControl::Action. Some are texts of the game and are listed by their ids.
std::string labelOf(int action) {
    static const Value labels[] = {"好  友",   "查看装备",   "私  聊", "",        "组  队",     "删除好友",
                                   "删黑名单", "加入黑名单", 101556,   "交  易",  "删除仇人",   10157,
                                   101541,     10155,        10156,    101543,    "降低为成员", "踢出队伍",
                                   "升为队长", "任命副领主", "罢免",   "移交领主"};
    const Value& label = labels[action];
    return label.kind() == Value::Number ? language(label.i()) : label.s();
}

struct Row {
    MobileOtherView::Entry entry;
    FriendVO other;
};

struct MobileOtherItemView : hanghuilist_1_listUI {
    Row row{};
    MobileOtherItemView() {
        click(entryButton, [this] {
            Row chosen = row;
            session<MobileOtherView>().close();
            UserGNControl::clickother(chosen.entry.action, chosen.other);
        });
    }
    void dataSource(const Row& shown) {
        row = shown;
        entryButton.label(row.entry.text);
    }
};

}  // namespace

static const OfferRow<MobileOtherItemView> actionRow([](const Value& told) {
    const Value& other = told["data"];
    FriendVO who;
    who.id = static_cast<int64_t>(other.d("id"));
    who.name = other.s("name", other.s("nickname"));
    return Row{{told.s("label"), told.i("name")}, who};
});

MobileOtherView::MobileOtherView() {
    follow(*this, [this] { return isOpenerVisible(); }).tell([this](bool isVisible) {
        if (!isVisible) close();
    });
}

// Whether the list or window in which the player has tapped is still visible. The tapped row itself may be hidden,
// because lists use their rows for other records.
bool MobileOtherView::isOpenerVisible() const {
    auto tapped = tapped_.lock();
    const Node3D* node = tapped && tapped->scene() ? tapped->parent() : nullptr;
    while (node && node->visible() && node->parent()) node = node->parent();
    return node && node->visible();
}

void MobileOtherView::showOther(const FriendVO& other, std::vector<int> actions) {
    if (session<TeamDataManager>().contains(other.id)) std::erase(actions, UserGNControl::Team);
    if (!has(actions, int{UserGNControl::COPYname})) actions.push_back(UserGNControl::COPYname);
    std::vector<Entry> entries;
    for (int action : actions) entries.push_back({labelOf(action), action});
    showEntries(other, entries);
}

// Where the menu opens: with its upper edge at the finger, or if there is no room below, with its last entry there. A
// second quick tap then hits only this entry, which copies the name.
static UIPoint placeAtFinger(const UIBase3D& menu) {
    UIPoint finger = StageObj::toUI(UIMouseMgr::place(UIMouseMgr::last));
    double x = std::min(finger.x, StageObj::stageWidth() - menu.width());
    bool hasRoomBelow = finger.y + menu.height() + edgeMargin <= StageObj::stageHeight();
    return {x, hasRoomBelow ? finger.y : std::max(finger.y + toLastEntry - menu.height(), 0.)};
}

// Opens the menu with these actions for the player `other`.
void MobileOtherView::showEntries(const FriendVO& other, const std::vector<Entry>& entries) {
    std::vector<Row> rows;
    for (const Entry& entry : entries) rows.push_back({entry, other});
    entryList.array<MobileOtherItemView>(std::move(rows));
    entryList.fit(static_cast<int>(entries.size()), {&groundImage, this});

    // The component that the player has tapped. It ignores the second tap of a double tap, which would close the menu.
    tapped_ = Asker::current;
    if (auto tapped = tapped_.lock()) Taps::appeared(*tapped);
    openedAt_ = CacheTimer::time;
    DialogManager::current().getTopBox().addChild(self());
    UIPoint place = placeAtFinger(*this);
    setPosition(place.x, place.y);
    isOpening_ = UIMouseMgr::isDown(UIMouseMgr::last);  // the finger of this tap still touches the screen
    UIMouseMgr::stage.add(UIEvent::mouseUp, then(&MobileOtherView::released));  // closes the menu
}

void MobileOtherView::close() {
    UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&MobileOtherView::released));
    removeSelf();
}

// Closes the menu when the player taps beside it. The end of the tap that has opened the menu doesn't count, and
// neither does a second tap right after it.
void MobileOtherView::released(const UIMouseEvent& event) {
    bool hasJustOpened = isOpening_ || CacheTimer::time - openedAt_ < momentToSee;
    isOpening_ = false;
    if (hasJustOpened) return;
    for (const Node3D* hit = event.hit; hit; hit = hit->parent())
        if (hit == this) return;
    close();
}
