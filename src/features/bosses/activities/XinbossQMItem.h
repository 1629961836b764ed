#pragma once
#include "fuli_anniuUI.h"
#include "screens/widgets/AddTishi.h"

// A page of an activity about bosses, and the button that leads to it.
struct BossPage {
    std::string name;
    bool isDue, isDone;  // something of it can be taken; all of it was
};
struct XinbossQMItem : fuli_anniuUI {
    void dataSource(const BossPage& page) {
        lab_name.text(page.name);
        showIf(page.isDone, yiwancheng);
        showTishi(*this, page.isDue, width() - 24, 0);
    }
    using fuli_anniuUI::dataSource;
};
