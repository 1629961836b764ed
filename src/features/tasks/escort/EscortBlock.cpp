#include "features/tasks/escort/EscortBlock.h"

#include "config/GlobalConfig.h"
#include "features/chat/events.h"
#include "features/tasks/escort/escort.h"
#include "features/tasks/escort/events.h"
#include "features/tasks/escort/OwnDart.h"
#include "features/tasks/tracker/events.h"
#include "gamedata/ChatObjVO.h"
#include "gamedata/DateUtil.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/TaskDataManager.h"
#include "screens/Watcher.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"

namespace {

const Registered<EscortBlock> escortBlock;

}  // namespace

EscortBlock::EscortBlock() {
    click(but_huson, [] { SendEvent(Events::dartGenSui); });
    click(but_faqi, &EscortBlock::giveUp);
    click(buff, &EscortBlock::buySafety);
    click(banhui, &EscortBlock::callForHelp);
    addEvent(Events::send_isclickyabiao, [this] { helpFrom_ = 0; });
    follow(*this, GlobalConfig::serverSeconds).tell([this](int32_t) { refreshTime(); });
}

void EscortBlock::refreshTime() {
    const OwnDart& dart = session<OwnDart>();
    int32_t left = GlobalConfig::daojishi(int64_t{dart.began} + escortRules().i("failed_time"));
    time.fillIn(DateUtil::getPeriodTimes(std::max(left, 0)));
    buff.disabled(GlobalConfig::daojishi(dart.safeUntil) > 0);
    banhui.disabled(GlobalConfig::daojishi(helpFrom_) > 0);
}

void EscortBlock::giveUp() {
    MessageAlert([]() -> Asking {
        using Task = TaskTrackItemVO;
        const auto& tasks = session<TaskDataManager>().getTaskType(Task::T_chargeDart);
        if (tasks.empty() || tasks[0].tState > Task::ACCEPTED) return {};  // he is told that it has arrived
        return {language(102686), {Events::S_quitPrestigeTask, tasks[0].tID}};
    });
}

void EscortBlock::buySafety() {
    MyAlert([]() -> Asking { return paying(escortRules()["wudi_gold"], language(102698), Events::s_wudidart); });
}

// The guild reads where he is, and can go there with a tap.
void EscortBlock::callForHelp() {
    constexpr int32_t noGuild = 101925;
    constexpr int pause = 60;
    const auto& me = myself();
    if (!me.familyId) return alertLanguage(noGuild);
    Cell cell = session<MapData>().currPoint;
    std::string link =
        "|" + std::to_string(MapUtil::here()) + "|" + std::to_string(cell.x) + "|" + std::to_string(cell.y) + "|&&pos|";
    banhui.disabled(true);
    helpFrom_ = GlobalConfig::secondsAfter(pause);
    ChatObjVO words{.type = ChatObjVO::Guild, .cont = language(102688, me.nickname, link), .id = me.id};
    words.sendName = me.nickname;
    SendEvent(Events::startSendChat, words);
}
