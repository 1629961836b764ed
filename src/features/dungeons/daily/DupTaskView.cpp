#include "features/dungeons/daily/events.h"
#include "features/dungeons/events.h"
#include "features/dungeons/FubenDataControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "renwuyindao_fubenUI.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "script/session.h"
#include "session/events.h"
#include "velm/ObjFilterUtil.h"
#include "velm/Taps.h"
#include "world/entities/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/WayOut.h"
#include "world/player/Player.h"

namespace {

constexpr int secondsAfterFailure = 30;
constexpr int32_t treasury = 19500;  // the dungeon whose reward is a treasure chest

// The panel that is shown in a dungeon, with the time that is left, the number of enemies, and the reward, which the
// player claims here.
class DupTaskView : public renwuyindao_fubenUI {
public:
    // Connects the buttons, the countdown, and the events for killed enemies and for the end of the dungeon.
    DupTaskView() {
        click(leaveButton, [] { leave(); });
        click(claimButton, &DupTaskView::askToClaim);
        countdown_.overHandler(then(&DupTaskView::timeIsOver));
        // The dungeon is finished, the player has lost, or he has claimed the reward.
        addEvent(Events::funbenOver, &DupTaskView::funbenOver);
        addEvent(Events::sfubenshibai, &DupTaskView::failed);
        addEvent(Events::r_fubenAwad, &DupTaskView::end);
        // The server has sent the number of enemies. After a lost connection all of them may be dead already.
        addEvent(Events::fubenAnimalNum, [this](int32_t, int32_t) {
            if (session<FubenDataControl>().isCleared()) funbenOver(dungeon_.id);
            else showTargets();
        });
        // An enemy was killed.
        addEvent(Events::fubenAnimalNumChange, [this](bool) { showTargets(); });
        // The reward depends on the player's level, which can rise during the fight.
        follow(*this, [this] { return dungeon_.cailaifuben(); }).tell([this](const DupVo::Award& award) {
            setAwaditem(award_, award.items, award.counts, false);
        });
    }
    // Shows the dungeon to which a scene belongs. `scene` is the number of the scene.
    void dataSource(const Value& scene) override {
        dungeon_ = DupVo(FubenDataControl::dungeonOf(scene.i()));
        isOver_ = false;
        isFailed_ = false;
        nameLabel.text(dungeon_.name);
        showIf(false, claimButton);
        ObjFilterUtil::showEffect(claimButton, false);
        showIf(true, leaveButton);
        showTargets();
        timeLabel.text("");
        int32_t secondsLeft = FubenDataControl::timeLeft();  // 0 without a time limit
        if (secondsLeft) countdown_.start(secondsLeft);
    }
    void removedFromStage() override { countdown_.stop(); }

private:
    void showTargets() {
        const auto& dungeons = session<FubenDataControl>();
        int32_t enemies = dungeons.targets.monsters + dungeons.targets.bosses;
        int32_t killed = dungeons.killed.monsters + dungeons.killed.bosses;
        targetsLabel.text(enemies ? "剩余敌人：" + std::to_string(enemies - killed) : "");
    }
    // The countdown runs three times: until the dungeon ends, then until the reward is claimed by itself, and after a
    // defeat until the player has to leave.
    void showTime(int64_t seconds) {
        timeLabel.text(isFailed_ ? language(Texts::leavesIn, seconds) : DateUtil::getPeriodTimes4(seconds));
    }
    void timeIsOver() {
        if (isFailed_) end();
        else if (isOver_) claim();
        else doOnce(1000, &DupTaskView::claimUnfinished);
    }
    // The time was over before all enemies were dead. The player may get a part of the reward, unless the server has
    // reported a defeat meanwhile.
    void claimUnfinished() {
        bool isUndecided = !isFailed_ && !isOver_ && !countdown_.left();
        if (scene() && isUndecided) claim();
    }
    void askToClaim() { MyAlert({claiming, dungeon_.id}); }
    // The question before the reward is claimed, because the player is led out afterwards. There is none if he is
    // leaving already.
    static Asking claiming(int32_t dungeon) {
        constexpr int32_t claimAndLeaveText = 215334;
        bool isLeaving = session<WayOut>().isOpen() || FubenDataControl::dungeonOf(MapUtil::here()) != dungeon;
        if (isLeaving) return {};
        return {language(claimAndLeaveText), {Events::s_getfubenawad, dungeon, 0}};
    }
    void claim() { SendEvent(Events::s_getfubenawad, dungeon_.id, 0); }
    void end() {
        countdown_.stop();
        session<WayOut>().leave(leave, timeLabel);
    }
    static void leave() { SendEvent(Events::s_exitfuben); }
    // The dungeon is finished. The button for leaving is replaced by the one that claims the reward.
    void funbenOver(int32_t id) {
        if (id != dungeon_.id || !parent()) return;
        isOver_ = true;
        showTargets();
        if (id == treasury) {
            UIopenManager::Open({"xiuluochest", 0, MenuParams::OPEN});
            return SendEvent(Events::setshenmiaward);
        }
        // After some seconds the reward is claimed by itself, but not in a dungeon without a time limit.
        int32_t secondsToClaim = table("script")[id].i("daojishi");
        bool hasTimeLimit = FubenDataControl::timeLeft() > 0;
        if (secondsToClaim && hasTimeLimit) countdown_.start(secondsToClaim);
        showIf(true, claimButton);
        Taps::appeared(claimButton);
        ObjFilterUtil::showEffect(claimButton, GameStatic::isPersonalBoss(id));  // the button glows
        showIf(false, leaveButton);
    }
    void failed() {
        constexpr int32_t antHill = 21100, caveLostText = 18069, secondsToRead = 15;
        if (!parent()) return;
        showIf(false, claimButton, leaveButton);
        if (dungeon_.id == antHill) MessageAlert(caveLostText, leave);
        isFailed_ = true;
        countdown_.start(dungeon_.id == antHill ? secondsToRead : secondsAfterFailure);
    }

    DupVo dungeon_{0};
    Countdown countdown_{then(&DupTaskView::showTime)};
    bool isOver_ = false, isFailed_ = false;
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 3, 1, SlotLook{.offx = 8});
};

const Registered<DupTaskView> dupTaskView;
const OfferMember showsDungeon("showId", [](DupTaskView& panel, int32_t dungeon) { panel.dataSource(dungeon); });

}  // namespace
