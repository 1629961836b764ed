#include "screens/alerts/ArawdAlert.h"

#include "gamedata/ErrorUtil.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"

constexpr int32_t priceText = 21137;

ArawdAlert::ArawdAlert() {
    closeOther = false;
    award_.targetObj(0, width());
    click(but_2, [this] {
        close();
        ok_();
    });
    click(but_1, [this] {
        close();
        agree(shownQuestion_, second_);
    });
}

void ArawdAlert::setData(const Value& items, const Value& counts, Order ok, Rule second, const std::string& text) {
    setAwaditem(award_, items, counts, false);
    lab_sd.text(text.empty() ? usualText_ : text);
    ok_ = std::move(ok);
    second_ = std::move(second);
    Asking asking = second_();
    shownQuestion_ = asking.text;
    lab_sdyuanbao.text(language(priceText, asking.cost.price().amount));
    showIf(static_cast<bool>(second_), yuanbao, lab_sdyuanbao, but_1);
    but_2.x(second_ ? takeButtonX_ : (width() - but_2.width()) / 2);
    if (!isPopup()) popup();
}

// Scripts pass the price of the second button as a text, and an order in place of a question.
static const OfferAs rewardForScripts(
    "ArawdAlert.setData",
    [](Value items, Value counts, Order ok, Order second, std::string text, std::string price) {
        auto& alert = session<ArawdAlert>();
        auto taking = [](const Order& second) -> Asking { return {.yes = second}; };
        alert.setData(items, counts, ok, second ? Rule(taking, second) : Rule(), text);
        alert.lab_sdyuanbao.text(price);
        showIf(!price.empty(), alert.yuanbao, alert.lab_sdyuanbao);
    },
    nullptr, nullptr, "", "");
