#include "features/crossserver/battles/KuaFuDataControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_sangshiUI.h"
#include "screens/Watcher.h"
#include "world/notices/events.h"

namespace {

// Beside a siege of the dead: the player's points, and how long it lasts.
class TaskShangShiView : public renwuyindao_sangshiUI {
public:
    TaskShangShiView() {
        click(but_tuichu, [] { SendEvent(Events::bigactivity_exit); });
        follow(*this, [] { return session<KuaFuDataControl>().sangShiData->jifen; }).tell([this](int64_t points) {
            qian.fillIn(points);
        });
        follow(*this, [] {
            return session<KuaFuDataControl>().battle(Map_SangShi).toEnd();
        }).tell([this](int32_t left) { time.text(DateUtil::getPeriodTimes(left)); });
    }
};

const Registered<TaskShangShiView> taskShangShiView;

}  // namespace
