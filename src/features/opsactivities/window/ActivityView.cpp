#include "base/lists.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/events.h"
#include "fuli_anniuUI.h"
#include "huodongchuangkouUI.h"
#include "screens/panels/MenuParams.h"
#include "screens/widgets/AddTishi.h"
#include "session/hud/events.h"
#include "velm/OfferRow.h"
#include "world/replication/events.h"

namespace {

struct ActivityListItem : fuli_anniuUI {
    void dataSource(const ActivityVO& activity) {
        lab_name.text(activity.name);
        followTishi(*this, width() - 24, 0, [id = activity.id] { return session<ActivityControlS>().isClaimable(id); });
    }
};

// The activities that the operator runs for some days: on the left their names, beside them the page of one.
struct ActivityView : huodongchuangkouUI {
    static constexpr int32_t firstId = 100;  // what is smaller is a place in the list
    static constexpr int untilCounted = 200;
    std::vector<ActivityVO> all;
    bool isFestive = false;
    int32_t selected = 0;      // its id
    int32_t wanted = 0;        // the type for which it was opened, until it is there
    UIBase3D* page = nullptr;  // the session keeps it

    ActivityView() {
        btnbox.selectHandler(then(&ActivityView::select));
        redrawOn(Events::upDateActivitybtn, &ActivityView::listChanged);
        // What he buys or spends counts, and may change his place.
        addEvent(Events::player_money_update,
                 [this] { doOnce(untilCounted, [] { SendEvent(Events::houtaihuodong_duanxian); }); });
    }
    void startOver() override {
        auto* asked = std::any_cast<ActivityTag>(&tag);
        auto* named = std::any_cast<int32_t>(&tag);  // by a script
        int32_t type = asked ? asked->hid : named ? *named : index > firstId ? index : 0;
        isFestive = type == ActivityVO::Festive;
        selected = 0;
        wanted = type;
    }
    void opened() override {
        renew();
        // Where all that calls stands farther down than he sees, it begins there.
        auto calls = [](const ActivityVO& activity) { return session<ActivityControlS>().isClaimable(activity.id); };
        int calling = indexOf(all, true, calls);
        if (!selected && calling >= btnbox.repeatY()) selected = all[static_cast<size_t>(calling)].id;
        SendEvent(Events::houtaihuodong_duanxian);
        redraw();
        btnbox.scrollTo(std::max(0, btnbox.selectedIndex()));
    }

    // With the last activity the window goes.
    void listChanged() {
        renew();
        all.empty() ? close() : redraw();
    }
    void renew() {
        all = session<ActivityControlS>().shown(isFestive);
        if (auto* first = findIn(all, wanted, &ActivityVO::type)) {
            selected = first->id;
            wanted = 0;
        }
    }
    void redraw() {
        showIf(all.empty(), zanwu);
        const std::string& title = session<ActivityControlS>().titleSkin;
        if (!title.empty()) tehuihaoli.skin(title);
        showIf(title.empty(), biaoti);
        showIf(!title.empty(), tehuihaoli);
        btnbox.array<ActivityListItem>(all);
        btnbox.choose(std::max(indexOf(all, selected, &ActivityVO::id), 0));
    }
    void select(int place) {
        if (place < 0 || place >= static_cast<int>(all.size())) return;
        const ActivityVO activity = all[static_cast<size_t>(place)];
        bool isOther = selected != activity.id;
        selected = activity.id;
        session<ActivityControlS>().see(activity.type);
        auto* next = dynamic_cast<UIBase3D*>(session().getInstanceScript(ActivityTabs::of(activity.type).page));
        if (!next) return;
        if (page && (page != next || isOther)) page->removeSelf();  // some kinds run twice
        page = next;
        page->setPosition(yemian.x(), yemian.y());
        if (page->parent() != this) addChild(*page);  // another window may have it
        page->dataSource(Extension::isByScript(*page) ? toValue(toldOf(activity)) : Value(activity.id));
    }
};

const Registered<ActivityView> moneyactivity("moneyactivity");
const OfferRow<ActivityListItem, ActivityVO> activityButton;

}  // namespace
