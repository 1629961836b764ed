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

// Tells the player that a battle is over, and closes by itself. If `text` contains "{0}", this is replaced by a number,
// such as the seconds that the battle has taken. Whoever opens the window passes the number as the window's tag.
// Without a tag it is the number in the server's latest announcement.
struct Finished : huodong_wanchengUI {
    const std::string text;

    explicit Finished(std::string text) : text(std::move(text)) {
        click(okButton, [this] { close(); });
    }
    // Fills in the text, and opens the window as soon as nothing else needs the screen. Until then takeTurn() calls
    // this function again.
    void show() override {
        constexpr int timeToRead = 8000;  // in milliseconds
        auto* tagNumber = std::any_cast<int32_t>(&tag);
        int32_t number = tagNumber ? *tagNumber : session<GameStatic>().Hangjieshu;  // from the announcement
        textLabel.text(fillIn(text, {std::to_string(number)}));
        closeOther = false;  // the window opens by itself, so other windows stay open
        // A player who was in the battle picks up the loot first. The window also opens for players elsewhere: there it
        // only waits until the player stands still, because he may be on his way to some loot.
        bool wasInBattle = MapUtil::isDuplicate();
        if (wasInBattle && avatar().isAtRest()) SendEvent(Events::s_pickallthing);
        bool isPickingUp = hasSpoils() && (wasInBattle || !avatar().isAtRest());
        if (!takeTurn(Turn::Result, then(&Finished::show), this, !isPickingUp)) return;
        huodong_wanchengUI::show();
        doOnce(timeToRead, [this] { close(); });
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
