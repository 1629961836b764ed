#pragma once
#include "base/order.h"
#include "saodangUI.h"
#include "screens/widgets/BaseBoxpanel.h"

class Value;

// A reward before it is taken, with one button or with two: the second one usually brings more, for a price.
class ArawdAlert : public saodangUI {
public:
    ArawdAlert();
    // Lists as tables have them. Without a text it says the usual.
    void setData(const Value& items, const Value& counts, Order ok, Order second = {}, const std::string& text = {},
                 const std::string& price = {});

private:
    void btnClick(int index);

    const std::string usual_ = lab_sd.text();
    const double place_ = but_2.x();
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(img_wp1, 3, 1, SlotLook{.offx = 10});
    Order handlers_[2];
};
