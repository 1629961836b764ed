#pragma once
#include "base/order.h"
#include "chaifenUI.h"
#include "screens/widgets/ShopNumControl.h"

// Asks how many of a stack: session<MobileSplitView>().showData(item, {Events::takeItem, OwnSlot(*item)}, 7).
class MobileSplitView : public chaifenUI {
public:
    MobileSplitView();
    void setMaxNum(int n) { count_.MaxNum = n; }
    void showData(const std::shared_ptr<const DragVO>& item, CountOrder ok, int count = 1);

private:
    ShopNumControl count_{but_jia, but_jiang, text_number};
    CountOrder ok_;
};
