/*
 * Hands the window's layout parts to an ActivityMenu, which is filled on opening, refreshed by an
 * event and cleared on closing.
 */
#include "screens/panels/ActivityWindow.h"

#include "screens/panels/events.h"
#include "screens/panels/MenuParams.h"

ActivityWindow::ActivityWindow(std::string_view title, int32_t panelType, ClaimEvent claimed)
    : menu_(btnbox, page, zanwu, claimed), panelType_(panelType) {
    biaoti.text(title);
    addEvent(Events::return_xinhuodonglist, [this] { menu_.refresh(); });
}

void ActivityWindow::opened() {
    constexpr int firstActivity = 101;  // smaller indices are tabs
    // Must precede select(), which falls back to the first activity if the wanted one isn't
    // listed.
    menu_.show(panelType_, true);
    // A tag outranks the index. Index 3 becomes 0, which keeps the selection.
    if (auto* wanted = std::any_cast<ActivityTag>(&tag)) menu_.select(wanted->hid);
    else menu_.select(index >= firstActivity ? index : 0);
}

void ActivityWindow::close(const std::string& type) {
    huodongjuanzhou_diUI::close(type);
    menu_.clears();
}
