#include "screens/widgets/ShopNumControl.h"

#include "base/number.h"
#include "script/Offer.h"
#include "velm/TextInput.h"
#include "velm/UIButton.h"

ShopNumControl::ShopNumControl(UIButton& add, UIButton& jian, Label& lab, Callback handler)
    : lab_(lab), handler_(std::move(handler)) {
    add.clickHandler(then([this] { step(stepSize); }));
    jian.clickHandler(then([this] { step(-stepSize); }));
    lab.addEventListener(UIEvent::change, then(&ShopNumControl::typed));
    lab.addEventListener(UIEvent::focusIn, then([this] { lab_.text(""); }));
    lab.addEventListener(UIEvent::focusOut, then(&ShopNumControl::fieldLeft));
    lab.text("1");
}

void ShopNumControl::step(int by) { setNum(std::clamp(num_ + by, stepSize, std::max(MaxNum, stepSize))); }

void ShopNumControl::fieldLeft() {
    if (lab_.text().empty()) setNum(emptied.value_or(num_));
    else typed();
}

void ShopNumControl::typed() {
    if (lab_.text().empty()) return;  // the player has deleted the old number, and is about to type a new one
    setNum(std::clamp(toInt(toNumber(lab_.text())), emptied.value_or(1), std::max(MaxNum, 1)));
    show();
}

// Sets the number and calls the handler. While the player is typing in the field, its text stays as it is.
void ShopNumControl::setNum(int n) {
    num_ = n;
    if (TextInput::focused() != &lab_) show();
    handler_();
}

void ShopNumControl::show() {
    std::string text = std::to_string(num_);
    if (lab_.text() != text) lab_.text(text);
}

static const OfferAs countForScripts(
    "ShopNumControl.new",
    [](UIButton* add, UIButton* jian, Label* lab, Callback changed) -> std::shared_ptr<Owner> {
        if (!add || !jian || !lab) throw ScriptError("two buttons and a label are needed here");
        return make<ShopNumControl>(*add, *jian, *lab, changed);
    },
    nullptr);
static const Offer<&ShopNumControl::getNum, &ShopNumControl::setNum> countMembers;
static const OfferProperty countMost("MaxNum", &ShopNumControl::MaxNum);
