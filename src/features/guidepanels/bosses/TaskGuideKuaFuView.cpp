#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/SceneHours.h"
#include "renwuyindao_kuafubossUI.h"
#include "renwuyindao_shijieBOSS_listUI.h"
#include "screens/Watcher.h"
#include "screens/widgets/fitText.h"
#include "script/session.h"
#include "session/guide/TaskGuidePlayerIntegralItem.h"
#include "world/leaving.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"

namespace {

struct TaskKuaFuListLabel : renwuyindao_shijieBOSS_listUI {
    void dataSource(const Value& told) override {
        renwuyindao_shijieBOSS_listUI::dataSource(told);
        dataSource(scoreRowOf(told));
    }
    void dataSource(const ScoreRow& row) {
        lab_paiming.text(std::to_string(row.num + 1));
        lab_name.text(row.name);
        fitText(lab_name);
        lab_jf.text(MoneyUtil::getMoneyShowStr(row.jifen));
    }
};

// Beside a boss for players of all servers: who hurts it most, and how long it is there.
class TaskGuideKuaFuView : public renwuyindao_kuafubossUI {
public:
    TaskGuideKuaFuView() {
        click(but_tuichu, [] { SendEvent(Events::bigactivity_exit); });
        followRanking<TaskKuaFuListLabel>(*this, list_xz, shpm, lab_zjpaiming, true);
        follow(*this, [] { return session<Battlefield>().phase.jifen; }).tell([this](int32_t wounds) {
            lab_sh.text(std::to_string(wounds));
        });
        follow(*this, [] { return openLeft(table("activity")[31]["open_time"]); }).tell([this](int32_t left) {
            lab_time.text(DateUtil::getPeriodTimes(left));
        });
    }
};

const Registered<TaskGuideKuaFuView> taskGuideKuaFuView;
const AtStake battlefields([] { return MapUtil::isShowkfBoss(); },
                           [] { return std::string(); });  // he can come back as long as the boss lives

}  // namespace
