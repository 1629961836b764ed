#include "features/welfare/retrieval/events.h"
#include "features/welfare/retrieval/Missed.h"
#include "fuli_ziyuan_listUI.h"
#include "fuli_ziyuanUI.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/Deal.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/panels/events.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "script/session.h"
#include "velm/OfferRow.h"

namespace {

constexpr int32_t askToRetrieve = 215232;
constexpr const char* nothingLeft = "没有可找回资源";

// What was left out yesterday, in the server's order.
struct RetrievalControl : BaseControl {
    std::vector<Retrievable> rows;

    RetrievalControl() {
        reply(Events::S_ZiYuanZhaoHuiData, [this](const std::vector<Retrievable>& all) {
            rows = all;
            tell();
        });
        reply(Events::S_ZiYuanZhaoHui, [this](const Retrieved& one) {
            for (Retrievable& row : rows)
                if (row.id == one.id) row.num = one.num;
            tell();
        });
    }
    void start() override { SendEvent(Events::S_ZiYuanZhaoHuiData); }
    void tell() const {
        SendEvent(Events::ziyuanzhaohuiUpdate, rows);
        SendEvent(Events::return_xinhuodonglist);
    }
    bool hasDot() const {
        return any(rows, [](const Retrievable& row) { return row.isOpen(); });
    }
};

const Value& backOf(const Retrievable& row) { return table("back")[row.id]; }
int32_t priceOf(const Retrievable& row) { return row.num * backOf(row).i("gold"); }
Missed missedOf(const Retrievable& row, int32_t runs, bool isFree) {
    return {row, runs, isFree, {DateUtil::Mydays(), myself().lvl, myself().lunlvl, myself().trangeLvl}};
}
void retrieve(const Retrievable& row, int32_t mode) { SendEvent(Events::S_ZiYuanZhaoHui, row.id, mode); }

Asking retrieving(int32_t id) {
    const Retrievable* row = findIn(session<RetrievalControl>().rows, id, &Retrievable::id);
    if (!row || !row->isOpen()) {
        Alert(nothingLeft);
        return Asking();
    }
    return paying({MoneyUtil::Yuanbao, priceOf(*row)}, language(askToRetrieve),
                  {retrieve, *row, int32_t{Retrievable::Ingots}});
}

struct zhaohuiListItem : fuli_ziyuan_listUI {
    Retrievable shown{};
    BaseBoxpanel& awards = addOver<BaseBoxpanel>(gezi_x1, 4, 1, SlotLook{.offx = 4});

    zhaohuiListItem() {
        click(but_ty, [this] { retrieve(shown, Retrievable::Free); });
        click(but_jj, [this] { MessageAlert({retrieving, shown.id}, {.cancel = true}); });
    }
    void dataSource(const Retrievable& row) {
        shown = row;
        bool isDone = row.num >= Retrievable::retrieved;
        int32_t runs = isDone ? backOf(row).i("max_count") : row.num;
        int32_t mode = isDone ? row.num % Retrievable::retrieved : 0;
        Missed missed = missedOf(row, std::max(runs, 1), mode == Retrievable::Free);
        setAwaditem(awards, missed.items, missed.counts);
        clip_lvl1.text(missed.name + " " + std::to_string(runs) + "次");
        lab_yuanbao.text(MoneyUtil::getMoneyShowStr(priceOf(row)));
        but_ty.label("免费找回" + std::to_string(Missed::shareForNothing(row.id)) + "%");
        showIf(row.isOpen(), but_ty, but_jj, yb, lab_yuanbao);
        showIf(isDone, yzh);
        showIf(row.num <= 0, wzh);
    }
};

// What yesterday would have brought: a part of them for nothing, all of them for ingots.
struct ZiYuanZhaoHuiView : fuli_ziyuanUI, ActivityPanel {
    ZiYuanZhaoHuiView() {
        click(but_yjmf, [] { retrieveAll(Retrievable::Free); });
        click(but_yjzs, [] { MessageAlert(payingForAll, {.cancel = true}); });
        addEvent(Events::ziyuanzhaohuiUpdate, &ZiYuanZhaoHuiView::setDatas);
    }
    void setDate(int32_t, int32_t) override { setDatas(); }

    static const std::vector<Retrievable>& all() { return session<RetrievalControl>().rows; }
    void setDatas() {
        std::vector<Retrievable> rows = all();
        drop(rows, [](const Retrievable& row) { return missedOf(row, 1, true).name.empty(); });  // not his yet
        sortBy(rows, [](const Retrievable& row) { return row.isOpen() ? 1 : row.num <= 0 ? 2 : 3; });
        int32_t share = 100;  // at least so much of each
        for (const Retrievable& row : rows) share = std::min(share, Missed::shareForNothing(row.id));
        but_yjmf.label("全部免费找回" + std::to_string(share) + "%");
        lite_item.array<zhaohuiListItem>(std::move(rows));
    }
    static void retrieveAll(int32_t mode) {
        if (!session<RetrievalControl>().hasDot()) return Alert(nothingLeft);
        for (const Retrievable& row : std::vector(all()))
            if (row.isOpen()) retrieve(row, mode);
    }
    static Asking payingForAll() {
        int32_t sum = 0;
        for (const Retrievable& row : all()) sum += row.isOpen() ? priceOf(row) : 0;
        if (!session<RetrievalControl>().hasDot()) {
            Alert(nothingLeft);
            return Asking();
        }
        return paying({MoneyUtil::Yuanbao, sum}, language(askToRetrieve), {retrieveAll, int32_t{Retrievable::Ingots}});
    }
};

// The page without its rules, for a package that has its own.
struct XinZiYuanZhaoHuiView : fuli_ziyuanUI {};

const Controller<RetrievalControl> retrievalControl;
// For scripts.
const Registered<XinZiYuanZhaoHuiView> barePage;
const OfferRow<zhaohuiListItem> missedRow;
const OfferAs missedForScripts[] = {
    {"ShieldDataControl.ziyuanzhaohuiDataArr", &RetrievalControl::rows},
    {"ShieldDataControl.maxNum", &Retrievable::retrieved},
};
const ActivityKind<ZiYuanZhaoHuiView> ziYuanZhaoHuiView(20);
const ActivityRule retrievalRule(XinHuoDongGanS::ziyuan, [] { return session<RetrievalControl>().hasDot(); });

}  // namespace
