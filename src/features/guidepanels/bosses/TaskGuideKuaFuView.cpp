#include "features/guidepanels/host/TaskGuidePlayerIntegralItem.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "renwuyindao_kuafubossUI.h"
#include "renwuyindao_shijieBOSS_listUI.h"
#include "script/session.h"
#include "world/notices/events.h"

namespace {

struct TaskKuaFuListLabel : renwuyindao_shijieBOSS_listUI {
    void dataSource(const ScoreRow& row) {
        lab_paiming.text(std::to_string(row.num + 1));
        lab_name.text(row.name);
        lab_jf.text(MoneyUtil::getMoneyShowStr(row.jifen));
    }
};

// Beside a boss for players of all servers: who hurts it most, and how long it is there.
class TaskGuideKuaFuView : public renwuyindao_kuafubossUI {
public:
    TaskGuideKuaFuView() {
        lab_zjpaiming.text(""), lab_sh.text("");
        click(but_tuichu, [] { SendEvent(Events::bigactivity_exit); });
        addEvent(Events::s_kuafulist_datas, [this](const std::vector<BattleRank>& ranks, int32_t) {
            showRanking<TaskKuaFuListLabel>(list_xz, shpm, lab_zjpaiming, ranks, ownPlace(ranks));
        });
        addEvent(Events::s_kuafudatatimes, [this] { lab_sh.text(std::to_string(session<Battlefield>().phase.jifen)); });
    }
    void dataSource(const Value&) override {
        const Value& hours = table("activity")[31]["open_time"];
        bool isOn = DateUtil::activityTime(hours[0].i(), hours[1].i()) > 0;
        daojishiNum_ = isOn ? DateUtil::haveTimeNum(hours[0].i(), hours[1].i()) : 0;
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

    int32_t daojishiNum_ = 0;  // seconds
};

const Registered<TaskGuideKuaFuView> taskGuideKuaFuView;

}  // namespace
