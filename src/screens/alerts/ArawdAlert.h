#pragma once
#include "saodangUI.h"
#include "screens/alerts/alerts.h"
#include "screens/widgets/BaseBoxpanel.h"

class Value;

// A reward before it is taken, with one button or with two: the second one usually brings more, for a price.
class ArawdAlert : public saodangUI {
public:
    ArawdAlert();
    // Lists as tables have them. Without a text it congratulates.
    void setData(const Value& items, const Value& counts, Order ok, Rule second = {}, const std::string& text = {});

private:
    const std::string usual_ = lab_sd.text();
    const double place_ = but_2.x();
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(img_wp1, 3, 1, SlotLook{.offx = 10});
    Order ok_;
    Rule second_;
    std::string asked_;
};
