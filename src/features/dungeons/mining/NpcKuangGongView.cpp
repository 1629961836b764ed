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

constexpr int32_t allCleared = 215245, collect = 215361;

const Value& terms() { return table("hook_wk")[1]; }

// What the miner does and has found, and the next floor of the tower, which makes him better.
class KuangGongView : public meiriguaji_kgUI {
public:
    KuangGongView() {
        click(btn_pq, [] { session<GuajiControl>().sendPaiqian(1); });
        click(btn_gm, [] {
            session<GuajiControl>().s_enter();
            UIopenManager::closeDialog("TongTianTa");
        });
    }
    void dataSource(const Miner& miner) {
        miner_ = miner;
        int32_t most = static_cast<int32_t>(terms()["uplevel_id"].size()), lvl = miner.lvl, now = lvl - 1;
        lab_lvl.text(std::to_string(lvl) + language(Texts::level));
        lab_shouyi1.text(terms()["time_rate"][now].s() + "秒");
        lab_time1.text(DateUtil::getPeriodTimes(whole()));
        bool isTop = lvl >= most;
        lab_lvl2.text(isTop ? "max" : std::to_string(lvl + 1) + language(Texts::level));
        lab_shouyi2.text(isTop ? "max" : terms()["time_rate"][lvl].s() + "秒");
        lab_time2.text(isTop ? "max" : DateUtil::getPeriodTimes(terms()["kg_time"][lvl].i()));
        lab_hks.text(std::to_string(countOf(0)));
        lab_tk.text(std::to_string(countOf(1)));
        showFloor();
        upDateTime();
        doLoop(1000, &KuangGongView::upDateTime);
    }
    void clear() { clearTimer(&KuangGongView::upDateTime); }
    // Seconds until he is back.
    int32_t time() const {
        return miner_.time ? std::clamp(GlobalConfig::daojishi(int64_t{miner_.time} + whole()), 0, whole()) : 0;
    }

private:
    int32_t whole() const { return terms()["kg_time"][miner_.lvl - 1].i(); }
    int32_t countOf(size_t place) const { return place < miner_.goods.size() ? miner_.goods[place].num : 0; }

    void showFloor() {
        int32_t cleared = session<GameStatic>().currTTT;
        const Value& next = table("wk_tongguan")[cleared + 1];
        bool isThere = !next.isNull();
        btn_gm.disabled(!isThere);
        lab_dtname.text((isThere ? next : table("wk_tongguan")[cleared]).s("dituname"));
        isThere ? lab_dtms.fillIn(next.s("base")) : lab_dtms.text(language(allCleared));
    }
    // Sends him out, or takes what he has found; while he is busy and has nothing there is no button.
    void upDateTime() {
        bool hasGoods = !miner_.goods.empty();
        showIf(!time() || hasGoods, btn_pq);
        btn_pq.label(hasGoods ? language(collect) : dispatch_);
        ObjFilterUtil::showEffect(btn_pq, hasGoods);
        lab_wakuang.fillIn(DateUtil::getPeriodTimes(time()));
    }

    const std::string dispatch_ = btn_pq.label();
    Miner miner_{};
};

// A miner is hired here, and then sent to dig.
class NpcKuangGongView : public npc_kuanggong_rwUI {
public:
    NpcKuangGongView() {
        setAwaditem(goods_, terms()["show"], {});
        view_huodong.yuanbao.text(std::to_string(price_));
        view_huodong.clip_qianbi.index(currency_ - 1);
        view_huodong.lab_vip.fillIn(terms().s("vip"), terms().s("level"));
        ObjFilterUtil::showEffect(view_huodong.but_paiming, true);
        click(view_huodong.but_paiming, &NpcKuangGongView::hire);
        addEvent(Events::rNpcGuajiData, &NpcKuangGongView::minerCame);
        showIf(false, view_huodong, miner_);
    }
    void dataSource(const Value&) override { session<GuajiControl>().s_data(); }
    void removedFromStage() override { miner_.clear(); }

private:
    void minerCame(int32_t, int32_t, const Miner& miner) {
        if (!parent()) return;
        showIf(miner.lvl == 0, view_huodong);
        showIf(miner.lvl > 0, miner_);
        if (miner.lvl) miner_.dataSource(miner);
        podium.show(miner.time && miner_.time() > 0 ? "npc_wakuang" : "stand_wakuang");
    }
    void hire() {
        auto hiring = [](const Price& price) -> Asking {
            return Deal{.costs = {price}, .isEveryday = true}.asking("确定花费{0}雇佣矿工吗？",
                                                                     [] { session<GuajiControl>().sendBuy(1); });
        };
        MessageAlert({hiring, Price(currency_, price_)});
    }

    const int32_t price_ = terms()["uplevel_num"][0].i(), currency_ = terms()["uplevel_id"][0].i();
    BaseBoxpanel& goods_ = addOver<BaseBoxpanel>(item1, 8, 1, SlotLook{.offx = 2});
    KuangGongView& miner_ = View::part("view_kuanggong");
};

const Registered<NpcKuangGongView, KuangGongView> npcKuangGongView;
// For scripts.
const OfferMember shown("show", [](NpcKuangGongView&) { session<GuajiControl>().s_data(); });
const OfferRow<KuangGongView> minerPage;
const Offer<&KuangGongView::clear> stopsCounting;

}  // namespace
