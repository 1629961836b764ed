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

// Beside the contest in which everybody fights for himself: what it brings, and how long it lasts.
class TaskGuideZhengfeng : public renwuyindao_shuiyuzhengfengUI {
public:
    TaskGuideZhengfeng() {
        const Value& terms = table("battle")[MAP_ZHENGFENG];
        img_wp1.show(terms.i("award1"));
        img_wp2.show(terms.i("award2"));
        click(but_tuichu, [] { SendEvent(Events::bigactivity_exit); });
        follow(*this, timeLeft).tell([this](const std::string& left) { lab_time.fillIn(left); });
    }

private:
    static std::string timeLeft() {
        const auto& battle = session<Battlefield>();
        return battle.isTold() ? DateUtil::getPeriodTimes(battle.left()) : language(Texts::preparation);
    }
};

const Registered<TaskGuideZhengfeng> taskGuideZhengfeng;
// Only who stays can be the last one.
const AtStake victory([] { return MapUtil::here() == MAP_ZHENGFENG; },
                      [] { return session<Battlefield>().left() ? language(Texts::askToGiveUp) : ""; });

}  // namespace
