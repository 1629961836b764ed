#pragma once
#include "base/Rows.h"
#include "script/registry.h"

#include <cstdint>

class UIBase3D;

// The page of an activity, beside the list of all of them. One page serves each activity of its kind.
class ActivityPanel {
public:
    virtual ~ActivityPanel() = default;

    // Shows this activity. The type of the window goes along with what is claimed.
    virtual void setDate(int32_t hid, int32_t ptype) = 0;
    // Its state has changed; `claimed` when that answers the player's own tap on this row.
    virtual void returnAward(int32_t /*hid*/, int32_t /*row*/, bool /*claimed*/) {}
    virtual void clears() {}
    int32_t shownActivity = 0;  // or the last one

    // Nothing when nobody has written it yet.
    static UIBase3D* of(int32_t hid);
    static UIBase3D* ofKind(int32_t kind);
    // The page that shows an activity, also while another one lies over it. None when nobody has opened it.
    static UIBase3D* showing(int32_t hid);
    // Shows the page of an activity in a place of its window, instead of the one that was there. The answer is the page
    // that is there now: nothing when nobody has written it.
    static UIBase3D* change(UIBase3D* before, UIBase3D& place, int32_t hid, int32_t ptype);
};

// One page shows several activities, one after the other: each begins at the top of its lists and texts.
void toTop(const UIBase3D& page);

// Which page serves a kind, by the number that the table "activity_info" has for it. It stands in the page's own file:
//   const ActivityKind<XinQiRiView> xinQiRiView(1);
struct ActivityKinds : Rows<ActivityKinds, int32_t, std::string_view> {
    using Rows::Rows;
};
template <class Page> struct ActivityKind : Registered<Page>, private ActivityKinds {
    explicit ActivityKind(int32_t kind, std::source_location at = std::source_location::current())
        : ActivityKinds(kind, className<Page>(), at) {}
};
