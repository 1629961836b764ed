#pragma once
#include "base/order.h"
#include "piliangsyUI.h"
#include "screens/widgets/ShopNumControl.h"

// Asks how many of a stack are to be used, at first all of them, or how many of a thing are to be made.
class PiLiangUserAlert : public piliangsyUI {
public:
    PiLiangUserAlert();
    enum Purpose { Use, Make };
    void showPane(CountOrder ok, const std::shared_ptr<const DragVO>& item, int count, Purpose purpose = Use);

private:
    ShopNumControl count_{but_jia, but_jiang, text_num};
    CountOrder ok_;
};
