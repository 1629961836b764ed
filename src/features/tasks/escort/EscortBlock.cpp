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
    click(followButton, [] { SendEvent(Events::dartGenSui); });
    click(giveUpButton, &EscortBlock::giveUp);
    click(protectButton, &EscortBlock::buySafety);
    click(helpButton, &EscortBlock::callForHelp);
    // A new escort has begun, so the player can call for help at once.
    addEvent(Events::send_isclickyabiao, [this] { canCallFrom_ = 0; });
    follow(*this, GlobalConfig::serverSeconds).tell([this](int32_t) { refreshTime(); });
}

void EscortBlock::refreshTime() {
    const OwnDart& dart = session<OwnDart>();
    int32_t secondsLeft = GlobalConfig::daojishi(int64_t{dart.began} + escortRules().i("failed_time"));
    timeLabel.fillIn(DateUtil::getPeriodTimes(std::max(secondsLeft, 0)));
    protectButton.disabled(GlobalConfig::daojishi(dart.safeUntil) > 0);
    helpButton.disabled(GlobalConfig::daojishi(canCallFrom_) > 0);
}

// Asks the player whether he wants to give up the escort. When the cart has arrived already, nothing is asked.
void EscortBlock::giveUp() {
    MessageAlert([]() -> Asking {
        constexpr int32_t askToGiveUpEscort = 102686;
        using Task = TaskTrackItemVO;
        const auto& escorts = session<TaskDataManager>().getTaskType(Task::T_chargeDart);
        bool hasArrived = !escorts.empty() && escorts[0].tState > Task::ACCEPTED;
        if (escorts.empty() || hasArrived) return {};
        return {language(askToGiveUpEscort), {Events::S_quitPrestigeTask, escorts[0].tID}};
    });
}

// Asks the player whether he pays for the protection of his cart: for a minute nobody can attack it.
void EscortBlock::buySafety() {
    MyAlert([]() -> Asking {
        constexpr int32_t askToProtect = 102698;
        return paying(escortRules()["wudi_gold"], language(askToProtect), Events::s_wudidart);
    });
}

// Writes a message with the position of the player into the chat of his guild. The members can tap the position to go
// there.
void EscortBlock::callForHelp() {
    constexpr int32_t noGuild = 101925, callText = 102688;
    constexpr int secondsBetweenCalls = 60;
    const auto& me = myself();
    if (!me.familyId) return alertLanguage(noGuild);
    // The chat turns this text into a link to the place.
    Cell cell = session<MapData>().currPoint;
    std::string link =
        "|" + std::to_string(MapUtil::here()) + "|" + std::to_string(cell.x) + "|" + std::to_string(cell.y) + "|&&pos|";
    helpButton.disabled(true);
    canCallFrom_ = GlobalConfig::secondsAfter(secondsBetweenCalls);
    ChatObjVO message{.type = ChatObjVO::Guild, .cont = language(callText, me.nickname, link), .id = me.id};
    message.sendName = me.nickname;
    SendEvent(Events::startSendChat, message);
}
