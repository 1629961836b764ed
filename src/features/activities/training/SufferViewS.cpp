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

constexpr int32_t allStepsDoneText = 18045, askToTrain = 20048, gotShareText = 20047;

// The rules of the training. Scripts call them by these names.
struct Suffer {
    // Whether the training has ended, or the player has made all steps.
    static bool isOverr() { return !activityLeft(All::lianzhi) || session<All>().isAllTaken(All::lianzhi); }
    // Whether the button of the training is shown. A player on the last level needs no experience.
    static bool IsShowSuffer() {
        constexpr int32_t lastLevel = 120;
        return myself().lvl != lastLevel && !isOverr();
    }
};

// The level that the player would have with `gain` more experience.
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
        recordLabel.text(language(gotShareText, Html(record.strName).markup, record.yuan));
    }
};

// The page of the training (炼制), in which the player buys experience for ingots in several steps. A part of the
// ingots goes into a pool of experience. Players who have made all steps get a share of it.
class SufferViewS : public lianzhi_2UI, public ActivityRowsPanel {
public:
    SufferViewS() {
        for (ClipText* number : {&gain_, &pool_}) {
            number->align("center");
            number->clipWidth(gainClip.width());
        }
        click(trainButton, &SufferViewS::train);
        // The page is redrawn when the player's experience or the state of the activity has changed.
        addEvent(Events::playerexpchange, [](bool) { SendEvent(Events::upsuffer_exp); });
        addEvent({Events::upsuffer_exp, Events::return_xinhuodonglist}, &SufferViewS::redrawIfOpen);
        addEvent(Events::claimFailed, [this](int32_t hid) {
            if (hid == hid_) redrawIfOpen();
        });
        addEvent(Events::return_jingyansuff, [this] {  // the player has made a step
            redraw();
            server_.con.Send(listTrainings);  // the list may have the player now
        });
        server_.reply(listTrainings, *this, &SufferViewS::returnRecordate);
    }
    void setDate(int32_t hid, int32_t ptype) override {
        server_.con.Send(listTrainings);
        ActivityRowsPanel::setDate(hid, ptype);
    }
    void clears() override { timeLeft_.stop(); }
    void returnRecordate(const std::vector<TrainingRecord>& records) { recordList.array<SufferListItemScpt>(records); }

private:
    void redrawIfOpen() {
        if (scene()) redraw();
    }
    // Shows the pool, and what the next step costs and brings.
    void redraw() override {
        int64_t pool = session<All>().special(All::TrainingPool);
        pool_.text(std::to_string(pool));
        shareLabel.text(std::to_string(pool * info().i("award_percent") / 100));
        stepsLabel.text(std::to_string(stepsLeft()));
        timeLeft_.stop();
        if (Suffer::isOverr()) return;
        timeLeft_.start(activityLeft(hid_));
        findNextStep();
        double experience = nextStep_.data["award_num"][0].d();
        gain_.text(Value(experience).s());
        priceLabel.text(std::to_string(price()));
        levelLabel.fillIn(levelWith(experience));
    }
    // Keeps the last step if the player has made all of them.
    void findNextStep() {
        for (const ShownRow& row : rows()) {
            if (row.isDue() || !nextStep_.hid) {
                nextStep_ = row;
                nextStep_.ptype = All::Training;
            }
            if (row.isDue()) break;
        }
    }
    int32_t stepsLeft() const {
        return static_cast<int32_t>(std::ranges::count_if(rows(), [](const ShownRow& row) { return !row.isDone(); }));
    }
    int32_t price() const { return nextStep_.data["consume_num"][0].i(); }
    void train() {
        if (!stepsLeft()) return alertLanguage(allStepsDoneText);
        auto training = [](const ShownRow& step, int32_t price) {
            return step.asking(language(askToTrain), {MoneyUtil::Yuanbao, price, false});
        };
        MessageAlert({training, nextStep_, price()});
    }

    BaseControl server_;

    ShownRow nextStep_;
    ClipText &gain_ = addOver<ClipText>(gainClip), &pool_ = addOver<ClipText>(poolClip);
    Countdown timeLeft_{timeLeftLabel, DateUtil::getPeriodTimes};
};
const ActivityKind<SufferViewS> sufferViewS(22);
const OfferMember showRecords(
    "returnRecordate",
    [](SufferViewS& page, const std::optional<std::vector<TrainingRecord>>& records) {
        page.returnRecordate(records.value_or(std::vector<TrainingRecord>()));
    },
    nullptr);

// Tells the player when he gets a share of the pool, also while the page is closed.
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
const Running trainingButton("suffer", Suffer::IsShowSuffer);
const OpenRule trainingOpens("suffer", [] {
    if (!Suffer::IsShowSuffer()) alertLanguage(Texts::notYetOpen);
    return Suffer::IsShowSuffer();
});

// For scripts.
const OfferRow<SufferListItemScpt, TrainingRecord> shareRow;
const ScriptCommand sharesEvent("sufferrecordother", listTrainings);
const Offer<&Suffer::isOverr, &Suffer::IsShowSuffer> trainingRules;

}  // namespace
