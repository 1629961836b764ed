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

constexpr int afterFailure = 30;
constexpr int32_t treasury = 19500;  // its reward is a chest

// Leads through a dungeon: how long one has, who is left, and what it brings.
class DupTaskView : public renwuyindao_fubenUI {
public:
    DupTaskView() {
        click(but_tuichu, [] { leave(); });
        click(but_lingqu, &DupTaskView::askToClaim);
        left_.overHandler(then(&DupTaskView::timeIsOver));
        addEvent(Events::funbenOver, &DupTaskView::funbenOver);
        addEvent(Events::sfubenshibai, &DupTaskView::failed);
        addEvent(Events::r_fubenAwad, &DupTaskView::end);
        addEvent(Events::fubenAnimalNum, [this](int32_t, int32_t) {
            session<FubenDataControl>().isCleared() ? funbenOver(dungeon_.id) : showTargets();
        });
        addEvent(Events::fubenAnimalNumChange, [this](bool) { showTargets(); });
        follow(*this, [this] {
            return dungeon_.cailaifuben();  // he may rise while he fights
        }).tell([this](const DupVo::Award& award) { setAwaditem(award_, award.items, award.counts, false); });
    }
    // The scene that was entered.
    void dataSource(const Value& scene) override {
        dungeon_ = DupVo(FubenDataControl::dungeonOf(scene.i()));
        isOver_ = isFailed_ = false;
        lab_name.text(dungeon_.name);
        showIf(false, but_lingqu);
        ObjFilterUtil::showEffect(but_lingqu, false);
        showIf(true, but_tuichu);
        showTargets();
        lab_sj.text("");
        if (int32_t time = FubenDataControl::timeLeft()) left_.start(time);
    }
    void removedFromStage() override { left_.stop(); }

private:
    void showTargets() {
        const auto& dungeons = session<FubenDataControl>();
        int32_t all = dungeons.targets.monsters + dungeons.targets.bosses;
        int32_t killed = dungeons.killed.monsters + dungeons.killed.bosses;
        lab_mb.text(all ? "剩余敌人：" + std::to_string(all - killed) : "");
    }
    // For the dungeon; then for its reward, or until one has to leave.
    void showTime(int64_t left) {
        lab_sj.text(isFailed_ ? language(Texts::leavesIn, left) : DateUtil::getPeriodTimes4(left));
    }
    void timeIsOver() {
        if (isFailed_) end();
        else if (isOver_) claim();
        else doOnce(1000, &DupTaskView::claimUnfinished);
    }
    // What he has done until then may be worth something, unless the server says that he has failed.
    void claimUnfinished() {
        if (scene() && !isFailed_ && !isOver_ && !left_.left()) claim();
    }
    void askToClaim() { MyAlert({claiming, dungeon_.id}); }
    static Asking claiming(int32_t dungeon) {
        constexpr int32_t leadsOut = 215334;
        bool isGoing = session<WayOut>().isOpen() || FubenDataControl::dungeonOf(MapUtil::here()) != dungeon;
        return isGoing ? Asking() : Asking{language(leadsOut), {Events::s_getfubenawad, dungeon, 0}};
    }
    void claim() { SendEvent(Events::s_getfubenawad, dungeon_.id, 0); }
    void end() {
        left_.stop();
        session<WayOut>().leave(leave, lab_sj);
    }
    static void leave() { SendEvent(Events::s_exitfuben); }
    void funbenOver(int32_t id) {
        if (id != dungeon_.id || !parent()) return;
        isOver_ = true;
        showTargets();
        if (id == treasury) {
            UIopenManager::Open({"xiuluochest", 0, MenuParams::OPEN});
            return SendEvent(Events::setshenmiaward);
        }
        // Who may take his time has it for the reward as well.
        if (int32_t wait = table("script")[id].i("daojishi"); wait && FubenDataControl::timeLeft()) left_.start(wait);
        showIf(true, but_lingqu);
        Taps::appeared(but_lingqu);  // in the place of the way out
        ObjFilterUtil::showEffect(but_lingqu, GameStatic::isPersonalBoss(id));
        showIf(false, but_tuichu);
    }
    void failed() {
        constexpr int32_t antHill = 21100, caveLostText = 18069, toRead = 15;
        if (!parent()) return;
        showIf(false, but_lingqu, but_tuichu);
        if (dungeon_.id == antHill) MessageAlert(caveLostText, leave);
        isFailed_ = true;
        left_.start(dungeon_.id == antHill ? toRead : afterFailure);
    }

    DupVo dungeon_{0};
    Countdown left_{then(&DupTaskView::showTime)};
    bool isOver_ = false, isFailed_ = false;
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(img_wp1, 3, 1, SlotLook{.offx = 8});
};

const Registered<DupTaskView> dupTaskView;
const OfferMember showsDungeon("showId", [](DupTaskView& panel, int32_t dungeon) { panel.dataSource(dungeon); });

}  // namespace
