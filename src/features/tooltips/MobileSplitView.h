#pragma once
#include "base/order.h"
#include "chaifenUI.h"
#include "screens/widgets/ShopNumControl.h"

// The window in which the player chooses how many items of a stack he moves or splits off:
//   session<MobileSplitView>().showData(item, {Events::takeItem, OwnSlot(*item)}, 7);
class MobileSplitView : public chaifenUI {
public:
    MobileSplitView();
    void setMaxNum(int n) { count_.MaxNum = n; }
    void showData(const std::shared_ptr<const DragVO>& item, CountOrder ok, int count = 1);

private:
    ShopNumControl count_{moreButton, lessButton, countInput};
    CountOrder ok_;
};
