#pragma once
#include "hanghui_cangkulistUI.h"
#include "hanghui_cangkutipsUI.h"

// A line of the list that folds out below a button.
struct HCangKuListItem : hanghui_cangkulistUI {
    void dataSource(const std::string& text) { lab_1.text(text); }
};

// As high as its entries.
inline void fillBox(hanghui_cangkutipsUI& box, const std::vector<std::string>& texts) {
    constexpr double line = 55, rim = 10;
    double room = line * static_cast<double>(texts.size());
    box.list_xz.repeatY(static_cast<int>(texts.size())), box.list_xz.height(room);
    box.bg.height(room + rim), box.height(room + rim);
    box.list_xz.clickRest = true;  // who chooses the same again wants the box to go as well
    box.list_xz.array<HCangKuListItem>(texts);
}
