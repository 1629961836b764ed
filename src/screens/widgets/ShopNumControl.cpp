#include "screens/widgets/ShopNumControl.h"

#include "base/number.h"
#include "velm/TextInput.h"
#include "velm/UIButton.h"

ShopNumControl::ShopNumControl(UIButton& add, UIButton& jian, TextInput& lab, Callback handler)
    : lab_(lab), handler_(std::move(handler)) {
    add.clickHandler(then([this] { step(stepSize); }));
    jian.clickHandler(then([this] { step(-stepSize); }));
    lab.addEventListener(UIEvent::change, then(&ShopNumControl::typed));
    lab.addEventListener(UIEvent::focusIn, then([this] { lab_.text(""); }));
    lab.addEventListener(UIEvent::focusOut,
                         then([this] { setNum(lab_.text().empty() ? emptied.value_or(num_) : num_); }));
    lab.text("1");
}

void ShopNumControl::step(int by) { setNum(std::clamp(num_ + by, stepSize, std::max(MaxNum, stepSize))); }

// An empty field is on its way to a number.
void ShopNumControl::typed() {
    if (!lab_.text().empty()) setNum(std::clamp(toInt(toNumber(lab_.text())), 1, std::max(MaxNum, 1)));
}

void ShopNumControl::setNum(int n) {
    num_ = n;
    std::string text = std::to_string(n);
    if (lab_.text() != text) lab_.text(text);
    handler_();
}
