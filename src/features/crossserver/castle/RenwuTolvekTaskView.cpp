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

// Beside the siege of the castle: who holds it, how the guilds stand, and how long it lasts. In the end it leads out.
class RenwuTolvekTaskView : public renwuyindao_gongchengUI {
public:
    RenwuTolvekTaskView() {
        redrawOn(Events::TOLVEK_RANK, &RenwuTolvekTaskView::showRanking);
        addEvent(Events::return_tolvekname, &RenwuTolvekTaskView::showOwner);
        lab_time1.text("");
    }
    void dataSource(const Value&) override {
        showIf(false, fact_name);
        showIf(true, lab_zltime);
        lab_zltime.fillIn(DateUtil::getPeriodTimes_b(terms().i("zl_time")));
        showOwner();
        showRanking();
        int32_t& ends = session<TolVeK>().siegeEnds;
        if (GlobalConfig::daojishi(ends) <= 0) ends = 0;  // of the last siege
        doLoop(1000, &RenwuTolvekTaskView::tick);
        tick();
    }
    void removedFromStage() override { clearTimer(&RenwuTolvekTaskView::tick); }

private:
    void showOwner() {
        constexpr int32_t nobody = 19001;
        const std::string& owner = session<TolVeK>().owner.gonghuiName;
        owner.empty() ? fact_name.text(language(nobody)) : fact_name.fillIn(owner);
    }
    void showRanking() {
        const SiegeRanking& ranking = *session<TolVeK>().ranking;
        std::vector<ScoreRow> rows;
        for (const SiegeRanked& guild : ranking.rows)
            rows.push_back({static_cast<int32_t>(rows.size()), guild.name, guild.jifen});
        gongchengpm.visible(rows.empty());
        list_xz.array<TaskGuidePlayerIntegralItem>(rows);
        lab_zjpaiming.text(std::to_string(ranking.place));
        lab_jf6.text(std::to_string(ranking.jifen));
    }
    // First nobody can take the castle.
    void tick() {
        constexpr int32_t toLeave = 10;
        int32_t ends = session<TolVeK>().siegeEnds, left = GlobalConfig::daojishi(ends);
        if (!ends) return;
        int32_t whole = DateUtil::activityAllTime(terms()["war_begin"][0].i(), terms()["war_end"][0].i());
        int32_t opening = terms().i("zl_time") - (whole - left);
        showIf(opening > 0, lab_zltime);
        showIf(opening <= 0, fact_name);
        if (opening > 0) lab_zltime.fillIn(DateUtil::getPeriodTimes_b(opening));
        if (left > 0) return lab_time1.fillIn(DateUtil::getPeriodTimes_b(left));
        clearTimer(&RenwuTolvekTaskView::tick);
        lab_time1.text(language(Texts::ended));
        if (!session<WayOut>().isOpen()) session<WayOut>().open(toLeave, Events::bigactivity_exit, lab_time1);
    }
};

const Registered<RenwuTolvekTaskView> renwuTolvekTaskView;

}  // namespace
