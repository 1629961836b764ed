#include "fuli_baoxiangUI.h"
#include "fulibaoxiang_listUI.h"
#include "gamedata/DateUtil.h"
#include "gamedata/MoneyUtil.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/texts.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/ObjFilterUtil.h"
#include "velm/OfferRow.h"

namespace {

constexpr int32_t buyText = 21029;

// The parts of the text that a box has in its row: the skin of its picture, the skin of its headline, and its name.
enum PartOfText { Picture, Headline, Name };

// A row in the list of boxes.
struct XinFuLiBaoXiangListItem : fulibaoxiang_listUI {
    void dataSource(const ShownRow& box) {
        nameLabel.text(box.part(Name));
        boxImage.skin(box.part(Picture));
        showTishi(*this, box.isDue(), width() - 24, 0);
    }
};

// The page of an activity with boxes (福利宝箱), which the player can take again after some days. In one activity the
// boxes are gifts, in another one they are sold.
class XinFuliBaoXiangView : public fuli_baoxiangUI, public ActivityRowsPanel {
public:
    XinFuliBaoXiangView() {
        rewards_.targetObj(rewardImage);
        boxList.selectHandler(then(&XinFuliBaoXiangView::showBox));
        click(takeButton, &XinFuliBaoXiangView::takeOrBuy);
    }
    void clears() override { countdown_.stop(); }

private:
    bool isSold() const { return hid_ == XinHuoDongGanS::FuLiLibaoId2; }
    void redraw() override {
        boxList.array<XinFuLiBaoXiangListItem>(rows());
        boxList.keep();
    }
    void showBox(int index) {
        auto* box = boxList.getItem<ShownRow>(index);
        if (!box) return;
        int32_t daysOfRound = box->data["kf_day"][1].i();
        countdown_.start(secondsLeft(daysOfRound));
        headlineImage.skin(box->part(Headline));
        boxImage.skin(box->part(Picture));
        setAwaditem(rewards_, withoutFirst(box->data["award_items"]), withoutFirst(box->data["award_num"]));
        showButton(*box);
    }
    // Shows the price and the button to take or to buy the box. If the player has taken it already, he sees that
    // instead.
    void showButton(const ShownRow& box) {
        bool canClaim = !isSold() && box.isDue();
        priceLabel.text(box.data["special_condition"].s());
        showIf(isSold(), ingotIcon, priceLabel);
        showIf(!isSold(), freeLabel);
        showIf(!box.isDone(), takeButton);
        showIf(box.isDone(), doneImage);
        doneImage.skin(isSold() ? "png.zi.yigoumai" : "png.zi.yilingqu");
        takeButton.label(language(isSold() ? buyText : Texts::claim));
        takeButton.disabled(!isSold() && !canClaim);
        ObjFilterUtil::showEffect(takeButton, canClaim);
    }
    // The first item in a box isn't shown, so that it is a surprise.
    static Value withoutFirst(const Value& list) {
        Value others = Value::list();
        for (int i = 1; i < static_cast<int>(list.size()); ++i) others.push(list[i]);
        return others;
    }
    // The seconds until the next round begins, in which the player can take the box again.
    static int64_t secondsLeft(int32_t daysOfRound) {
        constexpr int32_t endless = 999999, week = 7;
        if (daysOfRound <= 0 || daysOfRound >= endless) daysOfRound = week;
        int32_t day = DateUtil::Mydays() % daysOfRound;
        if (day == 0) day = daysOfRound;
        return DateUtil::shenyutimeNums(day, daysOfRound);
    }
    void takeOrBuy() {
        auto* box = boxList.selectedItem<ShownRow>();
        if (!box) return;
        if (isSold()) MessageAlert({askToBuy, *box}, {.cancel = true});
        else box->claim();
    }
    static Asking askToBuy(const ShownRow& box) {
        return box.asking(language(Texts::askToBuy, Deal::sum, 1, box.part(Name)),
                          {MoneyUtil::Yuanbao, box.data.d("special_condition"), false});
    }

    BaseBoxpanel& rewards_ = addOver<BaseBoxpanel>(rewardImage, 4, 2, SlotLook{.offx = 7, .offy = 8});
    Countdown countdown_{timeLabel, DateUtil::getPeriodTimes2};
};
const ActivityKind<XinFuliBaoXiangView> xinFuliBaoXiangView(46);
const OfferRow<XinFuLiBaoXiangListItem, ShownRow> boxRow;

}  // namespace
