#include "base/lists.h"
#include "features/crossserver/battles/events.h"
#include "features/dungeons/events.h"
#include "features/dungeons/team/events.h"
#include "features/dungeons/team/TeamFuBenControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "renwuyindao_tuandui_listUI.h"
#include "renwuyindao_tuanduiUI.h"
#include "screens/texts.h"
#include "screens/widgets/fitText.h"
#include "script/Offer.h"
#include "script/session.h"
#include "tuanduifuben_jiesuanUI.h"
#include "velm/OfferRow.h"
#include "world/leaving.h"
#include "world/map/MapUtil.h"
#include "world/notices/WayOut.h"

namespace {

// Some are battlegrounds and no dungeons.
void leave() {
    if (MapUtil::isDuplicate()) return SendEvent(Events::s_exitfuben);
    session<TeamFuBenControl>().ExitTuanDuiFuBen(MapUtil::here());
    SendEvent(Events::MobileKuaFuExitBattleground);
}

// How it ended. What has dropped lies there for some seconds more.
class TuanDuiFubenJieSuan : public tuanduifuben_jiesuanUI {
public:
    TuanDuiFubenJieSuan() {
        closeOther = false;
        click(btn_queding, [this] { close(); });
    }
    // He can go on taking what lies around it, unless he has fallen.
    void popup(double alpha) override { myself().hp > 0 ? show() : tuanduifuben_jiesuanUI::popup(alpha); }
    void setData(int32_t seconds) {
        showIf(seconds > 0, chenggong);
        showIf(seconds <= 0, shibai);
        shengyutime.text(DateUtil::getPeriodTimes(std::max(seconds, 0)));
        constexpr int toLeave = 20;
        showIf(MapUtil::isTuanDuiFu(), lab_time);
        if (MapUtil::isTuanDuiFu()) session<WayOut>().open(*this, toLeave, leave, lab_time);
        else show();
    }
};

struct ScoreAt {
    int32_t num;  // from 0
    int64_t id;
    std::string name;
    int64_t jifen;
    int32_t teamid;  // 1 for who leads the team
};
struct TaskTuanDuiFuBenListItem : renwuyindao_tuandui_listUI {
    void dataSource(const ScoreAt& player) {
        lab_paiming.text(std::to_string(player.num + 1));
        lab_name.text(MapUtil::getKfName(player.id, player.name));
        fitText(lab_name);
        lab_jf.text(MoneyUtil::getMoneyShowStr(static_cast<double>(player.jifen)));
        showIf(player.teamid, duizhang);
    }
};

// Leads through a team's dungeon: how long it takes, and who does how much.
class TaskGuideTuanDuiFuBenView : public renwuyindao_tuanduiUI {
public:
    TaskGuideTuanDuiFuBenView() {
        click(but_tuichu, [] { leave(); });
        addEvent(Events::sangshiuptate, &TaskGuideTuanDuiFuBenView::upDataLists);
        addEvent(Events::teamfubenover_info, [this](int32_t isWon, std::optional<int32_t> seconds) {
            if (std::exchange(*isTold_, true)) return;
            if (isWon) {
                clearTimer(&TaskGuideTuanDuiFuBenView::tick);
                lab_time.text(language(Texts::ended));
            }
            if (seconds) session<TuanDuiFubenJieSuan>().setData(*seconds);
        });
    }
    void dataSource(const Value&) override {
        tick();
        doLoop(1000, &TaskGuideTuanDuiFuBenView::tick);
        upDataLists();
    }
    void removedFromStage() override { clearTimer(&TaskGuideTuanDuiFuBenView::tick); }

private:
    void tick() { lab_time.text(DateUtil::getPeriodTimes(session<TeamFuBenControl>().seconds())); }
    void upDataLists() {
        std::vector<ScoreAt> rows;
        const TeamScores& scores = *session<TeamFuBenControl>().scores;
        for (const auto& [id, name, jifen] : scores.list)
            rows.push_back({static_cast<int32_t>(rows.size()), id, name, jifen, id == scores.teamId});
        list_xz.array<TaskTuanDuiFuBenListItem>(std::move(rows));
    }

    Here<bool> isTold_;  // who comes back over a lost line has read how it ended
};

const Registered<TaskGuideTuanDuiFuBenView> taskGuideTuanDuiFuBenView;
// For scripts.
const Offer<&TuanDuiFubenJieSuan::setData> howItEnded;
const OfferRow<TaskTuanDuiFuBenListItem> scoreRow;
const AtStake dungeons([] { return MapUtil::isTuanDuiFu(); }, [] { return language(180195); });

}  // namespace
