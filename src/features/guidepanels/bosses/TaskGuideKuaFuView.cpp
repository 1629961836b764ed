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

// A player in the ranking with his damage.
struct TaskKuaFuListLabel : renwuyindao_shijieBOSS_listUI {
    // Scripts fill the row with a record of their own.
    void dataSource(const Value& record) override {
        renwuyindao_shijieBOSS_listUI::dataSource(record);
        dataSource(scoreRowOf(record));
    }
    void dataSource(const ScoreRow& row) {
        placeLabel.text(std::to_string(row.num + 1));
        nameLabel.text(row.name);
        fitText(nameLabel);
        damageLabel.text(MoneyUtil::getMoneyShowStr(row.jifen));
    }
};

// The panel at the left edge of the screen during the fight against a boss for the players of all servers. It shows who
// has done the most damage, and the time that is left.
class TaskGuideKuaFuView : public renwuyindao_kuafubossUI {
public:
    TaskGuideKuaFuView() {
        click(leaveButton, [] { SendEvent(Events::bigactivity_exit); });
        followRanking<TaskKuaFuListLabel>(*this, rankingList, noRankingImage, ownPlaceLabel, true);
        follow(*this, [] { return session<Battlefield>().phase.jifen; }).tell([this](int32_t damage) {
            damageLabel.text(std::to_string(damage));
        });
        constexpr int32_t activity = 31;  // its row has the hours of the boss
        follow(*this, [] { return openLeft(table("activity")[activity]["open_time"]); }).tell([this](int32_t seconds) {
            timeLabel.text(DateUtil::getPeriodTimes(seconds));
        });
    }
};

const Registered<TaskGuideKuaFuView> taskGuideKuaFuView;
// The player isn't asked for confirmation before he leaves this boss, because he can come back as long as the boss
// lives.
const AtStake battlefields([] { return MapUtil::isShowkfBoss(); }, [] { return std::string(); });

}  // namespace
