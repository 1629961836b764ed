#pragma once
#include "gamedata/ShopVo.h"
#include "net/BaseControl.h"
#include "npc_shangdian_goumaiUI.h"
#include "screens/widgets/ShopNumControl.h"

// Asks how many of something in a shop, and buys them there: session<ShopBuyView>().showData(entry). For scripts: our
// own shops sell in the window of the mall.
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
    ShopNumControl count_{but_jia, but_jiang, text_num, then(&ShopBuyView::change)};
    BaseControl server_;
};
