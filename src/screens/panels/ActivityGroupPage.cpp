/*
 * Hands the page's widgets to an ActivityMenu, which fills and refreshes them.
 */
#include "screens/panels/ActivityGroupPage.h"

#include "screens/panels/events.h"

ActivityGroupPage::ActivityGroupPage(int32_t panelType, ClaimEvent claimed)
    : menu_(btnbox, page, zanwu, claimed), panelType_(panelType) {
    addEvent(Events::return_xinhuodonglist, [this] { menu_.refresh(); });
}

void ActivityGroupPage::showGroup(int32_t hid, bool keepsOver) {
    // Must come first: select() looks up `hid` in the list filled here.
    menu_.show(panelType_, keepsOver);
    menu_.select(hid);
}
