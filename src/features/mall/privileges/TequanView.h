#pragma once
#include "features/mall/privileges/Privileges.h"
#include "tequanUI.h"

// The levels of privileges, three beside each other. They come with what the player buys.
class TequanView : public tequanUI {
public:
    TequanView();
    void addedToStage() override;

private:
    void upDateTeQuan();
    void showCards(int first);
    void showNext();

    int first_ = 0;
};
