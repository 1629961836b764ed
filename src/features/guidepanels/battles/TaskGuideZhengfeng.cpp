#include "gamedata/Battlefield.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_shuiyuzhengfengUI.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "world/leaving.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"

namespace {

// The panel at the left edge of the screen during the contest (谁与争锋), which the last living player wins. It shows
// the prizes and the time that is left.
class TaskGuideZhengfeng : public renwuyindao_shuiyuzhengfengUI {
public:
    TaskGuideZhengfeng() {
        const Value& rules = table("battle")[MAP_ZHENGFENG];
        firstPrize.show(rules.i("award1"));
        secondPrize.show(rules.i("award2"));
        click(leaveButton, [] { SendEvent(Events::bigactivity_exit); });
        follow(*this, timeLeft).tell([this](const std::string& left) { timeLabel.fillIn(left); });
    }

private:
    static std::string timeLeft() {
        const auto& battle = session<Battlefield>();
        return battle.isTold() ? DateUtil::getPeriodTimes(battle.left()) : language(Texts::preparation);
    }
};

const Registered<TaskGuideZhengfeng> taskGuideZhengfeng;
// The player is asked for confirmation before he leaves the contest, because afterwards he can't win any more.
const AtStake victory([] { return MapUtil::here() == MAP_ZHENGFENG; },
                      [] { return session<Battlefield>().left() ? language(Texts::askToGiveUp) : ""; });

}  // namespace
