#include "features/items/use/PiLiangUserAlert.h"

#include "gamedata/ColorUtil.h"
#include "gamedata/DragVO.h"
#include "gamedata/ErrorUtil.h"
#include "screens/alerts/Agreed.h"
#include "script/Offer.h"

static constexpr int32_t enterNumber = 215425;

PiLiangUserAlert::PiLiangUserAlert() {
    closeOther = false;
    img_item.showTips = false;
    count_.emptied = 1;
    click(btn_zuidashuliang, [this] { count_.setNum(count_.MaxNum); });
    click(but_goumai, [this] {
        close();
        Agreed agreed(label_item.text() + text_num.text() + " " + lab_jiage.text());
        ok_(count_.getNum());
    });
}

void PiLiangUserAlert::showPane(CountOrder ok, const std::shared_ptr<const DragVO>& item, int count) {
    price_ = {};
    lab_name.text("批量使用");
    but_goumai.label("使用");
    show(std::move(ok), item, count);
    count_.setNum(count);
}
void PiLiangUserAlert::showPane(CountOrder ok, const std::shared_ptr<const DragVO>& item, int count, PriceOf price) {
    price_ = std::move(price);
    lab_name.text(language(enterNumber));
    but_goumai.label("合成");
    show(std::move(ok), item, count);
    count_.setNum(1);
}

void PiLiangUserAlert::show(CountOrder ok, const std::shared_ptr<const DragVO>& item, int count) {
    auto* props = dynamic_cast<const PropsVO*>(item.get());
    ok_ = std::move(ok);
    label_item.text(props ? ColorUtil::nameOf(*props) : "");
    img_item.data(item);
    count_.MaxNum = count;
    lable_shuliang.text(std::to_string(count));
    popup();
}
std::string PiLiangUserAlert::price() const {
    std::string price = price_(count_.getNum());
    return price.empty() ? "" : "花费" + price;
}

// For scripts. Who is asked how many to make sees no item.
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
         session<PiLiangUserAlert>().showPane(tell(ok), nullptr, most, PiLiangUserAlert::PriceOf());
     }},
};
