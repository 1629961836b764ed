#pragma once
#include "fuli_anniuUI.h"
#include "screens/widgets/AddTishi.h"

// A tab in the list on the left side of an activity about bosses.
struct BossPage {
    std::string name;
    bool isDue;   // the player can take a reward on this page
    bool isDone;  // he has taken all of its rewards
};
struct XinbossQMItem : fuli_anniuUI {
    void dataSource(const BossPage& page) {
        lab_name.text(page.name);
        showIf(page.isDone, yiwancheng);
        showTishi(*this, page.isDue, width() - 24, 0);
    }
    using fuli_anniuUI::dataSource;
};
