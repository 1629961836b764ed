#pragma once
#include "net/BaseControl.h"

#include <memory>

struct PKmoshi;
struct UIMouseEvent;
class zhukongUI;

// Whom the player fights: a button that shows it, and a menu to choose from.
class PkMode : public BaseControl {
public:
    explicit PkMode(zhukongUI& panel);
    ~PkMode() override;

    void removeMoshi();

private:
    void showMoShis();
    void PkbutClick(int mode);
    void ChangePackState(int mode);
    void show(int mode);
    void restState();
    void touched(const UIMouseEvent& touch);

    zhukongUI& panel_;
    std::shared_ptr<PKmoshi> menu_;
};
