#include "base/lists.h"
#include "features/activities/training/events.h"
#include "features/activities/training/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "lianzhi_2UI.h"
#include "lianzhi_listUI.h"
#include "net/ScriptRows.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/ActivityTime.h"
#include "screens/panels/events.h"
#include "screens/panels/rules.h"
#include "screens/texts.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/Countdown.h"
#include "script/Offer.h"
#include "session/hud/events.h"

namespace {

using All = XinHuoDongGanS;

constexpr int32_t allTrained = 18045, askToTrain = 20048, won = 20047;

struct Suffer {
    static bool isOverr() { return !activityLeft(All::lianzhi) || session<All>().isAllTaken(All::lianzhi); }
    // Nobody needs it on the last level.
    static bool IsShowSuffer() {
        constexpr int32_t lastLevel = 120;
        return myself().lvl != lastLevel && !isOverr();
    }
};

// Where the player stands with so much more experience.
int32_t levelWith(double gain) {
    int32_t level = myself().lvl;
    const Value& levels = table("title")["level"];
    double exp = static_cast<double>(myself().exp) + gain;
    double needed = levels[level].d("exp");
    while (needed > 0 && exp >= needed) {
        exp -= needed;
        ++level;
        needed = levels[level].d("exp");
    }
    return level;
}

struct SufferListItemScpt : lianzhi_listUI {
    void dataSource(const TrainingRecord& record) {
        lab_name.text(language(won, Html(record.strName).markup, record.yuan));
    }
};

// Experience for ingots, step by step. Whoever takes every step gets a part of what all have put into the pool.
class SufferViewS : public lianzhi_2UI, public ActivityRowsPanel {
public:
    SufferViewS() {
        for (ClipText* number : {&gain_, &pool_}) {
            number->align("center");
            number->clipWidth(clip_jingyan.width());
        }
        click(btn_lianzhi, &SufferViewS::train);
        addEvent(Events::playerexpchange, [](bool) { SendEvent(Events::upsuffer_exp); });
        addEvent({Events::upsuffer_exp, Events::return_xinhuodonglist}, &SufferViewS::redrawShown);
        addEvent(Events::claimFailed, [this](int32_t hid) {
            if (hid == hid_) redrawShown();
        });
        addEvent(Events::return_jingyansuff, [this] {
            redraw();
            server_.con.Send(listTrainings);  // he may be one of them now
        });
        server_.reply(listTrainings, *this, &SufferViewS::returnRecordate);
    }
    void setDate(int32_t hid, int32_t ptype) override {
        server_.con.Send(listTrainings);
        ActivityRowsPanel::setDate(hid, ptype);
    }
    void clears() override { left_.stop(); }
    void returnRecordate(const std::vector<TrainingRecord>& records) { list_lz.array<SufferListItemScpt>(records); }

private:
    void redrawShown() {
        if (scene()) redraw();
    }
    void redraw() override {
        int64_t pool = session<All>().special(All::TrainingPool);
        pool_.text(std::to_string(pool));
        huode.text(std::to_string(pool * info().i("award_percent") / 100));
        chishu.text(std::to_string(stepsLeft()));
        left_.stop();
        if (Suffer::isOverr()) return;
        left_.start(activityLeft(hid_));
        for (const ShownRow& row : rows()) {
            if (row.isDue() || !next_.hid) {
                next_ = row;
                next_.ptype = All::Training;
            }
            if (row.isDue()) break;
        }
        double exp = next_.data["award_num"][0].d();
        gain_.text(Value(exp).s());
        yuanbao.text(std::to_string(price()));
        lab_juese.fillIn(levelWith(exp));
    }
    int32_t stepsLeft() const {
        return static_cast<int32_t>(std::ranges::count_if(rows(), [](const ShownRow& row) { return !row.isDone(); }));
    }
    int32_t price() const { return next_.data["consume_num"][0].i(); }
    void train() {
        if (!stepsLeft()) return alertLanguage(allTrained);
        auto training = [](const ShownRow& next, int32_t price) {
            return next.asking(language(askToTrain), {MoneyUtil::Yuanbao, price, false});
        };
        MessageAlert({training, next_, price()});
    }

    BaseControl server_;

    ShownRow next_;
    ClipText &gain_ = addOver<ClipText>(clip_jingyan), &pool_ = addOver<ClipText>(clip_lianzhi);
    Countdown left_{lab_time, DateUtil::getPeriodTimes};
};
const ActivityKind<SufferViewS> sufferViewS(22);
const OfferMember showsRecords(
    "returnRecordate",
    [](SufferViewS& page, const std::optional<std::vector<TrainingRecord>>& records) {
        page.returnRecordate(records.value_or(std::vector<TrainingRecord>()));
    },
    nullptr);

// The pool may be shared out at any time.
struct TrainingPool : BaseControl {
    TrainingPool() {
        reply(gotTrainingShare, [](int32_t share) { Alert("你分得奖池经验" + std::to_string(share)); });
    }
};
const Controller<TrainingPool> trainingPool;

const ActivityRule training(
    All::lianzhi,
    [] {
        return any(activityRows(All::lianzhi, All::Training), [](const ShownRow& step) {
            return step.isDue() && MoneyUtil::haveyb(step.data["consume_num"][0].d(), Silently, false);
        });
    },
    Suffer::isOverr);
const Running button("suffer", Suffer::IsShowSuffer);
const OpenRule opens("suffer", [] {
    if (!Suffer::IsShowSuffer()) alertLanguage(Texts::notYetOpen);
    return Suffer::IsShowSuffer();
});

// For scripts.
const OfferRow<SufferListItemScpt, TrainingRecord> shareRow;
const ScriptCommand sharesEvent("sufferrecordother", listTrainings);
const Offer<&Suffer::isOverr, &Suffer::IsShowSuffer> trainingRules;

}  // namespace
