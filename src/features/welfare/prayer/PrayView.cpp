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

// Keeps how often the player has prayed today. A prayer brings money or experience. The first one of each kind is free,
// and the price rises with each further one.
struct PrayControlData : BaseControl {
    Today<std::optional<PrayerCounts>> PRAYOBJ;  // nothing until the server has sent it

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

    // The row for the next prayer, with its price and what it brings. Null when none is left for today.
    const Value& next(Prayer kind) const { return table("buy_exp")[PRAYOBJ->value_or(PrayerCounts()).of(kind) + 1]; }
    static int32_t price(Prayer kind, const Value& row) {
        return row.i(kind == Prayer::Money ? "money_gold" : "lilian_gold");
    }
    bool isFree(Prayer kind) const { return !next(kind).isNull() && price(kind, next(kind)) <= 0; }
    // Whether the player has a free prayer. Then the page has a red dot.
    bool ISqifu() const { return *PRAYOBJ && (isFree(Prayer::Money) || isFree(Prayer::Experience)); }
};
PrayControlData& prayers() { return session<PrayControlData>(); }

// The page on which the player prays (祈福).
class PrayView : public fuli_qifuUI, public ActivityPanel {
public:
    PrayView() {
        click(prayButton1, [] { MessageAlert({praying, Prayer::Money}, {.id = Again::Prayer}); });
        click(prayButton2, [] { MessageAlert({praying, Prayer::Experience}, {.id = Again::Prayer}); });
        addEvent(Events::send_getpraydate, &PrayView::redraw);
        addEvent(Events::returnraydataup, &PrayView::redraw);
    }
    void setDate(int32_t, int32_t) override { redraw(); }

private:
    void redraw() {
        show(Prayer::Money);
        show(Prayer::Experience);
    }
    // The left half of the page is for money, the right half for experience.
    void show(Prayer kind) {
        auto half = static_cast<size_t>(kind);
        const Value& row = prayers().next(kind);
        int32_t price = PrayControlData::price(kind, row);
        bool isLeft = !row.isNull(), isFree = isLeft && !price;
        std::string priceText = isFree ? "免费" : std::to_string(price);
        if (isLeft) gainLabel[half]->fillIn(row.s(kind == Prayer::Money ? "money" : "lilian"));
        else gainLabel[half]->text("明天再来吧");
        priceLabel[half]->text(isLeft ? priceText : "");
        ingotIcon[half]->visible(isLeft && price);
        prayButton[half]->disabled(!isLeft);
        ObjFilterUtil::showEffect(*prayButton[half], isFree);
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
const ActivityKind<PrayView> prayView(32);
const ActivityRule prayerRule(XinHuoDongGanS::qifuId, [] { return prayers().ISqifu(); });
const ScriptNews<> prayerChanged("qifugantanhao_show", {Events::qifu_sendalldata, Events::senpraydataup});
const OfferAs onBlackboard[] = {{"GlobalVar.PRAYOBJ", Told{[] { return *prayers().PRAYOBJ; }}},
                                {"GlobalVar.ISqifu", Told{[] { return prayers().ISqifu(); }}}};

}  // namespace
