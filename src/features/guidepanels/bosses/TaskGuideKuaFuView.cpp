#include "features/guidepanels/host/TaskGuidePlayerIntegralItem.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "renwuyindao_kuafubossUI.h"
#include "renwuyindao_shijieBOSS_listUI.h"
#include "screens/widgets/Countdown.h"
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
        bool isOn = DateUtil::isOpenActivity(hours[0].i(), hours[1].i());
        left_.start(isOn ? DateUtil::haveTimeNum(hours[0].i(), hours[1].i()) : 0);
    }
    void removedFromStage() override {
        left_.stop();
        renwuyindao_kuafubossUI::removedFromStage();
    }

private:
    Countdown left_{lab_time, DateUtil::getPeriodTimes};
};

const Registered<TaskGuideKuaFuView> taskGuideKuaFuView;

}  // namespace
