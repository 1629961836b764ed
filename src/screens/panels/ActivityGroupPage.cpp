#include "screens/panels/ActivityGroupPage.h"

ActivityGroupPage::ActivityGroupPage(int32_t panelType, Event claimed)
    : menu_(btnbox, page, claimed), panelType_(panelType) {
    addEvent("return_xinhuodonglist", [this] { menu_.refresh(); });
}

void ActivityGroupPage::showGroup(int32_t hid, bool keepsOver) {
    menu_.show(panelType_, keepsOver);
    showIf(menu_.isEmpty(), zanwu);
    if (hid) menu_.select(hid);
}
