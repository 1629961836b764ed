#include "features/dungeons/events.h"
#include "features/dungeons/xiuluo/XiuluoChest.h"
#include "gamedata/DateUtil.h"
#include "renwuyindao_xiuluobaozangUI.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/Color.h"
#include "velm/ObjFilterUtil.h"

namespace {

constexpr const char* chest = "xiuluochest";

// The panel that is shown in the temple of asuras. It says whether the boss that guards the treasure chest is dead, and
// has a button that opens the chest.
struct TaskGuideXiuluobaozang : renwuyindao_xiuluobaozangUI {
    TaskGuideXiuluobaozang() {
        click(chestButton, [] {
            if (!session<XiuluoChest>().isOpen()) return AlertCode(Texts::chestIsClosed);
            UIopenManager::Open({.type = chest, .action = MenuParams::OPEN});
        });
        click(leaveButton, [] { SendEvent(Events::s_exitfuben); });
        follow(*this, [] { return session<XiuluoChest>().left(); }).tell([this](int32_t seconds) { show(seconds); });
    }
    // `seconds` are left until the boss comes back; 0 while it is alive.
    void show(int32_t seconds) {
        bool isDead = seconds > 0;
        bossLabel.text(language(isDead ? Texts::bossKilled : Texts::bossAppeared));
        bossLabel.color(isDead ? Color::RED : Color::ALIVE);
        returnTimeLabel.text(isDead ? DateUtil::getPeriodTimes(seconds) + "后复活" : "");
        ObjFilterUtil::showEffect(chestButton, isDead);
    }
};

const Registered<TaskGuideXiuluobaozang> taskGuideXiuluobaozang;

}  // namespace
