#pragma once
#include "base/Rows.h"
#include "script/registry.h"

#include <cstdint>

class UIBase3D;

// The page of an activity. All activities of the same kind share one page, which shows them one at a time.
class ActivityPanel {
public:
    virtual ~ActivityPanel() = default;

    // Shows this activity. `ptype` is the group of activities in the window; claims send it to the server.
    virtual void setDate(int32_t hid, int32_t ptype) = 0;
    // Called when the state of the shown activity has changed. `claimed` means that the player has just got the reward
    // of this row.
    virtual void returnAward(int32_t /*hid*/, int32_t /*row*/, bool /*claimed*/) {}
    virtual void clears() {}    // called when the page is replaced or its window closes
    int32_t shownActivity = 0;  // stays after the page was closed

    // The page for an activity, or for a kind of activities. Null when this kind has no page.
    static UIBase3D* of(int32_t hid);
    static UIBase3D* ofKind(int32_t kind);
    // The page that has shown this activity last, even if it isn't visible now. Null when it shows another activity.
    static UIBase3D* showing(int32_t hid);
    // Replaces the page `before` in a window by the page of another activity. `place` is the part of the window for
    // pages. Returns the new page, or null when this kind of activity has none.
    static UIBase3D* change(UIBase3D* before, UIBase3D& place, int32_t hid, int32_t ptype);
};

// Scrolls all lists and texts of a page to their top, before it shows another activity.
void toTop(const UIBase3D& page);

// The page for a kind of activities, by the kind's number in the table "activity_info". Each page defines this in its
// own file:
//   const ActivityKind<XinQiRiView> xinQiRiView(1);
struct ActivityKinds : Rows<ActivityKinds, int32_t, std::string_view> {
    using Rows::Rows;
};
template <class Page> struct ActivityKind : Registered<Page>, private ActivityKinds {
    explicit ActivityKind(int32_t kind, std::source_location at = std::source_location::current())
        : ActivityKinds(kind, className<Page>(), at) {}
};
