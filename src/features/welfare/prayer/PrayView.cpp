#include "features/welfare/prayer/events.h"
#include "features/welfare/prayer/messages.h"
#include "fuli_qifuUI.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Today.h"
#include "gamedata/XinHuoDongGanS.h"
#include "net/ScriptRows.h"
#include "screens/Deal.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/texts.h"
#include "script/Offer.h"
#include "script/session.h"
#include "velm/ObjFilterUtil.h"

namespace {

// Money and experience, a few times a day. The first prayer costs nothing, and each one more than the one before.
struct PrayControlData : BaseControl {
    Today<std::optional<PrayerCounts>> PRAYOBJ;

    PrayControlData() {
        reply(Events::qifu_sendalldata, [this](const PrayerCounts& counts) {
            *PRAYOBJ = counts;
            SendEvent(Events::send_getpraydate);
        });
        reply(Events::senpraydataup, [this](Asked<Prayer> kind) {
            if (*PRAYOBJ) (*PRAYOBJ)->add(kind);
            SendEvent(Events::returnraydataup, true);
            SendEvent(Events::qifu_sendalldata);
        });
        refused(Events::senpraydataup, [] { SendEvent(Events::returnraydataup, false); });
    }
    void start() override { SendEvent(Events::qifu_sendalldata); }

    // Of the next prayer; null when there is none left for today.
    const Value& next(Prayer kind) const { return table("buy_exp")[PRAYOBJ->value_or(PrayerCounts()).of(kind) + 1]; }
    static int32_t price(Prayer kind, const Value& row) {
        return row.i(kind == Prayer::Money ? "money_gold" : "lilian_gold");
    }
    bool isFree(Prayer kind) const { return !next(kind).isNull() && price(kind, next(kind)) <= 0; }
    bool ISqifu() const { return *PRAYOBJ && (isFree(Prayer::Money) || isFree(Prayer::Experience)); }
};
PrayControlData& prayers() { return session<PrayControlData>(); }

class PrayView : public fuli_qifuUI, public ActivityPanel {
public:
    PrayView() {
        click(btn_qifu1, [] { MessageAlert({praying, Prayer::Money}, {.id = Again::Prayer}); });
        click(btn_qifu2, [] { MessageAlert({praying, Prayer::Experience}, {.id = Again::Prayer}); });
        addEvent(Events::send_getpraydate, &PrayView::redraw);
        addEvent(Events::returnraydataup, &PrayView::redraw);
    }
    void setDate(int32_t, int32_t) override { redraw(); }

private:
    void redraw() {
        show(Prayer::Money);
        show(Prayer::Experience);
    }
    void show(Prayer kind) {
        auto place = static_cast<size_t>(kind);
        const Value& row = prayers().next(kind);
        int32_t price = PrayControlData::price(kind, row);
        bool isLeft = !row.isNull();
        isLeft ? lab_huode[place]->fillIn(row.s(kind == Prayer::Money ? "money" : "lilian"))
               : lab_huode[place]->text("明天再来吧");
        lab_jia[place]->text(!isLeft ? "" : price ? std::to_string(price) : "免费");
        yuanbao[place]->visible(isLeft && price);
        btn_qifu[place]->disabled(!isLeft);
        ObjFilterUtil::showEffect(*btn_qifu[place], isLeft && !price);
    }
    static Asking praying(Prayer kind) {
        const Value& row = prayers().next(kind);
        if (row.isNull()) {
            alertLanguage(Texts::noneLeft);
            return Asking();
        }
        return paying({MoneyUtil::Yuanbao, PrayControlData::price(kind, row)}, "确定花费{0}祈福吗？",
                      {Events::senpraydataup, kind});
    }
};

const Controller<PrayControlData> prayControlData;
const ActivityKind<PrayView> view(32);
const ActivityRule prayerRule(XinHuoDongGanS::qifuId, [] { return prayers().ISqifu(); });
const ScriptNews<> prayerChanged("qifugantanhao_show", {Events::qifu_sendalldata, Events::senpraydataup});
const OfferAs onBlackboard[] = {{"GlobalVar.PRAYOBJ", Told{[] { return *prayers().PRAYOBJ; }}},
                                {"GlobalVar.ISqifu", Told{[] { return prayers().ISqifu(); }}}};

}  // namespace
