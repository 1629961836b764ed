#include "screens/panels/ActivityWindow.h"

#include "screens/panels/events.h"
#include "screens/panels/MenuParams.h"

ActivityWindow::ActivityWindow(std::string_view title, int32_t panelType, ClaimEvent claimed)
    : menu_(btnbox, page, zanwu, claimed), panelType_(panelType) {
    biaoti.text(title);
    addEvent(Events::return_xinhuodonglist, [this] { menu_.refresh(); });
}

void ActivityWindow::opened() {
    menu_.show(panelType_, true);
    auto* wanted = std::any_cast<ActivityTag>(&tag);
    menu_.select(wanted ? wanted->hid : index > 100 ? index : 0);
}

void ActivityWindow::close(const std::string& type) {
    huodongjuanzhou_diUI::close(type);
    menu_.clears();
}
