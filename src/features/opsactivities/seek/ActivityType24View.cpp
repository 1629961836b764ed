#include "bubugaoshengUI.h"
#include "features/opsactivities/lottery/XinYunGouHaoLiJiLuView.h"
#include "features/opsactivities/seek/events.h"
#include "features/opsactivities/seek/messages.h"
#include "features/opsactivities/seek/PrizePreview.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/Definitions.h"
#include "screens/widgets/Basebox.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "velm/OfferRow.h"
#include "xzbzjilu_listUI.h"

namespace {

const Refusal rises(Silent, {Events::send_gaosheng_info});

constexpr int layers = 4, layerHeight = 114;

// Keeps the player's position on the stairs.
struct RiseControl : BaseControl {
    RiseState GaoSheng;

    RiseControl() {
        reply(Events::send_gaosheng_info, GaoSheng, Events::updata_gaosheng);
        reply(Events::send_gaosheng_award, [this](int32_t, int32_t) { start(); });
    }
    void start() override { SendEvent(Events::send_gaosheng_info); }
    // The row of a layer of the stairs, with its prizes and the price of a draw.
    const Value& layer(int32_t layer) const { return table("back_gaosheng")[GaoSheng.dangwei][layer]; }
    int32_t price() const { return layer(GaoSheng.ceng).i("recharge_num"); }
    // How often the player can draw, by the ingots that he has bought.
    int32_t draws() const {
        int32_t unusedIngots = GaoSheng.czmoney - GaoSheng.xhmoney;
        return price() > 0 ? std::max(0, unusedIngots / price()) : 0;
    }
};
RiseControl& rise() { return session<RiseControl>(); }

std::string wonText(const FoundItem& item) {
    return table("item")[item.itemId].s("name") + "x" + std::to_string(item.itemNum);
}
struct TPListItems : xzbzjilu_listUI {
    void dataSource(const FoundItem& item) { winLabel.fillIn(wonText(item)); }
};

// The page with stairs of prizes. A draw brings a prize of the layer on which the player stands, and can lift him to
// the next layer. He gets draws for the ingots that he buys.
struct ActivityType24View : ActivityPage<bubugaoshengUI> {
    const std::string drawText = drawButton.label();
    std::vector<Basebox*> slots[layers];

    ActivityType24View() {
        constexpr int slotsInLowestLayer = 3, slotWidth = 84, margin = 12;
        for (int layer = 0; layer < layers; ++layer)
            for (int slot = 0; slot < slotsInLowestLayer + layer; ++slot) {
                auto& prizeSlot = stairsBox.add<Basebox>();
                prizeSlot.setPosition(margin + slot * slotWidth, yOf(layer) + 10);
                slots[layer].push_back(&prizeSlot);
            }
        click(drawButton, [] { SendEvent(Events::send_gaosheng_award); });
        click(previewButton, [] { session<ActivityType23YuLanView>().setType23Data(AllitemList()); });
        addEvent(Events::updata_gaosheng, &ActivityType24View::UpDataGao);
    }
    // The prizes of all layers in one record, with the same columns as a row of the table.
    static Value AllitemList() {
        Value prizes;
        for (const char* column : {"award_item", "award_num", "show_item"}) {
            Value list;
            for (int layer = 0; layer < layers; ++layer)
                for (const Value& value : rise().layer(layer)[column].items()) list.push(value);
            prizes.set(column, list);
        }
        return prizes;
    }
    static int yOf(int layer) { return (layers - 1 - layer) * layerHeight; }
    void addedToStage() override { rise().start(); }
    void redraw() override {
        activityHead.show(activity);
        UpDataGao();
    }
    // Shows the prizes, the player's position and his draws.
    void UpDataGao() {
        for (int layer = 0; layer < layers; ++layer) {
            const Value& row = rise().layer(layer);
            showPrizes(slots[layer], row["show_item"], row["show_itemnum"]);
        }
        const RiseState& state = rise().GaoSheng;
        positionImage.setPosition(stairsBox.x() + 2, stairsBox.y() + yOf(state.ceng));
        boughtIngotsLabel.text(std::to_string(state.czmoney));
        priceLabel.fillIn(rise().price());
        showDraws(rise().draws());
        winList.array<TPListItems>(state.jilu);
    }
    void showDraws(int32_t draws) {
        constexpr int32_t noDrawText = 20087;
        drawsLabel.fillIn(draws);
        drawButton.label(draws ? drawText : language(noDrawText));
        drawButton.disabled(!draws);
        ObjFilterUtil::showEffect(drawButton, draws > 0);
    }
};

const OfferAs isRiseDue("XinHuoDongCotrol.bubuTishiBoo", Told{[] { return rise().draws() > 0; }});
const Controller<RiseControl> riseControl;
const ActivityTab<ActivityType24View> activityType24View(ActivityVO::Rise,
                                                         [](const ActivityVO&) { return rise().draws() > 0; });
const Offer<&RiseControl::GaoSheng> riseOnBlackboard("GlobalVar");

// For scripts.
const OfferRow<TPListItems, FoundItem> wonRow;
const Offer<&ActivityType24View::AllitemList> allPrizes;
const OfferAs showsWon("ActivityType24JiLuView.setDatas", [] {
    std::vector<std::string> lines;
    for (const FoundItem& item : rise().GaoSheng.jilu) lines.push_back(wonText(item));
    session<XinYunGouHaoLiJiLuView>().setData("获奖记录", lines);
});

}  // namespace
