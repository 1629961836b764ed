#pragma once
#include "velm/View.h"

class MZhuTishi3DS;
class zhukongUI;
struct MenuButton;

// The menu at the lower edge, with the buttons that open the player's panels. Three of its buttons unfold rows with
// more buttons, which appear as the player reaches their levels.
class MenuRow : public Owner {
public:
    MenuRow(zhukongUI& panel, MZhuTishi3DS& prompts);

    bool isOpen() const { return menubutVis_; }
    void sheButVis(bool expand, bool tween = true);
    // Opens or closes the menu. The globe and the arrows beside it call this, and the menu itself some seconds after
    // the last tap. In some battles it does nothing.
    void toggle();
    // The panel with the menu was shown or hidden.
    void panelShown(bool on);

private:
    // A row that unfolds above the menu.
    struct SubRow {
        View& view;
        UIBase3D &background, &pointer;
        double centre;  // the middle of the button that unfolds the row
        int count = 0;  // of its buttons
    };
    using Buttons = std::vector<const MenuButton*>;
    void addButtons();
    void addOpeners();
    Buttons unlocked() const;
    void fillRows(const Buttons& shown);
    void place(SubRow& row, UIBase3D& button);
    bool isCovered(const SubRow& row) const;
    void openRow(size_t index);
    void tellWhenOpens(size_t row) const;
    void openView(size_t entry);
    void menuMoved();
    void closeRows();
    void closeGaps();
    void stayOpen();

    zhukongUI& panel_;
    MZhuTishi3DS& prompts_;
    const std::vector<Value> features_;  // rows of the table of features, sorted by the level that they need
    std::vector<SubRow> rows_;           // in the order of MenuButton::Row
    bool menubutVis_ = false;
};
