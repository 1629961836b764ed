#include "config/GlobalConfig.h"
#include "features/crossserver/castle/events.h"
#include "features/crossserver/castle/TolVeK.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_gongchengUI.h"
#include "screens/texts.h"
#include "session/guide/TaskGuidePlayerIntegralItem.h"
#include "world/notices/events.h"
#include "world/notices/WayOut.h"

namespace {

const Value& terms() { return table("league_battle")[MAP_TOLVEK]; }

// The panel that is shown during the siege of the castle, with the time that is left, the guild that holds the castle,
// and the ranking of the guilds. When the siege is over, the player is led out after some seconds.
class RenwuTolvekTaskView : public renwuyindao_gongchengUI {
public:
    RenwuTolvekTaskView() {
        redrawOn(Events::TOLVEK_RANK, &RenwuTolvekTaskView::showRanking);
        addEvent(Events::return_tolvekname, &RenwuTolvekTaskView::showOwner);
        timeLeftLabel.text("");
    }
    void dataSource(const Value&) override {
        showIf(false, ownerLabel);
        showIf(true, openingTimeLabel);
        openingTimeLabel.fillIn(DateUtil::getPeriodTimes_b(terms().i("zl_time")));
        showOwner();
        showRanking();
        int32_t& ends = session<TolVeK>().siegeEnds;
        bool isOfLastSiege = GlobalConfig::daojishi(ends) <= 0;
        if (isOfLastSiege) ends = 0;
        doLoop(1000, &RenwuTolvekTaskView::tick);
        tick();
    }
    void removedFromStage() override { clearTimer(&RenwuTolvekTaskView::tick); }

private:
    void showOwner() {
        constexpr int32_t noOwnerText = 19001;
        const std::string& guild = session<TolVeK>().owner.gonghuiName;
        if (guild.empty()) ownerLabel.text(language(noOwnerText));
        else ownerLabel.fillIn(guild);
    }
    void showRanking() {
        const SiegeRanking& ranking = *session<TolVeK>().ranking;
        std::vector<ScoreRow> rows;
        for (const SiegeRanked& guild : ranking.rows)
            rows.push_back({static_cast<int32_t>(rows.size()), guild.name, guild.jifen});
        noRankingImage.visible(rows.empty());
        rankingList.array<TaskGuidePlayerIntegralItem>(rows);
        ownPlaceLabel.text(std::to_string(ranking.place));
        ownPointsLabel.text(std::to_string(ranking.jifen));
    }
    // Shows the seconds that are left. In the first minutes of the siege the castle can't be taken: until then the
    // label with the owner shows how long that lasts.
    void tick() {
        int32_t ends = session<TolVeK>().siegeEnds;
        if (!ends) return;
        int32_t secondsLeft = GlobalConfig::daojishi(ends);
        int32_t duration = DateUtil::activityAllTime(terms()["war_begin"][0].i(), terms()["war_end"][0].i());
        int32_t secondsToOpening = terms().i("zl_time") - (duration - secondsLeft);
        showIf(secondsToOpening > 0, openingTimeLabel);
        showIf(secondsToOpening <= 0, ownerLabel);
        if (secondsToOpening > 0) openingTimeLabel.fillIn(DateUtil::getPeriodTimes_b(secondsToOpening));
        if (secondsLeft > 0) timeLeftLabel.fillIn(DateUtil::getPeriodTimes_b(secondsLeft));
        else end();
    }
    // Leads the player out of the siege after some seconds.
    void end() {
        constexpr int secondsToLeave = 10;
        clearTimer(&RenwuTolvekTaskView::tick);
        timeLeftLabel.text(language(Texts::ended));
        auto& way = session<WayOut>();
        if (!way.isOpen()) way.open(secondsToLeave, Events::bigactivity_exit, timeLeftLabel);
    }
};

const Registered<RenwuTolvekTaskView> renwuTolvekTaskView;

}  // namespace
