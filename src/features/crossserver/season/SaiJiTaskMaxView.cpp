#include "features/crossserver/battles/events.h"
#include "features/crossserver/season/events.h"
#include "features/crossserver/season/SaiJiControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_saiji1UI.h"
#include "renwuyindao_saiji_listUI.h"
#include "renwuyindao_saijiUI.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/fitText.h"
#include "velm/OfferRow.h"
#include "world/notices/events.h"

namespace {

constexpr auto showRules = [] { UIopenManager::Open({.type = "saiji", .index = 4, .action = MenuParams::OPEN}); };
constexpr auto leaveCamp = [] { SendEvent(Events::bigactivity_exit); };

// The panel in the season's camp while there are no matches. It shows when the next matches begin, and a hint for the
// present phase of the season.
struct SaiJiTaskJiFenView : renwuyindao_saiji1UI {
    SaiJiTaskJiFenView() {
        click(rulesButton, showRules);
        click(leaveButton, leaveCamp);
    }
    void dataSource(const Value& schedule) override {
        scheduleLabel.text(schedule.s());
        hintLabel.text(hint());
    }

private:
    // Returns a text that explains the present phase of the season.
    static std::string hint() {
        constexpr int32_t signUpHint = 190307, pointsHint = 190308, preparationHint = 190313;
        constexpr int32_t firstKnockoutHint = 190309;  // the other three evenings have the next numbers
        SeasonCalendar now = SaiJiControl::now();
        switch (now.getState()) {
            case SeasonCalendar::SignUp: return language(signUpHint);
            case SeasonCalendar::Points: return language(pointsHint);
            case SeasonCalendar::Preparation: return language(preparationHint);
            case SeasonCalendar::Knockout: return language(firstKnockoutHint + std::clamp(now.getTaotaiday(), 0, 3));
            case SeasonCalendar::Over: break;
        }
        return "赛季结束";
    }
};

// A row in the list of the matches that the player has fought today. It shows the opponent and the result.
struct SaiJiTaskItem : renwuyindao_saiji_listUI {
    void dataSource(const Numbered<SeasonTask>& match) {
        constexpr uint32_t green = 0x00FF00, red = 0xFF0000, sand = 0xB8A085;
        numberLabel.text(std::to_string(match.index));
        opponentLabel.text(match.row.name);
        fitText(opponentLabel);
        switch (match.row.state) {
            case SeasonTask::Won: return showResult("胜利", green);
            case SeasonTask::Drawn: return showResult("平局", sand);
            default: return showResult("失败", red);
        }
    }

private:
    void showResult(const char* text, uint32_t color) {
        resultLabel.text(text);
        resultLabel.color(color);
    }
};
// The panel in the season's camp during the hours of the matches. It has a button that looks for an opponent, and a
// list of the player's matches today.
class SaiJiTaskView : public renwuyindao_saijiUI {
public:
    SaiJiTaskView() {
        constexpr int32_t alreadySearchingText = 180305;
        click(rulesButton, showRules);
        click(leaveButton, leaveCamp);
        click(searchButton, [] {
            if (SaiJiControl::getDataObj().state) alertLanguage(alreadySearchingText);
            else SendEvent(Events::MobileKuaFuMate, Map_Saiji, 1);
        });
        addEvent(Events::MobileKuaFuMateState, [this](int32_t) { upDateState(); });
        addEvent(Events::r_SJtaskList,
                 [this](const std::vector<SeasonTask>& tasks) { matchesList.array<SaiJiTaskItem>(numbered(tasks)); });
    }
    void setDate(int seconds) {
        upDateState();
        session<SaiJiControl>().s_taskList();
        left_.start(seconds);
    }
    void removedFromStage() override { left_.stop(); }

private:
    void upDateState() { searchButton.label(SaiJiControl::getDataObj().state ? "匹配中" : "匹配"); }
    Countdown left_{timeLeftLabel, DateUtil::getPeriodTimes};
};

// The panel beside the season's camp. It has one page for the hours of the matches and one for the rest of the time.
class SaiJiTaskMaxView : public View {
public:
    SaiJiTaskMaxView() {
        follow(*this, [] {
            SeasonCalendar now = SaiJiControl::now();
            return std::tuple(now.day, now.isOpen(), now.isAfterClose());
        }).tell([this](const auto&) { upDate(); });
    }
    void dataSource(const Value&) override { upDate(); }

private:
    // Shows the page with the matches during their hours, otherwise the page that says when the next ones begin.
    void upDate() {
        const Value& terms = SaiJiControl::getJsonData();
        SeasonCalendar now = SaiJiControl::now();
        SeasonCalendar::Phase phase = now.getState();
        int32_t secondsLeft = DateUtil::haveTimeNum(terms.i("open"), terms.i("close"));
        bool hasMatches = phase == SeasonCalendar::Points || phase == SeasonCalendar::Knockout;
        removeAllChild();
        if (hasMatches && now.isOpen()) {
            addChild(matches_);
            session<KuaFuDataControl>().s_State(Map_Saiji);
            matches_->setDate(secondsLeft);
        } else {
            addChild(waiting_);
            waiting_->dataSource(schedule(now, secondsLeft));
        }
    }
    // Says when the next matches begin. `secondsLeft` is 0 if today's matches are over.
    static std::string schedule(const SeasonCalendar& now, int32_t secondsLeft) {
        const Value& terms = SaiJiControl::getJsonData();
        constexpr std::string_view weekDays[] = {"日", "一", "二", "三", "四", "五", "六"};
        constexpr int32_t lastEvening = 3;
        std::string knockout = "周" + std::string(weekDays[terms.i("taotai_day") % 7]) + "开启淘汰赛";
        switch (now.getState()) {
            case SeasonCalendar::SignUp: return terms.s("ready_day") + "号结束报名";
            case SeasonCalendar::Preparation: return knockout;
            case SeasonCalendar::Points:
                if (secondsLeft) return "今晚8点开启积分赛";
                return now.day < terms.i("jifen_day") ? "明晚8点开启积分赛" : knockout;
            case SeasonCalendar::Knockout:
                if (secondsLeft) return "今晚8点开启淘汰赛";
                return now.getTaotaiday() < lastEvening ? "明晚8点开启淘汰赛" : "赛事已结束";
            case SeasonCalendar::Over: break;
        }
        return "赛事已结束";
    }

    const std::shared_ptr<SaiJiTaskJiFenView> waiting_ = makeObject<SaiJiTaskJiFenView>();
    const std::shared_ptr<SaiJiTaskView> matches_ = makeObject<SaiJiTaskView>();
};

const Registered<SaiJiTaskMaxView> saiJiTaskMaxView;
const OfferRow<SaiJiTaskItem, Numbered<SeasonTask>> matchRow;

}  // namespace
