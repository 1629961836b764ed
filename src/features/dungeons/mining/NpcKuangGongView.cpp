#include "config/GlobalConfig.h"
#include "features/dungeons/mining/events.h"
#include "features/dungeons/mining/GuajiControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "meiriguaji_kgUI.h"
#include "npc_kuanggong_msUI.h"
#include "npc_kuanggong_rwUI.h"
#include "screens/Deal.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "velm/OfferRow.h"

namespace {

constexpr int32_t allClearedText = 215245, collectText = 215361;

const Value& terms() { return table("hook_wk")[1]; }

// The page about the player's miner: his work, his finds, and the next floor of the miners' tower.
class KuangGongView : public meiriguaji_kgUI {
public:
    KuangGongView() {
        click(dispatchButton, [] { session<GuajiControl>().sendPaiqian(1); });
        click(towerButton, [] {
            session<GuajiControl>().s_enter();
            UIopenManager::closeDialog("TongTianTa");
        });
    }
    // Shows the miner's level with his working time and pace, the same for the next level, and what he has found.
    void dataSource(const Miner& miner) {
        miner_ = miner;
        auto highestLevel = static_cast<int32_t>(terms()["uplevel_id"].size());
        levelLabel.text(levelText(miner.lvl));
        paceLabel.text(paceAt(miner.lvl));
        durationLabel.text(DateUtil::getPeriodTimes(duration()));
        bool isTop = miner.lvl >= highestLevel;  // there is no next level
        int32_t nextLevel = miner.lvl + 1;
        nextLevelLabel.text(isTop ? "max" : levelText(nextLevel));
        nextPaceLabel.text(isTop ? "max" : paceAt(nextLevel));
        nextDurationLabel.text(isTop ? "max" : DateUtil::getPeriodTimes(terms()["kg_time"][nextLevel - 1].i()));
        firstGoodsLabel.text(std::to_string(countOf(0)));
        secondGoodsLabel.text(std::to_string(countOf(1)));
        showFloor();
        upDateTime();
        doLoop(1000, &KuangGongView::upDateTime);
    }
    void clear() { clearTimer(&KuangGongView::upDateTime); }
    // The seconds until the miner comes back; 0 while he is idle.
    int32_t time() const {
        if (!miner_.time) return 0;
        return std::clamp(GlobalConfig::daojishi(int64_t{miner_.time} + duration()), 0, duration());
    }

private:
    static std::string levelText(int32_t level) { return std::to_string(level) + language(Texts::level); }
    // The seconds that a miner of this level needs for one find.
    static std::string paceAt(int32_t level) { return terms()["time_rate"][level - 1].s() + "秒"; }
    int32_t duration() const { return terms()["kg_time"][miner_.lvl - 1].i(); }
    int32_t countOf(size_t place) const { return place < miner_.goods.size() ? miner_.goods[place].num : 0; }

    void showFloor() {
        int32_t clearedFloor = session<GameStatic>().currTTT;
        const Value& next = table("wk_tongguan")[clearedFloor + 1];
        bool isAllCleared = next.isNull();
        towerButton.disabled(isAllCleared);
        floorLabel.text((isAllCleared ? table("wk_tongguan")[clearedFloor] : next).s("dituname"));
        if (isAllCleared) floorRewardLabel.text(language(allClearedText));
        else floorRewardLabel.fillIn(next.s("base"));
    }
    // Updates the remaining time and the miner's button. The button sends the miner out, or collects his finds if he
    // has any. It is hidden while the miner is digging and has found nothing.
    void upDateTime() {
        bool hasGoods = !miner_.goods.empty(), isIdle = !time();
        showIf(isIdle || hasGoods, dispatchButton);
        dispatchButton.label(hasGoods ? language(collectText) : dispatchText_);
        ObjFilterUtil::showEffect(dispatchButton, hasGoods);
        timeLeftLabel.fillIn(DateUtil::getPeriodTimes(time()));
    }

    const std::string dispatchText_ = dispatchButton.label();
    Miner miner_{};
};

// The page on which the player hires a miner. When he has one, it shows the miner instead.
class NpcKuangGongView : public npc_kuanggong_rwUI {
public:
    NpcKuangGongView() {
        setAwaditem(goods_, terms()["show"], {});
        hiringView.priceLabel.text(std::to_string(price_));
        hiringView.moneyClip.index(currency_ - 1);
        hiringView.conditionLabel.fillIn(terms().s("vip"), terms().s("level"));
        ObjFilterUtil::showEffect(hiringView.hireButton, true);
        click(hiringView.hireButton, &NpcKuangGongView::hire);
        addEvent(Events::rNpcGuajiData, &NpcKuangGongView::minerCame);
        showIf(false, hiringView, miner_);
    }
    void dataSource(const Value&) override { session<GuajiControl>().s_data(); }
    void removedFromStage() override { miner_.clear(); }

private:
    void minerCame(int32_t, int32_t, const Miner& miner) {
        if (!parent()) return;
        bool hasMiner = miner.lvl > 0;
        showIf(!hasMiner, hiringView);
        showIf(hasMiner, miner_);
        if (hasMiner) miner_.dataSource(miner);
        bool isDigging = miner.time && miner_.time() > 0;
        podium.show(isDigging ? "npc_wakuang" : "stand_wakuang");
    }
    void hire() { MessageAlert({askToHire, Price(currency_, price_)}); }
    static Asking askToHire(const Price& price) {
        return Deal{.costs = {price}, .isEveryday = true}.asking("确定花费{0}雇佣矿工吗？",
                                                                 [] { session<GuajiControl>().sendBuy(1); });
    }

    const int32_t price_ = terms()["uplevel_num"][0].i(), currency_ = terms()["uplevel_id"][0].i();
    BaseBoxpanel& goods_ = addOver<BaseBoxpanel>(rewardSlot, 8, 1, SlotLook{.offx = 2});
    KuangGongView& miner_ = View::part("view_kuanggong");
};

const Registered<NpcKuangGongView, KuangGongView> npcKuangGongView;
// For scripts.
const OfferMember shown("show", [](NpcKuangGongView&) { session<GuajiControl>().s_data(); });
const OfferRow<KuangGongView> minerPage;
const Offer<&KuangGongView::clear> stopsCounting;

}  // namespace
