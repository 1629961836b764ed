#pragma once
#include "net/BaseControl.h"
#include "session/hud/ButtonPopup.h"

struct PKmoshi;
class NewbieView;
class zhukongUI;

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
