#pragma once
#include "net/BaseControl.h"
#include "session/hud/ButtonPopup.h"

struct PKmoshi;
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

    zhukongUI& panel_;
    std::shared_ptr<PKmoshi> menu_;
    ButtonPopup popup_;
};
