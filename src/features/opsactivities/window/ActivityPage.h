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

// The page that shows a type of activities in the operator's window. Each page defines this at the end of its own file,
// for one type or for all types from the first to the last:
//   const ActivityTab<ActivityType5View> magicBox(503);
// `hasDot` decides about the red dot of the activity. Null means that there is a dot while a reward can be claimed.
struct ActivityTabRow {
    std::string_view page;  // the name of the page's class, which a package can replace by a class of its own
    bool (*hasDot)(const ActivityVO& activity);
};
struct ActivityTabs : Rows<ActivityTabs, std::pair<int32_t, int32_t>, ActivityTabRow> {
    using Rows::Rows;
    using HasDot = decltype(ActivityTabRow::hasDot);
    static constexpr int32_t usual = 1;  // the type whose page also shows all types that have no page
    // The page for a type. When several ranges of types contain it, the smallest range decides.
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

// A reward of an activity, as a record for the lists on its page.
struct ActivityRow {
    std::shared_ptr<const ActivityVO> activity = std::make_shared<const ActivityVO>();
    ActivityItemOV row;
    int32_t index = 0;  // the row's index in the activity, which claims send to the server

    RowKey key() const { return std::pair(activity->id, index); }
    ActivityUtil::State state() const { return ActivityUtil::getState(*activity, row); }
    // `count` is the number of gifts that are claimed together; 0 for rewards that can be claimed only once.
    void claim(int32_t count = 0) const { SendEvent(Events::GETACTIVITY_AWARD, activity->id, index, count); }
    ScriptValue make() const;  // the record for scripts
};
std::vector<ActivityRow> rowsOf(const ActivityVO& activity);
// The question before the player buys the item `cid` from this place of a shop. If the shop has other goods by now,
// there is no question, and the player is told so.
Asking buyingFrom(int32_t shop, int32_t place, int32_t cid);
void sortByState(std::vector<ActivityRow>& rows);

// The first item that the player's class and gender can use. Its id is 0 when there is none.
ItemCount firstSuited(const std::vector<ItemCount>& items);
// Shows the prizes of a draw in its slots: the item ids and the counts come from two columns of a table.
void showPrizes(const std::vector<Basebox*>& slots, const Value& items, const Value& counts);
// Marks the slots with items that the player has won. `won` has the ids of the items.
void markItems(BaseBoxpanel& slots, const std::vector<int32_t>& won);
// Gives a button for a reward the label of the reward's state, and enables it while the reward can be claimed.
void showClaim(UIButton& button, ActivityUtil::State state);
// Shows the state of a reward on its button. When the player has claimed the reward, the picture `done` is shown in
// place of the button.
void showClaim(UIButton& button, UIBase3D& done, ActivityUtil::State state);
// The fields for one place of a ranking: the player's name, and further texts if the server sends any. `info` of the
// activity has all places in one text: "name|id&&name|id".
std::vector<std::string_view> placeIn(const ActivityVO& activity, size_t place);
std::string share(int64_t part, int64_t whole);  // "3/10"
// Fills in the label's text "{0} has won {1}" with the player and the item of a record.
void showWin(UILabel& line, const ActivityRecord& record);

// The id of the activity that a page is to show. The game gives the page the id, a script gives it the whole record.
inline int32_t activityIn(const Value& given) { return given.i("id", given.i()); }
ScriptValue scriptRecordOf(const ActivityVO& activity);

// The base class of all pages in the operator's window. The window calls dataSource() with the activity's id when the
// page opens, and again whenever the activity has changed.
template <class Layout> class ActivityPage : public Layout {
public:
    using Layout::Layout;

    void dataSource(const Value& given) override {
        const ActivityVO* newState = session<ActivityControlS>().withId(activityIn(given));
        if (!newState) return;
        if (activity.id != newState->id) toTop(*this);
        activity = *newState;
        redraw();
        Extension::goOn(*this, "dataSource", {fromValue(given)});
    }

protected:
    virtual void redraw() = 0;

    ActivityVO activity;
};
