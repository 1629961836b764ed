/*
 * Fills and opens a reward window that the whole session shares. setData stores the order of the
 * first button and the rule of the second, and remembers the question's text as shown. A tap on
 * the second button hands that text to agree, which evaluates the rule again and compares the two.
 */
#include "screens/alerts/ArawdAlert.h"

#include "gamedata/ErrorUtil.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"

constexpr int32_t priceText = 21137;

ArawdAlert::ArawdAlert() {
    closeOther = false;
    award_.targetObj(0, width());
    click(takeButton, [this] {
        // Closes first, because a close after the order would also shut a new reward that the
        // order shows in this same window.
        close();
        ok_();
    });
    click(secondButton, [this] {
        close();
        agree(shownQuestion_, second_);
    });
}

void ArawdAlert::setData(const Value& items, const Value& counts, Order ok, Rule second, const std::string& text) {
    setAwaditem(award_, items, counts, false);
    titleLabel.text(text.empty() ? usualText_ : text);
    ok_ = std::move(ok);
    second_ = std::move(second);
    Asking asking = second_();
    shownQuestion_ = asking.text;
    priceLabel.text(language(priceText, asking.cost.price().amount));
    showIf(static_cast<bool>(second_), priceImage, priceLabel, secondButton);
    // Without a second button the first one is centred: in a width of 400 a button of 100 goes to
    // x = 150.
    takeButton.x(second_ ? takeButtonX_ : (width() - takeButton.width()) / 2);
    if (!isPopup()) popup();
}

// Scripts pass the price of the second button as a text, and an order in place of a question.
static const OfferAs rewardForScripts(
    "ArawdAlert.setData",
    [](Value items, Value counts, Order ok, Order second, std::string text, std::string price) {
        auto& alert = session<ArawdAlert>();
        auto taking = [](const Order& second) -> Asking { return {.yes = second}; };
        alert.setData(items, counts, ok, second ? Rule(taking, second) : Rule(), text);
        // Has to follow setData, which writes a price from the question's cost, and a script's
        // order comes without one.
        alert.priceLabel.text(price);
        showIf(!price.empty(), alert.priceImage, alert.priceLabel);
    },
    nullptr, nullptr, "", "");
