/*
 * Lets the player pick a number and hands it to the order that the caller passed. Both showPane()
 * overloads set the price and the labels, let show() fill in the item and the limit, and then set
 * the starting number. Confirming closes the window and calls the stored order with the chosen
 * number.
 */
#include "features/items/use/PiLiangUserAlert.h"

#include "gamedata/ColorUtil.h"
#include "gamedata/DragVO.h"
#include "gamedata/ErrorUtil.h"
#include "screens/alerts/Agreed.h"
#include "script/Offer.h"

PiLiangUserAlert::PiLiangUserAlert() {
    closeOther = false;
    itemSlot.showTips = false;
    count_.emptied = 1;
    click(mostButton, [this] { count_.setNum(count_.MaxNum); });
    click(okButton, [this] {
        close();
        // `agreed` lives until the order has returned, so the order runs while it exists.
        Agreed agreed(nameLabel.text() + countInput.text() + " " + priceLabel.text());
        ok_(count_.getNum());
    });
}

void PiLiangUserAlert::showPane(CountOrder ok, const std::shared_ptr<const DragVO>& item, int count) {
    // Replaces a price left from synthesizing, since one window serves both uses.
    price_ = {};
    titleLabel.text("批量使用");
    okButton.label("使用");
    show(std::move(ok), item, count);
    // show() must come first, as it sets the limit for this stack.
    count_.setNum(count);
}
void PiLiangUserAlert::showPane(CountOrder ok, const std::shared_ptr<const DragVO>& item, int count, PriceOf price) {
    price_ = std::move(price);
    constexpr int32_t enterNumber = 215425;
    titleLabel.text(language(enterNumber));
    okButton.label("合成");
    show(std::move(ok), item, count);
    count_.setNum(1);
}

void PiLiangUserAlert::show(CountOrder ok, const std::shared_ptr<const DragVO>& item, int count) {
    auto* props = dynamic_cast<const PropsVO*>(item.get());
    ok_ = std::move(ok);
    nameLabel.text(props ? ColorUtil::nameOf(*props) : "");
    itemSlot.data(item);
    count_.MaxNum = count;
    ownedLabel.text(std::to_string(count));
    popup();
}
std::string PiLiangUserAlert::price() const {
    std::string price = price_(count_.getNum());
    return price.empty() ? "" : "花费" + price;
}

// For scripts. Their window for synthesizing items shows no item.
static CountOrder tell(const Callback& ok) {
    return {[](const Callback& ok, int32_t count) { ok(count); }, ok};
}
static const OfferAs counts[] = {
    {"PiLiangUserAlert.showPane",
     [](Callback ok, std::shared_ptr<const DragVO> item, int count) {
         if (item) session<PiLiangUserAlert>().showPane(tell(ok), item, count);
     }},
    {"NewHeChengAlert.showPane",
     [](Callback ok, int most) {
         // The empty PriceOf picks the overload for synthesizing, so the number starts at 1.
         session<PiLiangUserAlert>().showPane(tell(ok), nullptr, most, PiLiangUserAlert::PriceOf());
     }},
};
