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

constexpr int layers = 4, lineHeight = 114;

struct RiseControl : BaseControl {
    RiseState GaoSheng;

    RiseControl() {
        reply(Events::send_gaosheng_info, GaoSheng, Events::updata_gaosheng);
        reply(Events::send_gaosheng_award, [this](int32_t, int32_t) { start(); });
    }
    void start() override { SendEvent(Events::send_gaosheng_info); }
    const Value& layer(int32_t layer) const { return table("back_gaosheng")[GaoSheng.dangwei][layer]; }
    int32_t price() const { return layer(GaoSheng.ceng).i("recharge_num"); }
    int32_t draws() const { return price() > 0 ? std::max(0, (GaoSheng.czmoney - GaoSheng.xhmoney) / price()) : 0; }
};
RiseControl& rise() { return session<RiseControl>(); }

std::string wonText(const FoundItem& item) {
    return table("item")[item.itemId].s("name") + "x" + std::to_string(item.itemNum);
}
struct TPListItems : xzbzjilu_listUI {
    void dataSource(const FoundItem& item) { var_need.fillIn(wonText(item)); }
};

// Stairs of prizes. Who buys ingots draws from the step on which he stands, and may come to a higher one.
struct ActivityType24View : ActivityPage<bubugaoshengUI> {
    const std::string draw = but_cj.label();
    std::vector<Basebox*> places[layers];

    ActivityType24View() {
        for (int layer = 0; layer < layers; ++layer)
            for (int place = 0; place < 3 + layer; ++place) {
                places[layer].push_back(&pan.add<Basebox>());
                places[layer].back()->setPosition(12 + place * 84, yOf(layer) + 10);
            }
        click(but_cj, [] { SendEvent(Events::send_gaosheng_award); });
        click(btn_dh, [] { session<ActivityType23YuLanView>().setType23Data(AllitemList()); });
        addEvent(Events::updata_gaosheng, &ActivityType24View::UpDataGao);
    }
    static Value AllitemList() {
        Value all;
        for (const char* column : {"award_item", "award_num", "show_item"}) {
            Value list;
            for (int layer = 0; layer < layers; ++layer)
                for (const Value& value : rise().layer(layer)[column].items()) list.push(value);
            all.set(column, list);
        }
        return all;
    }
    static int yOf(int layer) { return (layers - 1 - layer) * lineHeight; }
    void addedToStage() override { rise().start(); }
    void redraw() override {
        tou.show(activity);
        UpDataGao();
    }
    void UpDataGao() {
        for (int layer = 0; layer < layers; ++layer) {
            const Value& row = rise().layer(layer);
            showPrizes(places[layer], row["show_item"], row["show_itemnum"]);
        }
        const RiseState& state = rise().GaoSheng;
        suozai.setPosition(pan.x() + 2, pan.y() + yOf(state.ceng));
        lab_leiji.text(std::to_string(state.czmoney));
        cishu.fillIn(rise().draws());
        lab_jia.fillIn(rise().price());
        constexpr int32_t noDraw = 20087;
        but_cj.label(rise().draws() ? draw : language(noDraw));
        but_cj.disabled(!rise().draws());
        ObjFilterUtil::showEffect(but_cj, rise().draws() > 0);
        list1.array<TPListItems>(state.jilu);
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
