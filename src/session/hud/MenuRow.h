#pragma once
#include "velm/View.h"

class MZhuTishi3DS;
class zhukongUI;
struct MenuButton;

// The buttons that open the player's screens. Three of them open rows of more, which fill as he gets on.
class MenuRow : public Owner {
public:
    MenuRow(zhukongUI& panel, MZhuTishi3DS& prompts);

    bool isOpen() const { return menubutVis_; }
    void sheButVis(bool expand, bool tween = true);
    // From the orb and the buttons beside it, and by itself after a while. Some battles keep it closed.
    void toggle();
    // The panel has gone or come back.
    void panelShown(bool on);

private:
    struct SubRow {
        View& view;
        UIBase3D &ground, &pointer;
        double centre;  // above the button that opens it
        int count = 0;
    };
    using Buttons = std::vector<const MenuButton*>;
    Buttons unlocked() const;
    void fillRows(const Buttons& shown);
    void place(SubRow& row, UIBase3D& button);
    bool isCovered(const SubRow& row) const;
    void openRow(size_t index);
    void openView(size_t entry);
    void closeRows();
    void closeRanks();
    void stayOpen();

    zhukongUI& panel_;
    MZhuTishi3DS& prompts_;
    const std::vector<Value> features_;  // their rows of the table, the ones that open early first
    std::vector<SubRow> rows_;
    bool menubutVis_ = false;
};
