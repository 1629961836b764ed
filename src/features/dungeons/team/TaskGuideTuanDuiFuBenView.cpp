#include "config/GlobalConfig.h"
#include "features/crossserver/battles/events.h"
#include "features/dungeons/events.h"
#include "features/dungeons/team/events.h"
#include "features/dungeons/team/TeamFuBenControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/MoneyUtil.h"
#include "renwuyindao_tuandui_listUI.h"
#include "renwuyindao_tuanduiUI.h"
#include "screens/alerts/alerts.h"
#include "script/session.h"
#include "tuanduifuben_jiesuanUI.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"

namespace {

constexpr int32_t isOver = 215446, sure = 180195;

// How it ended.
class TuanDuiFubenJieSuan : public tuanduifuben_jiesuanUI {
public:
    TuanDuiFubenJieSuan() {
        click(btn_queding, [this] { close(); });
    }
    void setData(int32_t seconds) {
        showIf(seconds > 0, chenggong);
        showIf(seconds <= 0, shibai);
        shengyutime.text(DateUtil::getPeriodTimes(std::max(seconds, 0)));
        show();
    }
};

struct TeamPlace {
    int32_t num;
    TeamScore score;
    bool isCaptain;
};
struct TaskTuanDuiFuBenListItem : renwuyindao_tuandui_listUI {
    void dataSource(const TeamPlace& place) {
        lab_paiming.text(std::to_string(place.num + 1));
        lab_name.text(MapUtil::getKfName(place.score.id, place.score.name));
        lab_jf.text(MoneyUtil::getMoneyShowStr(static_cast<double>(place.score.jifen)));
        showIf(place.isCaptain, duizhang);
    }
};

// Leads through a team's dungeon: how long it takes, and who does how much.
class TaskGuideTuanDuiFuBenView : public renwuyindao_tuanduiUI {
public:
    TaskGuideTuanDuiFuBenView() {
        click(but_tuichu, [] { MessageAlert(language(sure), leave); });
        addEvent(Events::sangshiuptate, &TaskGuideTuanDuiFuBenView::upDataLists);
        addEvent(Events::teamfubenover_info, [this](int32_t isWon, int32_t seconds) {
            if (isWon) clearTimer(&TaskGuideTuanDuiFuBenView::tick), lab_time.text(language(isOver));
            session<TuanDuiFubenJieSuan>().setData(seconds);
        });
    }
    void dataSource(const Value&) override {
        tick();
        doLoop(1000, &TaskGuideTuanDuiFuBenView::tick);
        upDataLists();
    }
    void removedFromStage() override { clearTimer(&TaskGuideTuanDuiFuBenView::tick); }

private:
    // Some are battlegrounds and no dungeons.
    static void leave() {
        if (MapUtil::isDuplicate()) return SendEvent(Events::s_exitfuben);
        session<TeamFuBenControl>().ExitTuanDuiFuBen(MapUtil::here());
        SendEvent(Events::MobileKuaFuExitBattleground);
    }
    void tick() { lab_time.text(DateUtil::getPeriodTimes(-GlobalConfig::daojishi(session<MapData>().since))); }
    void upDataLists() {
        const TeamScores& scores = session<TeamFuBenControl>().scores;
        std::vector<TeamPlace> all;
        for (const TeamScore& score : scores.list)
            all.push_back({static_cast<int32_t>(all.size()), score, scores.teamId && score.id == scores.teamId});
        list_xz.array<TaskTuanDuiFuBenListItem>(all);
    }
};

const Registered<TaskGuideTuanDuiFuBenView> taskGuideTuanDuiFuBenView;

}  // namespace
