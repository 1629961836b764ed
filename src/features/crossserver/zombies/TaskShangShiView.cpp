#include "features/crossserver/battles/KuaFuDataControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_sangshiUI.h"
#include "screens/Watcher.h"
#include "world/notices/events.h"

namespace {

// The panel that is shown during the zombies' siege, with the player's points and the time that is left.
class TaskShangShiView : public renwuyindao_sangshiUI {
public:
    TaskShangShiView() {
        click(leaveButton, [] { SendEvent(Events::bigactivity_exit); });
        follow(*this, [] { return session<KuaFuDataControl>().sangShiData->jifen; }).tell([this](int64_t points) {
            pointsLabel.fillIn(points);
        });
        follow(*this, [] {
            return session<KuaFuDataControl>().battle(Map_SangShi).toEnd();
        }).tell([this](int32_t seconds) { timeLeftLabel.text(DateUtil::getPeriodTimes(seconds)); });
    }
};

const Registered<TaskShangShiView> taskShangShiView;

}  // namespace
