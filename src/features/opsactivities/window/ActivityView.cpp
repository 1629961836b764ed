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

// The operator's window: a list of the running activities, and beside it the page of the selected one. There are two
// such windows, because the activities for a festival have their own.
struct ActivityView : huodongchuangkouUI {
    static constexpr int32_t firstType = 100;  // a smaller index of the window is a place in its list
    std::vector<ActivityVO> activities;
    bool isFestive = false;
    int32_t selectedId = 0;
    int32_t wantedType = 0;    // the type to select as soon as such an activity is in the list; 0 for none
    UIBase3D* page = nullptr;  // belongs to the session, which keeps one page for each type

    ActivityView() {
        activityList.selectHandler(then(&ActivityView::select));
        redrawOn(Events::upDateActivitybtn, &ActivityView::updateList);
        // Ingots that the player buys or spends count in some activities. The server has counted them after this time.
        constexpr int untilCounted = 200;
        addEvent(Events::player_money_update,
                 [this] { doOnce(untilCounted, [] { SendEvent(Events::houtaihuodong_duanxian); }); });
    }
    void startOver() override {
        int32_t type = requestedType();
        isFestive = type == ActivityVO::Festive;
        selectedId = 0;
        wantedType = type;
    }
    // The type for which the window was opened, or 0. The game gives it in an ActivityTag, scripts as a number.
    int32_t requestedType() const {
        if (auto* request = std::any_cast<ActivityTag>(&tag)) return request->hid;
        if (auto* type = std::any_cast<int32_t>(&tag)) return *type;
        return index > firstType ? index : 0;
    }
    void opened() override {
        readActivities();
        if (!selectedId) selectFirstClaimable();
        SendEvent(Events::houtaihuodong_duanxian);
        redraw();
        activityList.scrollTo(std::max(0, activityList.selectedIndex()));
    }
    // When all activities with a red dot are below the visible part of the list, the first of them is selected.
    void selectFirstClaimable() {
        auto isClaimable = [](const ActivityVO& activity) {
            return session<ActivityControlS>().isClaimable(activity.id);
        };
        int place = indexOf(activities, true, isClaimable);
        if (place >= activityList.repeatY()) selectedId = activities[static_cast<size_t>(place)].id;
    }

    void updateList() {
        readActivities();
        if (activities.empty()) close();
        else redraw();
    }
    void readActivities() {
        activities = session<ActivityControlS>().shown(isFestive);
        if (auto* wanted = findIn(activities, wantedType, &ActivityVO::type)) {
            selectedId = wanted->id;
            wantedType = 0;
        }
    }
    void redraw() {
        showIf(activities.empty(), noActivityImage);
        const std::string& titleSkin = session<ActivityControlS>().titleSkin;
        if (!titleSkin.empty()) titleImage.skin(titleSkin);
        showIf(titleSkin.empty(), titleLabel);
        showIf(!titleSkin.empty(), titleImage);
        activityList.array<ActivityListItem>(activities);
        activityList.choose(std::max(indexOf(activities, selectedId, &ActivityVO::id), 0));
    }
    void select(int place) {
        if (place < 0 || place >= static_cast<int>(activities.size())) return;
        const ActivityVO activity = activities[static_cast<size_t>(place)];
        bool isOther = selectedId != activity.id;
        selectedId = activity.id;
        session<ActivityControlS>().see(activity.type);
        auto* next = dynamic_cast<UIBase3D*>(session().getInstanceScript(ActivityTabs::of(activity.type).page));
        if (next) showPage(*next, activity, isOther);
    }
    // Two activities of the same type share a page. When the player changes between them (`isOther`), the page is
    // removed for a moment, so that it starts anew.
    void showPage(UIBase3D& next, const ActivityVO& activity, bool isOther) {
        if (page && (page != &next || isOther)) page->removeSelf();
        page = &next;
        page->setPosition(pageView.x(), pageView.y());
        if (page->parent() != this) addChild(*page);  // another window may have taken it
        page->dataSource(Extension::isByScript(*page) ? toValue(scriptRecordOf(activity)) : Value(activity.id));
    }
};

const Registered<ActivityView> moneyactivity("moneyactivity");
const OfferRow<ActivityListItem, ActivityVO> activityButton;

}  // namespace
