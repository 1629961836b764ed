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

// Beside the treasure: whether its guard is dead, and the way to the chest.
struct TaskGuideXiuluobaozang : renwuyindao_xiuluobaozangUI {
    TaskGuideXiuluobaozang() {
        click(but_jiangli, [] {
            if (!session<XiuluoChest>().isOpen()) return AlertCode(Texts::chestIsClosed);
            UIopenManager::Open({.type = chest, .action = MenuParams::OPEN});
        });
        click(but_tuichu, [] { SendEvent(Events::s_exitfuben); });
        follow(*this, [] { return session<XiuluoChest>().left(); }).tell([this](int32_t left) { show(left); });
    }
    void show(int32_t left) {
        bool isOpen = left > 0;
        lab_bosszt.text(language(isOpen ? Texts::bossKilled : Texts::bossAppeared));
        lab_bosszt.color(isOpen ? Color::RED : Color::ALIVE);
        lab_sj.text(isOpen ? DateUtil::getPeriodTimes(left) + "后复活" : "");
        ObjFilterUtil::showEffect(but_jiangli, isOpen);
    }
};

const Registered<TaskGuideXiuluobaozang> taskGuideXiuluobaozang;

}  // namespace
