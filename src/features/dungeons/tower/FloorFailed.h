#pragma once
#include "base/order.h"
#include "tongtianta_shibaiUI.h"

// The fight for a floor is lost. Leads out after some seconds, and before that to what makes one stronger.
class FloorFailed : public tongtianta_shibaiUI {
public:
    void show() override;

protected:
    explicit FloorFailed(Order leave, std::string_view document = "tongtianta_shibai");

private:
    const Order leave_;
};
