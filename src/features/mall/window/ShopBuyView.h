#pragma once
#include "gamedata/ShopVo.h"
#include "net/BaseControl.h"
#include "npc_shangdian_goumaiUI.h"
#include "screens/widgets/ShopNumControl.h"

// The window in which the player chooses how many items he buys in a shop. Only scripts use it, with
// ShopBuyView.showData(offer). The game's own shops use the window of the mall.
class ShopBuyView : public npc_shangdian_goumaiUI {
public:
    ShopBuyView();
    void showData(const ShopVo& entry);
    void setMaxNum(int n) { count_.MaxNum = n; }

private:
    void change();
    void buy();
    static void order(const ShopVo& wanted);

    ShopVo vo_;
    ShopNumControl count_{moreButton, lessButton, countInput, then(&ShopBuyView::change)};
    BaseControl server_;
};
