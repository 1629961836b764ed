#include "gamedata/Battlefield.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "renwuyindao_kuafubossUI.h"
#include "renwuyindao_shijieBOSS_listUI.h"
#include "world/map/MapUtil.h"

namespace {

struct Ranked {
    int32_t num;  // from 0
    BattleRank who;
};
struct TaskKuaFuListLabel : renwuyindao_shijieBOSS_listUI {
    void dataSource(const Ranked& row) {
        lab_paiming.text(std::to_string(row.num + 1));
        lab_name.text(MapUtil::getKfName(row.who.id, row.who.name));
        lab_jf.text(MoneyUtil::getMoneyShowStr(row.who.jifen));
    }
};

// Beside a boss for players of all servers: who hurts it most, and how long it is there.
class TaskGuideKuaFuView : public renwuyindao_kuafubossUI {
public:
    TaskGuideKuaFuView() {
        lab_zjpaiming.text(""), lab_sh.text("");
        click(but_tuichu, [] { SendEvent("bigactivity_exit"); });
        addEvent("s_kuafulist_datas", [this](const std::vector<BattleRank>& ranks, int32_t) { showRanks(ranks); });
        addEvent("s_kuafudatatimes", [this] { lab_sh.text(std::to_string(session<Battlefield>().phase.jifen)); });
    }
    void dataSource(const Value&) override {
        const Value& hours = table("activity")[31]["open_time"];
        daojishiNum_ = DateUtil::activityTime(hours[0].i(), hours[1].i());
        lab_time.text(DateUtil::getPeriodTimes(daojishiNum_));
        if (daojishiNum_ > 0) doLoop(1000, &TaskGuideKuaFuView::tick);
    }
    void removedFromStage() override {
        clearTimer(&TaskGuideKuaFuView::tick);
        renwuyindao_kuafubossUI::removedFromStage();
    }

private:
    void tick() {
        lab_time.text(DateUtil::getPeriodTimes(std::max(--daojishiNum_, 0)));
        if (daojishiNum_ <= 0) clearTimer(&TaskGuideKuaFuView::tick);
    }
    void showRanks(const std::vector<BattleRank>& ranks) {
        constexpr int32_t unranked = 10138;
        std::vector<Ranked> rows;
        for (const BattleRank& who : ranks) rows.push_back({static_cast<int32_t>(rows.size()), who});
        auto own = std::ranges::find(ranks, myself().id, &BattleRank::id);
        lab_zjpaiming.text(own == ranks.end() ? language(unranked) : std::to_string(own - ranks.begin() + 1));
        showIf(rows.empty(), shpm);
        list_xz.array<TaskKuaFuListLabel>(std::move(rows));
    }

    int32_t daojishiNum_ = 0;  // seconds
};

const Registered<TaskGuideKuaFuView> entered;

}  // namespace
