#include "features/dungeons/daily/events.h"
#include "features/dungeons/events.h"
#include "features/dungeons/FubenDataControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_kelumenUI.h"
#include "screens/Watcher.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/ObjFilterUtil.h"
#include "world/entities/events.h"
#include "world/notices/WayOut.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"

namespace {

// The panel that is shown while the player defends a gate, with the number of bosses and monsters that he has killed.
// He can't leave before the end of the fight. Then he is led out after some seconds.
class DupKelumenView : public renwuyindao_kelumenUI {
public:
    // Connects the button, and the events for killed enemies and for the end of the defence.
    DupKelumenView() {
        click(leaveButton, [] { leave(); });
        // The server has sent the number of enemies. After a lost connection all of them may be dead already.
        addEvent(Events::fubenAnimalNum, [this](int32_t, int32_t) {
            if (session<FubenDataControl>().isCleared()) dupOver(dungeon_.id);
            else showCounts();
        });
        // An enemy was killed.
        addEvent(Events::fubenAnimalNumChange, [this](bool) { showCounts(); });
        // The defence ends with a victory or a defeat.
        addEvent(Events::funbenOver, &DupKelumenView::dupOver);
        addEvent(Events::sfubenshibai, [this] {
            if (parent()) leadOut(secondsToLeave);
        });
        // The reward depends on the player's level, which can rise during the fight.
        follow(*this, [this] { return dungeon_.cailaifuben(); }).tell([this](const DupVo::Award& award) {
            setAwaditem(award_, award.items, award.counts, false);
        });
    }
    void dataSource(const Value& scene) override {
        dungeon_ = DupVo(FubenDataControl::dungeonOf(scene.i()));
        showIf(false, leaveButton);
        showCounts();
        countdown_.start(FubenDataControl::timeLeft());
    }
    void removedFromStage() override { countdown_.stop(); }

private:
    static constexpr int32_t secondsToLeave = 15;

    void showCounts() {
        constexpr int32_t bossesOfGateText = 16008, bossesText = 18050, monstersText = 16007;
        const auto& dungeons = session<FubenDataControl>();
        const auto &targets = dungeons.targets, &killed = dungeons.killed;
        auto lineFor = [](int32_t text, int32_t done, int32_t total) {
            return total ? language(text, done, total) + "\n" : "";
        };
        bool isFirstGate = dungeon_.id == FubenDataControl::dungeonOf(MAP_KELUMEN);
        int32_t textForBosses = isFirstGate ? bossesOfGateText : bossesText;
        targetsLabel.text(lineFor(textForBosses, killed.bosses, targets.bosses) +
                          lineFor(monstersText, killed.monsters, targets.monsters));
    }
    void dupOver(int32_t id) {
        if (id != dungeon_.id || !parent()) return;
        showCounts();
        leadOut(table("script")[id].i("daojishi", secondsToLeave));
    }
    void leadOut(int32_t seconds) {
        countdown_.stop();
        session<WayOut>().open(seconds, leave, timeLabel);
        showIf(true, leaveButton);
        ObjFilterUtil::showEffect(leaveButton, true);
    }
    static void leave() {
        avatar().halt();
        SendEvent(Events::s_exitfuben);
    }

    DupVo dungeon_{0};
    Countdown countdown_{timeLabel, DateUtil::getPeriodTimes4};
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 5, 1, SlotLook{.offx = 2});
};

const Registered<DupKelumenView> dupKelumenView;

}  // namespace
