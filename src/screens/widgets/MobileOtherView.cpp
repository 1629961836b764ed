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

constexpr double aboveEdge = 20, lastEntry = 32;  // from its middle to the lower edge of the menu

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
        click(but_1, [this] {
            Row chosen = row;
            session<MobileOtherView>().close();
            UserGNControl::clickother(chosen.entry.action, chosen.other);
        });
    }
    void dataSource(const Row& shown) {
        row = shown;
        but_1.label(row.entry.text);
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
    follow(*this, [this] {
        auto tapped = tapped_.lock();
        const Node3D* node = tapped && tapped->scene() ? tapped->parent() : nullptr;  // rows come and go
        while (node && node->visible() && node->parent()) node = node->parent();
        return node && node->visible();
    }).tell([this](bool isSeen) {
        if (!isSeen) close();
    });
}

void MobileOtherView::showOther(const FriendVO& other, std::vector<int> actions) {
    if (session<TeamDataManager>().contains(other.id)) std::erase(actions, UserGNControl::Team);
    if (!has(actions, int{UserGNControl::COPYname})) actions.push_back(UserGNControl::COPYname);
    std::vector<Entry> entries;
    for (int action : actions) entries.push_back({labelOf(action), action});
    showEntries(other, entries);
}

// Where the menu ends at the finger, a second tap hits its last entry, which does no harm.
void MobileOtherView::showEntries(const FriendVO& other, const std::vector<Entry>& entries) {
    std::vector<Row> rows;
    for (const Entry& entry : entries) rows.push_back({entry, other});
    list_shenqing.array<MobileOtherItemView>(std::move(rows));
    list_shenqing.fit(static_cast<int>(entries.size()), {&dikuang, this});

    tapped_ = Asker::current;
    if (auto tapped = tapped_.lock()) Taps::appeared(*tapped);  // a second tap isn't for closing it again
    opened_ = CacheTimer::time;
    Box& top = DialogManager::current().getTopBox();
    top.addChild(self());
    UIPoint finger = StageObj::toUI(UIMouseMgr::place(UIMouseMgr::last));
    bool isAbove = finger.y + height() + aboveEdge > StageObj::stageHeight();
    setPosition(std::min(finger.x, StageObj::stageWidth() - width()),
                isAbove ? std::max(finger.y + lastEntry - height(), 0.) : finger.y);
    isOpening_ = UIMouseMgr::isDown(UIMouseMgr::last);
    UIMouseMgr::stage.add(UIEvent::mouseUp, then(&MobileOtherView::released));
}

void MobileOtherView::close() {
    UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&MobileOtherView::released));
    removeSelf();
}

// A tap beside it closes it. One on an entry is the entry's.
void MobileOtherView::released(const UIMouseEvent& event) {
    if (std::exchange(isOpening_, false) || CacheTimer::time - opened_ < momentToSee) return;
    for (const Node3D* hit = event.hit; hit; hit = hit->parent())
        if (hit == this) return;
    close();
}
