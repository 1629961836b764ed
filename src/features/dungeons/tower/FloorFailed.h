#pragma once
#include "base/order.h"
#include "tongtianta_shibaiUI.h"

// The window after a lost fight for a floor. It has links to places where the player can become stronger. After some
// seconds he is led out.
class FloorFailed : public tongtianta_shibaiUI {
public:
    void show() override;

protected:
    explicit FloorFailed(Order leave, std::string_view document = "tongtianta_shibai");

private:
    const Order leave_;
};
