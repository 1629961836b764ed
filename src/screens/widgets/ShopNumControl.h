#pragma once
#include "base/owner.h"

class Label;
class UIButton;

// Lets the player choose a number, for example how many items he buys. There is a text field or a label with the
// number, and two buttons that change it. The number is at least 1 and at most `MaxNum`. If `emptied` is set, that is
// the lowest number which the player can type.
class ShopNumControl : public Owner {
public:
    // `add` increases the number, `jian` decreases it. The handler is called after each tap and each change.
    ShopNumControl(UIButton& add, UIButton& jian, Label& lab, Callback handler = {});

    int getNum() const { return num_; }
    void setNum(int n);
    int MaxNum = 99;
    int stepSize = 1;  // by how much a button changes the number, and the lowest number that it sets
    std::optional<int>
        emptied;  // the number for a field that the player leaves empty; without it the last number returns

private:
    void step(int by);
    void typed();
    void fieldLeft();
    void show();

    Label& lab_;
    Callback handler_;
    int num_ = 1;
};
