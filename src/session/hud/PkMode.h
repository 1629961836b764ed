#pragma once
#include "net/BaseControl.h"
#include "velm/UIBase3D.h"

class NewbieView;
class zhukongUI;
struct PKmoshi;
struct UIMouseEvent;

// A view that a button opens over the main screen. It closes when the player taps the button again, or anything outside
// the view.
class ButtonPopup : public Owner {
public:
    ButtonPopup(UIBase3D& button, std::shared_ptr<UIBase3D> view);
    ~ButtonPopup() override { view_->removeSelf(); }

    bool isOpen() const { return view_->parent(); }
    void toggle();
    void close();

private:
    void touched(const UIMouseEvent& touch);

    UIBase3D& button_;
    std::shared_ptr<UIBase3D> view_;
};

// The button that shows the player's fight mode (PK mode), which says whom he can attack. It opens a menu with all
// modes.
class PkMode : public BaseControl {
public:
    explicit PkMode(zhukongUI& panel);

    void removeMoshi() { popup_.close(); }  // closes the menu

private:
    void showMoShis();
    void PkbutClick(int mode);
    void ChangePackState(int mode);
    void show(int mode);
    void restState();
    void showPknewBie();
    void endHint();

    zhukongUI& panel_;
    std::shared_ptr<PKmoshi> menu_;
    ButtonPopup popup_;
    // An arrow that points to the button when the player can't attack another player because he is in the peace mode.
    // It is shown once.
    std::shared_ptr<NewbieView> hint_;
};
