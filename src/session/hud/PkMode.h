#pragma once
#include "net/BaseControl.h"
#include "velm/UIBase3D.h"

class NewbieView;
class zhukongUI;
struct PKmoshi;
struct UIMouseEvent;

// What a button opens over the main screen. A tap elsewhere closes it, and so does one on the button.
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

// Whom the player fights: a button that shows it, and a menu to choose from.
class PkMode : public BaseControl {
public:
    explicit PkMode(zhukongUI& panel);

    void removeMoshi() { popup_.close(); }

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
    std::shared_ptr<NewbieView> hint_;  // shown once: why a player can't be struck
};
