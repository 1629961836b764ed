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

constexpr int32_t common = 210200120, strong = 210200122, begin = 160140, leave = 160141, fragments = 215453;

FengMoControl& control() { return session<FengMoControl>(); }
int32_t mostSummons() { return table("new_tafang")["attack"][strong].i("max_num"); }

// Calls more demons than would come by themselves: who can bear them earns more.
class FengMoZhaoHuanView : public fengmodafangUI {
public:
    FengMoZhaoHuanView() {
        standInColumn(*this, Rank::Work, Anchor::Near, 84);  // below, every prompt would move it
        click(btn_pt, [this] { summon(common); });
        click(but_er, [this] { summon(strong); });
        addEvent(Events::mobiletask_show, [this](bool on) { visible(on); });
        addEvent(Events::updateproconts, [this](int32_t) { showCounts(); });
        addEvent(Events::changeButLabel, &FengMoZhaoHuanView::began);
        addEvent(Events::returnfengmobo, [this](int32_t) { began(); });
        addEvent(Events::fengmonunchange, [this] {
            if (*control().zhaoHuanShuliang >= mostSummons()) removeSelf();
        });
    }
    void show() override {
        if (*control().zhaoHuanShuliang >= mostSummons()) return;
        session<MainSprite>().addChild(*this);
        visible(true);
        showCounts();
        const DupInfoVo* today = session<FubenDataControl>().find(MAP_FENGMO);
        if (!today || !today->completenum) doOnce(toLook, &FengMoZhaoHuanView::point);
    }
    void removedFromStage() override { arrow_->removeFromParent(); }
    // Whoever has none buys it on the spot.
    void summon(int32_t item) {
        arrow_->removeFromParent();
        SendEvent(Events::fengmostart);
        MessageAlert({calling, item}, {.id = item});
    }

private:
    static constexpr int toLook = 500;  // milliseconds
    void point() { arrow_->showDis(but_er, NewbieView::Above); }
    void began() {
        clearTimer(&FengMoZhaoHuanView::point);
        arrow_->removeFromParent();
    }
    void showCounts() {
        lab_pt.text(std::to_string(heldOf(common)));
        lab_gj.text(std::to_string(heldOf(strong)));
    }
    static Asking calling(int32_t item) {
        Order call{Events::S_UseItemFengMo, item};
        if (heldOf(item) > 0) return {.yes = call};
        auto sold = Hooks::getShopVo(item);
        if (!sold) {
            AlertCode(Texts::itemIsMissing);
            return Asking();
        }
        return Deal{{{sold->MoneyType, sold->money}}, {{item, 1}}}.buying(call);
    }
    const std::shared_ptr<NewbieView> arrow_ = make<NewbieView>();
};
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

// Leads through the fight at the seal.
class FengMoTask : public renwuyindao_fengmodaUI {
public:
    FengMoTask() {
        huodesuipian.text(language(fragments));
        click(but_shengji, &FengMoTask::startOrLeave);
        click(but_tg, &FengMoTask::finish);
        addEvent(Events::changeButLabel, &FengMoTask::began);
        addEvent(Events::returnfengmobo, [this](int32_t wave) {
            began();
            showWave(wave);
        });
        addEvent(Events::updatefengmoexp, [this](int64_t exp, int32_t, int32_t kills) { showProgress(exp, kills); });
        addEvent(Events::fengmonunchange, &FengMoTask::showSummons);
        addEvent(Events::fengmostart, [this] {
            if (!isRunning_ && parent()) arrow_->showDis(but_shengji, NewbieView::Above);
        });
        follow(*this, [this] { return onlyLooks(); }).tell([](bool on) {
            if (on) control().s_Start();
        });
    }
    void dataSource(const Value&) override {
        initListener();
        showWave(0);
        showSummons();
        left_.start(FubenDataControl::timeLeft());
        showProgress(0, 0);
    }
    void removedFromStage() override {
        left_.stop();
        arrow_->removeFromParent();
    }
    void initListener() {
        isRunning_ = false;
        showButton();
    }
    // Or he has come back into it.
    void began() {
        if (std::exchange(isRunning_, true)) return;
        showButton();
        if (!fight().isHook()) fight().startHook();  // the demons are coming
    }
    void showProgress(int64_t exp, int32_t kills) {
        const Value& terms = FengMoControl::terms();
        jindu_text.text(of(std::to_string(kills), terms.s("maxkill")));
        jindu_suipian.text(of(std::to_string(FengMoControl::fragmentsFor(kills)),
                              std::to_string(FengMoControl::fragmentsFor(INT32_MAX))));
        showIf(!FengMoControl::isShowFengmoExp(), huodesuipian, jindu_suipian);
        jindu_jingyan.text(of(MoneyUtil::getMoneyShowStr(static_cast<double>(exp)),
                              MoneyUtil::getMoneyShowStr(static_cast<double>(FengMoControl::maxExp()))));
    }

private:
    // Whoever was sent here by the main line sees how it goes, without a tap.
    bool onlyLooks() const {
        constexpr double patience = 10000;
        return !isRunning_ && FengMoControl::isGuided() && seesWorld() && UIMouseMgr::untouchedFor() >= patience;
    }
    static std::string of(const std::string& now, const std::string& most) { return now + "/" + most; }
    void showWave(int32_t wave) {
        std::string all = std::to_string(FengMoControl::terms()["item_num"].size());
        lab_bs.fillIn(of(std::to_string(wave), all));
    }
    void showSummons() { lab_zhaohuan.fillIn(*control().zhaoHuanShuliang, mostSummons()); }
    void showButton() {
        but_shengji.label(language(isRunning_ ? leave : begin));
        ObjFilterUtil::showEffect(but_shengji, !isRunning_);
        if (isRunning_) arrow_->removeFromParent();
    }
    void startOrLeave() {
        if (isRunning_) return SendEvent(Events::s_exitfuben);
        control().s_Start();
    }
    void finish() {
        if (FengMoControl::isOver()) return;
        MessageAlert([] {
            return paying({MoneyUtil::Yuanbao, table("duplicate")[MAP_FENGMO].i("clear_gold")},
                          language(Texts::finishAtOnce), [] { control().finishAtOnce(); });
        });
    }

    const std::shared_ptr<NewbieView> arrow_ = make<NewbieView>();
    Countdown left_{daojishi, DateUtil::getPeriodTimes4};
    bool isRunning_ = false;
};

const Registered<FengMoTask> fengMoTask;
const Offer<&FengMoTask::initListener> notBegun;
const OfferMember fightAtSeal[] = {
    {"init", [](FengMoTask& panel, int32_t scene) { panel.dataSource(scene); }},
    {"changeButLabel", &FengMoTask::began},
    {"upDateExp", [](FengMoTask& panel, int64_t exp, int32_t, int32_t kills) { panel.showProgress(exp, kills); }},
};
const AtStake seal([] { return MapUtil::here() / 100 * 100 == MAP_FENGMO; }, [] { return language(16005); });

}  // namespace
