#include "screens/panels/ActivityWindow.h"

#include "screens/panels/events.h"
#include "screens/panels/MenuParams.h"
#include "velm/anew.h"

ActivityWindow::ActivityWindow(std::string_view title, int32_t panelType, ClaimEvent claimed)
    : menu_(btnbox, page, zanwu, claimed), panelType_(panelType) {
    biaoti.text(title);
    addEvent(Events::return_xinhuodonglist, [this] { menu_.refresh(); });
}

void ActivityWindow::opened() {
    menu_.show(panelType_, true);
    if (isShownAnew) return;
    auto* wanted = std::any_cast<ActivityTag>(&tag);
    if (int32_t hid = wanted ? wanted->hid : index > 100 ? index : 0) menu_.select(hid);
}

void ActivityWindow::close(const std::string& type) {
    huodongjuanzhou_diUI::close(type);
    menu_.clears();
}
