#pragma once
#include "base/order.h"
#include "piliangsyUI.h"
#include "screens/widgets/ShopNumControl.h"

// Asks how many of a stack are to be used, at first all of them, or how many of a thing are to be made.
class PiLiangUserAlert : public piliangsyUI {
public:
    PiLiangUserAlert();
    using PriceOf = Finished<std::string, int32_t>;
    void showPane(CountOrder ok, const std::shared_ptr<const DragVO>& item, int count);                 // to use
    void showPane(CountOrder ok, const std::shared_ptr<const DragVO>& item, int count, PriceOf price);  // to make

private:
    void show(CountOrder ok, const std::shared_ptr<const DragVO>& item, int count);
    std::string price() const;

    ShopNumControl count_{but_jia, but_jiang, text_num, then([this] { lab_jiage.text(price()); })};
    CountOrder ok_;
    PriceOf price_;
};
