/*
 * Fills a row of rewards and two texts; a call while the window is open only replaces them.
 */
#include "features/tasks/escort/DartAlertView.h"

#include "screens/widgets/setAwaditem.h"

DartAlertView::DartAlertView() {
    closeOther = false;
    award_.setPosition(item1.x(), item1.y());
    award_.targetObj(0, width());
    // The row has taken its position from item1 by now, so the placeholders can go.
    for (Image* place : {&item1, &item2, &item3}) place->removeSelf();
    click(putong, [this] { close(); });
}

void DartAlertView::setData(const CartAward& award, const std::string& text, const std::string& second) {
    setAwaditem(award_, award.items, award.counts);
    name1.text(text), name2.text(second);
    if (!isPopup()) popup();
}
