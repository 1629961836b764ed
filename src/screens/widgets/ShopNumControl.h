#pragma once
#include "base/owner.h"

class Label;
class UIButton;

// How many: a field, or a mere label, with a button for more and one for less. It stays between 1 and `MaxNum`; only
// who types may come down to what an empty field stands for.
class ShopNumControl : public Owner {
public:
    // The handler is called after each change, also when a button couldn't change anything.
    ShopNumControl(UIButton& add, UIButton& jian, Label& lab, Callback handler = {});

    int getNum() const { return num_; }
    void setNum(int n);
    int MaxNum = 99;
    int stepSize = 1;            // what a button adds or takes, and the least that it leaves
    std::optional<int> emptied;  // what an empty field stands for when it is left; else it stays as it was

private:
    void step(int by);
    void typed();
    void show();

    Label& lab_;
    Callback handler_;
    int num_ = 1;
};
