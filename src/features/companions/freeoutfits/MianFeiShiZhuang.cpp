#include "base/text.h"
#include "features/companions/freeoutfits/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "gamedata/XinHuoDongGanS.h"
#include "mianfeishizhuangUI.h"
#include "screens/panels/ActivityTime.h"
#include "screens/panels/events.h"
#include "screens/panels/MenuParams.h"
#include "screens/widgets/TabPane.h"
#include "world/replication/events.h"

namespace {

constexpr int32_t hid = XinHuoDongGanS::MianFeiShiZhuangId, firstLocked = 215220;

const XinHuoDong* activity() { return session<XinHuoDongGanS>().getAwartdBySounInd(hid); }
// A piece for each gender, or one for both.
int32_t pieceOf(const Value& row) {
    const Value& pieces = row["award_items"];
    if (pieces.size() == 1) return pieces[0].i();
    for (const Value& piece : pieces.items())
        if (int32_t sex = table("item")[piece.i()].i("sex"); !sex || sex == myself().gender) return piece.i();
    return 0;
}

// An outfit for nothing: three pieces, one after the other, each for two deeds.
struct MianFeiShiZhuang : mianfeishizhuangUI {
    TabPane& tabs = add<TabPane>(then(&MianFeiShiZhuang::choose), false);
    int stage = 0;
    std::array<std::string, 2> ways;

    MianFeiShiZhuang() {
        tabs.addBtnArr({&but_zj, &btn_cb, &btn_sz});
        click(btn_ck1, [this] { Prompts::exeStr(ways[0]); });
        click(btn_ck2, [this] { Prompts::exeStr(ways[1]); });
        click(btn_lq, [this] { XinHuoDongGanS::sendDatas(hid, stage, 0); });
        redrawOn(Events::mianfeishizhuangUpdate, &MianFeiShiZhuang::setShowData);
        redrawOn(Events::return_xinhuodonglist, &MianFeiShiZhuang::setShowData);
        lab_time.text(activityTime(hid));
    }
    void opened() override {
        showFigure();
        tabs.setindex(stage, true);
        SendEvent(Events::send_xinhuodonglist);
    }

    // With the outfit of the last stage and the wings of the second.
    void showFigure() {
        auto rows = session<XinHuoDongGanS>().getOtherHDArr(hid);
        if (rows.size() < 3) return;
        UsData look;
        look.gender = myself().gender;
        look.wear(EqConst::SHIZ, std::make_shared<EquipVO>(pieceOf(rows[2].row)));
        look.wear(EqConst::WING, std::make_shared<EquipVO>(pieceOf(rows[1].row)));
        renwu.setData(&look);
    }

    // Each piece waits for the one before.
    void choose(int wanted) {
        const XinHuoDong* now = activity();
        if (wanted && (!now || now->stateOf(wanted - 1) != XinHuoDong::Taken)) {
            tabs.setselected(stage);
            return alertLanguage(firstLocked + wanted - 1);
        }
        stage = wanted;
        setShowData();
    }
    void setShowData() {
        auto rows = session<XinHuoDongGanS>().getOtherHDArr(hid);
        if (stage >= static_cast<int>(rows.size())) return;
        showIf(stage > 0, jihuo1);  // the piece before
        clip_jl.index(stage);
        const Value& row = rows[stage].row;
        auto parts = split(row["special_condition_desc"].view(), '|');
        parts.resize(8);
        showDeed(img_1, item_1, lab_1, ways[0], &parts[0]);
        showDeed(img_2, item_2, lab_2, ways[1], &parts[4]);
        jiangli.show(pieceOf(row));
        const XinHuoDong* now = activity();
        now ? showState(now->countOf(stage), now->stateOf(stage)) : showState(0, XinHuoDong::NotYet);
    }
    static void showDeed(Image& image, Basebox& item, Label& text, std::string& way, const std::string_view* parts) {
        image.skin(parts[0]);
        item.show(Value(parts[1]).i());
        text.text(parts[2]);
        way = parts[3];
    }
    void showState(int32_t done, int32_t state) {
        bool isFirst = done & 1, isSecond = done & 2, isTaken = state == XinHuoDong::Taken;
        showIf(!isFirst, btn_ck1);
        showIf(isFirst, yiwancheng1);
        showIf(!isSecond, btn_ck2);
        showIf(isSecond, yiwancheng2);
        showIf(!isTaken, btn_lq);
        showIf(isTaken, yilingqu);
        btn_lq.disabled(state == XinHuoDong::NotYet);
    }
};

const Registered<MianFeiShiZhuang> mianfeisz("mianfeisz");

}  // namespace
