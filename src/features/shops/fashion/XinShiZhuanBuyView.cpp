#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "huodong_shizhuanggoumaiUI.h"
#include "screens/panels/ActivityRowsPanel.h"

namespace {

constexpr int32_t askToBuy = 170032;

// An outfit that is sold for some days, for men or for women.
class XinShiZhuanBuyView : public huodong_shizhuanggoumaiUI, public ActivityRowsPanel {
public:
    XinShiZhuanBuyView() { click(but_goumai, &XinShiZhuanBuyView::ask); }

private:
    void redraw() override {
        auto row = introduce(tiaojian, time);
        if (!row) return;
        offer_ = *row;
        yuanbao.text(offer_.data["consume_num"][0].s());
        lab_name.text(nameOfOutfit());
        img_item.show(outfit());
        showIf(DateUtil::kfDayNum() + 1 < offer_.data.i("get_condition1_num"), shizhuang_shang);
        but_goumai.disabled(offer_.isDone());
        but_goumai.label(offer_.isDone() ? "已购买" : "购买");
        view_model.show(std::to_string(outfit()));
    }
    int32_t outfit() const { return offer_.data["award_items"][myself().gender - 1].i(); }
    std::string nameOfOutfit() const { return table("item")[outfit()].s("name"); }

    void ask() {
        if (offer_.data.isNull()) return;
        auto buying = [](const ShownRow& offer, const std::string& name) {
            return offer.asking(language(askToBuy, Deal::sum, name),
                                {offer.data["consume_item"][0].i(), offer.data["consume_num"][0].d()});
        };
        MessageAlert({buying, offer_, nameOfOutfit()}, {.cancel = true});
    }

    ShownRow offer_;
};
const ActivityKind<XinShiZhuanBuyView> xinShiZhuanBuyView(45);

}  // namespace
