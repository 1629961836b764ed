#pragma once
#include "gamedata/ShopVo.h"
#include "screens/widgets/ProPanlView.h"
#include "shangcheng_shizhuangUI.h"

// Outfits in the mall: what each looks like and gives, and a button to buy it.
class ShopClothView : public shangcheng_shizhuangUI {
public:
    ShopClothView();
    void setListData(std::vector<ShopVo> offers);
    bool isFolded = false;  // only the button of the category is there

private:
    void fold();
    void select(int place);

    ProPanlView& attributes_ = add<ProPanlView>(view_sx);
};
