#pragma once
#include "base/Rows.h"
#include "features/opsactivities/window/ActivityControlS.h"
#include "features/opsactivities/window/events.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/ActivityPanel.h"
#include "script/Extension.h"
#include "script/session.h"
#include "velm/RowKey.h"
#include "velm/UIBase3D.h"

class Basebox;
class BaseBoxpanel;
struct ActivityRecord;
class UIButton;
class UILabel;

// Which page shows an activity, and what else than rewards can wait in it. The page says so at the end of its own file,
// by the activity's type or from the first to the last type:
//   const ActivityTab<ActivityType5View> magicBox(503);
struct ActivityTabRow {
    std::string_view page;  // its class, for which a package may have one of its own
    bool (*hasDot)(const ActivityVO& activity);
};
struct ActivityTabs : Rows<ActivityTabs, std::pair<int32_t, int32_t>, ActivityTabRow> {
    using Rows::Rows;
    using HasDot = decltype(ActivityTabRow::hasDot);
    static constexpr int32_t usual = 1;  // its page shows all types that have none
    // The row for the fewest types: some have a page of their own among many that share one.
    static const ActivityTabRow& of(int32_t type);
};
template <class Page> struct ActivityTab : Registered<Page>, private ActivityTabs {
    explicit ActivityTab(int32_t type, HasDot hasDot = nullptr,
                         std::source_location at = std::source_location::current())
        : ActivityTab(type, type, hasDot, at) {}
    ActivityTab(int32_t first, int32_t last, HasDot hasDot = nullptr,
                std::source_location at = std::source_location::current())
        : ActivityTabs({first, last}, {className<Page>(), hasDot}, at) {}
};

// A row of a page, with the activity that it belongs to.
struct ActivityRow {
    std::shared_ptr<const ActivityVO> activity = std::make_shared<const ActivityVO>();
    ActivityItemOV row;
    int32_t index = 0;

    RowKey key() const { return std::pair(activity->id, index); }
    ActivityUtil::State state() const { return ActivityUtil::getState(*activity, row); }
    void claim(int32_t count = 0) const { SendEvent(Events::GETACTIVITY_AWARD, activity->id, index, count); }
    ScriptValue make() const;  // as scripts know it
};
std::vector<ActivityRow> rowsOf(const ActivityVO& activity);
// To buy what lies in a place of a shop, as long as the operator hasn't laid something else there.
Asking buyingFrom(int32_t shop, int32_t place, int32_t cid);
void sortByState(std::vector<ActivityRow>& rows);

// The first one that is for the player's class and gender; none has the id 0.
ItemCount firstSuited(const std::vector<ItemCount>& items);
// The prizes of a draw in the places that they have for good.
void showPrizes(const std::vector<Basebox*>& slots, const Value& items, const Value& counts);
// Marks the prizes that are won.
void markItems(BaseBoxpanel& slots, const std::vector<int32_t>& won);
// The button says how it stands, and makes room for `done` in the end.
void showClaim(UIButton& button, ActivityUtil::State state);
void showClaim(UIButton& button, UIBase3D& done, ActivityUtil::State state);
// Who has a place of a ranking: his name, and more where the server says it. The names come as one text:
// "name|id&&name|id".
std::vector<std::string_view> placeIn(const ActivityVO& activity, size_t place);
std::string share(int64_t part, int64_t whole);
// Who won what, in the places of "{0}" and "{1}".
void showWin(UILabel& line, const ActivityRecord& record);

// Scripts give a page the whole record, and get it.
inline int32_t activityIn(const Value& given) { return given.i("id", given.i()); }
ScriptValue toldOf(const ActivityVO& activity);

// A page of the window, which hands it the activity's id each time that something has changed.
template <class Layout> class ActivityPage : public Layout {
public:
    using Layout::Layout;

    void dataSource(const Value& given) override {
        const ActivityVO* known = session<ActivityControlS>().withId(activityIn(given));
        if (!known) return;
        if (activity.id != known->id) toTop(*this);
        activity = *known;
        redraw();
        Extension::goOn(*this, "dataSource", {fromValue(given)});
    }

protected:
    virtual void redraw() = 0;

    ActivityVO activity;
};
