#pragma once
#include "piliangsyUI.h"
#include "screens/widgets/ShopNumControl.h"

// Asks how many of a stack are to be used; at first all of them.
class PiLiangUserAlert : public piliangsyUI {
public:
    PiLiangUserAlert();
    void showPane(Callback ok, const std::shared_ptr<const DragVO>& item, int count);

private:
    ShopNumControl count_{but_jia, but_jiang, text_num};
    Callback ok_;
};
