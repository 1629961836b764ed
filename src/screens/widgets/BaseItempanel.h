#pragma once
#include "screens/widgets/BaseBoxpanel.h"

// A grid of slots whose items can be dragged. In some screens a tap chooses one, and all can show whether
// they are better than what is worn.
class BaseItempanel : public BaseBoxpanel {
public:
    // `itemFrom` says where the slots stand: "beibao", "hcangku" and "jiaoyi" let choose.
    BaseItempanel(const std::string& itemFrom, int row, int col,
                  SlotLook look = {.offx = 7, .offy = 7, .showsEmpty = true});

    bool isSelse = true;  // whether any may be chosen
    void clearSelected();
    void isShowJianTou(bool on);

protected:
    void tapped(Basebox& slot) override;

private:
    Image& frame_ = add<Image>();
};
