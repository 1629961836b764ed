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

// Leaves the team's dungeon. Some of them are battlegrounds, which have a command of their own for it.
void leave() {
    if (MapUtil::isDuplicate()) return SendEvent(Events::s_exitfuben);
    session<TeamFuBenControl>().ExitTuanDuiFuBen(MapUtil::here());
    SendEvent(Events::MobileKuaFuExitBattleground);
}

// The window with the result of a team's dungeon. It gives the player some seconds to pick up the items.
class TuanDuiFubenJieSuan : public tuanduifuben_jiesuanUI {
public:
    TuanDuiFubenJieSuan() {
        closeOther = false;
        click(okButton, [this] { close(); });
    }
    // Normally the window leaves room for taps on the scene, so that the player can pick up items. If he is dead, it
    // covers the scene.
    void popup(double alpha) override {
        if (myself().hp > 0) show();
        else tuanduifuben_jiesuanUI::popup(alpha);
    }
    // `seconds` were left at the end; 0 means a defeat.
    void setData(int32_t seconds) {
        constexpr int secondsToLeave = 20;
        bool isWon = seconds > 0, isStillThere = MapUtil::isTuanDuiFu();
        showIf(isWon, victoryImage);
        showIf(!isWon, defeatImage);
        secondsLeftLabel.text(DateUtil::getPeriodTimes(std::max(seconds, 0)));
        showIf(isStillThere, timeLabel);
        if (isStillThere) session<WayOut>().open(*this, secondsToLeave, leave, timeLabel);
        else show();
    }
};

struct ScoreAt {
    int32_t num;  // the place, from 0 on
    int64_t id;
    std::string name;
    int64_t jifen;   // his damage to the monsters
    int32_t teamid;  // 1 for the leader of the team
};
struct TaskTuanDuiFuBenListItem : renwuyindao_tuandui_listUI {
    void dataSource(const ScoreAt& player) {
        placeLabel.text(std::to_string(player.num + 1));
        nameLabel.text(MapUtil::getKfName(player.id, player.name));
        fitText(nameLabel);
        damageLabel.text(MoneyUtil::getMoneyShowStr(static_cast<double>(player.jifen)));
        showIf(player.teamid, leaderClip);
    }
};

// The panel that is shown in a dungeon for teams. It says how long the fight has lasted, and how much damage each
// player has done.
class TaskGuideTuanDuiFuBenView : public renwuyindao_tuanduiUI {
public:
    TaskGuideTuanDuiFuBenView() {
        click(leaveButton, [] { leave(); });
        addEvent(Events::sangshiuptate, &TaskGuideTuanDuiFuBenView::upDataLists);
        addEvent(Events::teamfubenover_info, &TaskGuideTuanDuiFuBenView::end);
    }
    void dataSource(const Value&) override {
        tick();
        doLoop(1000, &TaskGuideTuanDuiFuBenView::tick);
        upDataLists();
    }
    void removedFromStage() override { clearTimer(&TaskGuideTuanDuiFuBenView::tick); }

private:
    void end(int32_t isWon, std::optional<int32_t> secondsLeft) {
        if (*isResultShown_) return;
        *isResultShown_ = true;
        if (isWon) {
            clearTimer(&TaskGuideTuanDuiFuBenView::tick);
            timeLabel.text(language(Texts::ended));
        }
        if (secondsLeft) session<TuanDuiFubenJieSuan>().setData(*secondsLeft);
    }
    void tick() { timeLabel.text(DateUtil::getPeriodTimes(session<TeamFuBenControl>().seconds())); }
    void upDataLists() {
        std::vector<ScoreAt> rows;
        const TeamScores& scores = *session<TeamFuBenControl>().scores;
        for (const TeamScore& player : scores.list) {
            bool isLeader = player.id == scores.teamId;
            rows.push_back({static_cast<int32_t>(rows.size()), player.id, player.name, player.jifen, isLeader});
        }
        playersList.array<TaskTuanDuiFuBenListItem>(std::move(rows));
    }

    Here<bool> isResultShown_;  // after a lost connection the server sends the result once more
};

const Registered<TaskGuideTuanDuiFuBenView> taskGuideTuanDuiFuBenView;
// For scripts.
const Offer<&TuanDuiFubenJieSuan::setData> howItEnded;
const OfferRow<TaskTuanDuiFuBenListItem> scoreRow;
const AtStake dungeons([] { return MapUtil::isTuanDuiFu(); },
                       [] {
                           constexpr int32_t losesRewardText = 180195;
                           return language(losesRewardText);
                       });

}  // namespace
