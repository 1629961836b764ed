#include "base/text.h"
#include "gamedata/GameStatic.h"
#include "huodong_wanchengUI.h"
#include "screens/panels/room.h"
#include "script/session.h"
#include "world/map/MapUtil.h"
#include "world/notices/WayOut.h"
#include "world/player/events.h"
#include "world/player/Player.h"

namespace {

// Tells those who fought that it is over, and goes by itself. The tag is the number that the server has told; whoever
// opens it without one means the last.
struct Finished : huodong_wanchengUI {
    const std::string text;

    explicit Finished(std::string text) : text(std::move(text)) {
        click(but_que, [this] { close(); });
    }
    void show() override {
        constexpr int toRead = 8000;
        auto* number = std::any_cast<int32_t>(&tag);
        label_1.text(fillIn(text, {std::to_string(number ? *number : session<GameStatic>().Hangjieshu)}));
        closeOther = false;                     // whatever the player is looking at
        bool isThere = MapUtil::isDuplicate();  // others hear of it wherever they are
        if (isThere && avatar().isAtRest()) SendEvent(Events::s_pickallthing);
        bool picksUp = hasSpoils() && (isThere || !avatar().isAtRest());
        if (!takeTurn(Turn::Result, then(&Finished::show), this, !picksUp)) return;
        huodong_wanchengUI::show();
        doOnce(toRead, [this] { close(); });
    }
};
struct NpcHangBossView : Finished {
    NpcHangBossView() : Finished("行会首领倒下了！\n大家并肩战斗了{0}秒。") {}
};
struct NpcJiDouBossWanCheng : Finished {
    NpcJiDouBossWanCheng() : Finished("激斗场的首领已被击败！\n勇士们，下次再会。") {}
};

const Registered<NpcHangBossView> guildBoss("hangboss");
const Registered<NpcJiDouBossWanCheng> duelBoss("jidouwancheng");

}  // namespace
