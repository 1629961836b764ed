#include "features/dungeons/defence/events.h"
#include "features/dungeons/defence/FengMoControl.h"
#include "features/dungeons/events.h"
#include "features/dungeons/FubenDataControl.h"
#include "fengmodafangUI.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/ShopVo.h"
#include "renwuyindao_fengmodaUI.h"
#include "screens/Column.h"
#include "screens/Deal.h"
#include "screens/hooks.h"
#include "screens/panels/events.h"
#include "screens/panels/room.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/NewbieControl.h"
#include "script/Offer.h"
#include "script/session.h"
#include "session/MainSprite.h"
#include "velm/ObjFilterUtil.h"
#include "velm/UIMouseMgr.h"
#include "world/events.h"
#include "world/leaving.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"

namespace {

constexpr int32_t commonScroll = 210200120, strongScroll = 210200122;  // items that summon common and strong demons
constexpr int32_t startText = 160140, leaveText = 160141, fragmentsText = 215453;

FengMoControl& control() { return session<FengMoControl>(); }
int32_t mostSummons() { return table("new_tafang")["attack"][strongScroll].i("max_num"); }

// Buttons with which the player summons additional demons at the seal, because more kills bring a larger reward.
class FengMoZhaoHuanView : public fengmodafangUI {
public:
    FengMoZhaoHuanView() {
        standInColumn(*this, Rank::Work, Anchor::Near, 84);
        click(commonButton, [this] { summon(commonScroll); });
        click(strongButton, [this] { summon(strongScroll); });
        addEvent(Events::mobiletask_show, [this](bool on) { visible(on); });
        addEvent(Events::updateproconts, [this](int32_t) { showCounts(); });
        addEvent(Events::changeButLabel, &FengMoZhaoHuanView::began);
        addEvent(Events::returnfengmobo, [this](int32_t) { began(); });
        addEvent(Events::fengmonunchange, [this] {
            if (*control().zhaoHuanShuliang >= mostSummons()) removeSelf();
        });
    }
    void show() override {
        constexpr int millisecondsToLook = 500;
        if (*control().zhaoHuanShuliang >= mostSummons()) return;
        session<MainSprite>().addChild(*this);
        visible(true);
        showCounts();
        const DupInfoVo* today = session<FubenDataControl>().find(MAP_FENGMO);
        bool isFirstRunToday = !today || !today->completenum;
        if (isFirstRunToday) doOnce(millisecondsToLook, &FengMoZhaoHuanView::point);
    }
    void removedFromStage() override { arrow_->removeFromParent(); }
    // Uses a scroll. If the player has none, he is asked whether he wants to buy one for it.
    void summon(int32_t scroll) {
        arrow_->removeFromParent();
        SendEvent(Events::fengmostart);
        MessageAlert({askToSummon, scroll}, {.id = scroll});
    }

private:
    void point() { arrow_->showDis(strongButton, NewbieView::Above); }
    void began() {
        clearTimer(&FengMoZhaoHuanView::point);
        arrow_->removeFromParent();
    }
    void showCounts() {
        commonCountLabel.text(std::to_string(heldOf(commonScroll)));
        strongCountLabel.text(std::to_string(heldOf(strongScroll)));
    }
    static Asking askToSummon(int32_t scroll) {
        Order summon{Events::S_UseItemFengMo, scroll};
        if (heldOf(scroll) > 0) return {.yes = summon};
        auto ware = Hooks::getShopVo(scroll);
        if (!ware) {
            AlertCode(Texts::itemIsMissing);
            return Asking();
        }
        return Deal{{{ware->MoneyType, ware->money}}, {{scroll, 1}}}.buying(summon);
    }
    const std::shared_ptr<NewbieView> arrow_ = make<NewbieView>();
};
// Shows these buttons while the player is at the seal.
struct SummonsHere : Owner {
    SummonsHere() {
        addEvent(Events::minmapChangeid, [](int32_t scene) {
            if (MapUtil::isFengMoMap(scene)) return session<FengMoZhaoHuanView>().show();
            if (auto* shown = session().find<FengMoZhaoHuanView>()) shown->removeSelf();
        });
    }
};
const Controller<SummonsHere> summons;
const OfferMember summonsFor("click", &FengMoZhaoHuanView::summon);  // for scripts

// The panel that is shown at the seal of the demons, with a button that starts the fight, the number of the wave, the
// kills and the rewards.
class FengMoTask : public renwuyindao_fengmodaUI {
public:
    FengMoTask() {
        fragmentsCaption.text(language(fragmentsText));
        click(startButton, &FengMoTask::startOrLeave);
        click(finishButton, &FengMoTask::finish);
        // The fight has begun.
        addEvent(Events::changeButLabel, &FengMoTask::began);
        // A wave of demons has come.
        addEvent(Events::returnfengmobo, [this](int32_t wave) {
            began();
            showWave(wave);
        });
        // Demons were killed.
        addEvent(Events::updatefengmoexp, [this](int64_t exp, int32_t, int32_t kills) { showProgress(exp, kills); });
        // The player has summoned more demons.
        addEvent(Events::fengmonunchange, &FengMoTask::showSummons);
        // If the player summons demons before the fight, an arrow points at the button that starts it.
        addEvent(Events::fengmostart, [this] {
            if (!isRunning_ && parent()) arrow_->showDis(startButton, NewbieView::Above);
        });
        // If a task has sent the player here and he does nothing, the fight starts by itself.
        follow(*this, [this] { return isIdleInTask(); }).tell([](bool isIdle) {
            if (isIdle) control().s_Start();
        });
    }
    void dataSource(const Value&) override {
        initListener();
        showWave(0);
        showSummons();
        countdown_.start(FubenDataControl::timeLeft());
        showProgress(0, 0);
    }
    void removedFromStage() override {
        countdown_.stop();
        arrow_->removeFromParent();
    }
    void initListener() {
        isRunning_ = false;
        showButton();
    }
    // The fight has begun, or the player has come back into it. His role begins to fight automatically.
    void began() {
        if (isRunning_) return;
        isRunning_ = true;
        showButton();
        if (!fight().isHook()) fight().startHook();
    }
    void showProgress(int64_t exp, int32_t kills) {
        auto experienceText = [](int64_t exp) { return MoneyUtil::getMoneyShowStr(static_cast<double>(exp)); };
        int64_t fragments = FengMoControl::fragmentsFor(kills), mostFragments = FengMoControl::fragmentsFor(INT32_MAX);
        killsLabel.text(share(std::to_string(kills), FengMoControl::terms().s("maxkill")));
        fragmentsLabel.text(share(std::to_string(fragments), std::to_string(mostFragments)));
        showIf(!FengMoControl::isShowFengmoExp(), fragmentsCaption, fragmentsLabel);
        experienceLabel.text(share(experienceText(exp), experienceText(FengMoControl::maxExp())));
    }

private:
    // Whether the main task has sent the player here, and he hasn't touched the screen for ten seconds. Then the fight
    // starts by itself.
    bool isIdleInTask() const {
        constexpr double milliseconds = 10000;
        bool isIdle = seesWorld() && UIMouseMgr::untouchedFor() >= milliseconds;
        return !isRunning_ && FengMoControl::isGuided() && isIdle;
    }
    static std::string share(const std::string& value, const std::string& most) { return value + "/" + most; }
    void showWave(int32_t wave) {
        std::string waves = std::to_string(FengMoControl::terms()["item_num"].size());
        waveLabel.fillIn(share(std::to_string(wave), waves));
    }
    void showSummons() { summonsLabel.fillIn(*control().zhaoHuanShuliang, mostSummons()); }
    void showButton() {
        startButton.label(language(isRunning_ ? leaveText : startText));
        ObjFilterUtil::showEffect(startButton, !isRunning_);
        if (isRunning_) arrow_->removeFromParent();
    }
    void startOrLeave() {
        if (isRunning_) return SendEvent(Events::s_exitfuben);
        control().s_Start();
    }
    void finish() {
        if (!FengMoControl::isOver()) MessageAlert(askToFinish);
    }
    static Asking askToFinish() {
        int32_t price = table("duplicate")[MAP_FENGMO].i("clear_gold");
        return paying({MoneyUtil::Yuanbao, price}, language(Texts::finishAtOnce), [] { control().finishAtOnce(); });
    }

    const std::shared_ptr<NewbieView> arrow_ = make<NewbieView>();
    Countdown countdown_{timeLabel, DateUtil::getPeriodTimes4};
    bool isRunning_ = false;
};

const Registered<FengMoTask> fengMoTask;
const Offer<&FengMoTask::initListener> notBegun;
const OfferMember fightAtSeal[] = {
    {"init", [](FengMoTask& panel, int32_t scene) { panel.dataSource(scene); }},
    {"changeButLabel", &FengMoTask::began},
    {"upDateExp", [](FengMoTask& panel, int64_t exp, int32_t, int32_t kills) { panel.showProgress(exp, kills); }},
};
const AtStake seal([] { return FubenDataControl::dungeonOf(MapUtil::here()) == MAP_FENGMO; },
                   [] {
                       constexpr int32_t endsFightText = 16005;
                       return language(endsFightText);
                   });

}  // namespace
