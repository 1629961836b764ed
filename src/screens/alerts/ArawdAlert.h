#pragma once
#include "saodangUI.h"
#include "screens/alerts/alerts.h"
#include "screens/widgets/BaseBoxpanel.h"

class Value;

// Shows a reward before the player takes it. There may be a second button, which usually takes a larger reward for a
// price.
class ArawdAlert : public saodangUI {
public:
    ArawdAlert();
    // `items` and `counts` are two lists of the same length, as in tables. `ok` takes the reward, `second` is the
    // question behind the second button. An empty text shows the usual congratulation.
    void setData(const Value& items, const Value& counts, Order ok, Rule second = {}, const std::string& text = {});

private:
    const std::string usualText_ = titleLabel.text();
    const double takeButtonX_ = takeButton.x();  // beside the second button
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(awardsPlaceholder, 3, 1, SlotLook{.offx = 10});
    Order ok_;
    Rule second_;
    std::string shownQuestion_;  // the text of `second_` that the player has read
};
