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

// Beside the fight for a gate: who has fallen. There is no way out before it is over, and then one leaves by himself.
class DupKelumenView : public renwuyindao_kelumenUI {
public:
    DupKelumenView() {
        click(but_tuichu, [] { leave(); });
        addEvent(Events::fubenAnimalNum, [this](int32_t, int32_t) {
            session<FubenDataControl>().isCleared() ? dupOver(dungeon_.id) : showCounts();
        });
        addEvent(Events::fubenAnimalNumChange, [this](bool) { showCounts(); });
        addEvent(Events::funbenOver, &DupKelumenView::dupOver);
        addEvent(Events::sfubenshibai, [this] {
            if (parent()) leadOut(toLeave);
        });
        follow(*this, [this] {
            return dungeon_.cailaifuben();  // he may rise while he fights
        }).tell([this](const DupVo::Award& award) { setAwaditem(award_, award.items, award.counts, false); });
    }
    void dataSource(const Value& scene) override {
        dungeon_ = DupVo(FubenDataControl::dungeonOf(scene.i()));
        showIf(false, but_tuichu);
        showCounts();
        left_.start(FubenDataControl::timeLeft());
    }
    void removedFromStage() override { left_.stop(); }

private:
    static constexpr int32_t toLeave = 15;

    void showCounts() {
        constexpr int32_t itsBosses = 16008, otherBosses = 18050, monsters = 16007;
        const auto& dungeons = session<FubenDataControl>();
        const auto &all = dungeons.targets, &killed = dungeons.killed;
        auto line = [](int32_t text, int32_t most, int32_t done) {
            return most ? language(text, done, most) + "\n" : "";
        };
        bool isFirstGate = dungeon_.id == FubenDataControl::dungeonOf(MAP_KELUMEN);
        lab_shuliang.text(line(isFirstGate ? itsBosses : otherBosses, all.bosses, killed.bosses) +
                          line(monsters, all.monsters, killed.monsters));
    }
    void dupOver(int32_t id) {
        if (id != dungeon_.id || !parent()) return;
        showCounts();
        leadOut(table("script")[id].i("daojishi", toLeave));
    }
    void leadOut(int32_t wait) {
        left_.stop();
        session<WayOut>().open(wait, leave, lab_sj);
        showIf(true, but_tuichu);
        ObjFilterUtil::showEffect(but_tuichu, true);
    }
    static void leave() {
        avatar().halt();
        SendEvent(Events::s_exitfuben);
    }

    DupVo dungeon_{0};
    Countdown left_{lab_sj, DateUtil::getPeriodTimes4};
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(img_wp1, 5, 1, SlotLook{.offx = 2});
};

const Registered<DupKelumenView> dupKelumenView;

}  // namespace
