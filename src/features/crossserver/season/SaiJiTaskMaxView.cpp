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

// Between the hours of the matches: when the next ones are.
struct SaiJiTaskJiFenView : renwuyindao_saiji1UI {
    SaiJiTaskJiFenView() {
        click(but_tuichu1, showRules);
        click(but_tuichu, leaveCamp);
    }
    void dataSource(const Value& schedule) override {
        constexpr int32_t tip = 190307, knockoutTip = 190309, preparationTip = 190313;
        SeasonCalendar now = SaiJiControl::now();
        lab_11.text(schedule.s());
        switch (now.getState()) {
            case SeasonCalendar::SignUp: return tips.text(language(tip));
            case SeasonCalendar::Points: return tips.text(language(tip + 1));
            case SeasonCalendar::Preparation: return tips.text(language(preparationTip));
            case SeasonCalendar::Knockout:
                return tips.text(language(knockoutTip + std::clamp(now.getTaotaiday(), 0, 3)));
            case SeasonCalendar::Over: return tips.text("赛季结束");
        }
    }
};

struct SaiJiTaskItem : renwuyindao_saiji_listUI {
    void dataSource(const Numbered<SeasonTask>& match) {
        constexpr uint32_t green = 0x00FF00, red = 0xFF0000, sand = 0xB8A085;
        bool isWon = match.row.state == SeasonTask::Won, isDrawn = match.row.state == SeasonTask::Drawn;
        lab_paiming.text(std::to_string(match.index));
        lab_name.text(match.row.name);
        fitText(lab_name);
        lab_sb.text(isWon ? "胜利" : isDrawn ? "平局" : "失败");
        lab_sb.color(isWon ? green : isDrawn ? sand : red);
    }
};
// While there are matches: looking for one, and those of the day.
class SaiJiTaskView : public renwuyindao_saijiUI {
public:
    SaiJiTaskView() {
        constexpr int32_t waitsAlready = 180305;
        click(but_duizhen, showRules);
        click(but_tuichu, leaveCamp);
        click(but_tuichu1, [] {
            if (SaiJiControl::getDataObj().state) alertLanguage(waitsAlready);
            else SendEvent(Events::MobileKuaFuMate, Map_Saiji, 1);
        });
        addEvent(Events::MobileKuaFuMateState, [this](int32_t) { upDateState(); });
        addEvent(Events::r_SJtaskList,
                 [this](const std::vector<SeasonTask>& tasks) { list_xz.array<SaiJiTaskItem>(numbered(tasks)); });
    }
    void setDate(int seconds) {
        upDateState();
        session<SaiJiControl>().s_taskList();
        left_.start(seconds);
    }
    void removedFromStage() override { left_.stop(); }

private:
    void upDateState() { but_tuichu1.label(SaiJiControl::getDataObj().state ? "匹配中" : "匹配"); }
    Countdown left_{lab_11, DateUtil::getPeriodTimes};
};

// Beside the camp of the season.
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
    void upDate() {
        const Value& terms = SaiJiControl::getJsonData();
        SeasonCalendar now = SaiJiControl::now();
        auto phase = now.getState();
        int32_t wait = DateUtil::haveTimeNum(terms.i("open"), terms.i("close"));
        bool hasMatches = phase == SeasonCalendar::Points || phase == SeasonCalendar::Knockout;
        removeAllChild();
        if (hasMatches && now.isOpen()) {
            addChild(matches_);
            session<KuaFuDataControl>().s_State(Map_Saiji);
            matches_->setDate(wait);
        } else {
            addChild(waiting_);
            waiting_->dataSource(schedule(now, wait));
        }
    }
    static std::string schedule(const SeasonCalendar& now, int32_t wait) {
        const Value& terms = SaiJiControl::getJsonData();
        constexpr std::string_view days[] = {"日", "一", "二", "三", "四", "五", "六"};
        std::string knockout = "周" + std::string(days[terms.i("taotai_day") % 7]) + "开启淘汰赛";
        switch (now.getState()) {
            case SeasonCalendar::SignUp: return terms.s("ready_day") + "号结束报名";
            case SeasonCalendar::Preparation: return knockout;
            case SeasonCalendar::Points:
                return wait ? "今晚8点开启积分赛" : now.day < terms.i("jifen_day") ? "明晚8点开启积分赛" : knockout;
            case SeasonCalendar::Knockout:
                if (wait) return "今晚8点开启淘汰赛";
                return now.getTaotaiday() < 3 ? "明晚8点开启淘汰赛" : "赛事已结束";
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
