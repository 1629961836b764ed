#include "features/tasks/npc/JieFengTimeFuc.h"
#include "features/tasks/npc/NpcShowDescView.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "npc_huodong_bosszhijiaUI.h"
#include "npc_huodong_tiankongUI.h"
#include "npc_manhuangUI.h"
#include "screens/Deal.h"
#include "screens/panels/KuaiSuGouMaiView.h"
#include "screens/panels/NpcPage.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/Needed.h"
#include "script/Offer.h"
#include "world/replication/FlyControl.h"

namespace {

// A gate with one place behind it: the station that has the number of the NPC's type.
class GateView : public npc_huodong_bosszhijiaUI {
public:
    GateView() {
        click(btn_chuansong, [this] { enter(); });
    }
    void dataSource(const Value& npc) override {
        npc_ = {npc.i("type"), npc.i("npcid")};
        session<JieFengTimeFuc>().setInit(daojishi, table("post")[npc_.type]["kaifu_zhihou"].i());
    }

protected:
    virtual void enter() { NpcShowDescView::travel(npc_); }
    NpcTag npc_{};
};

struct NpcXiuluoshendian : GateView {};

// The first floor of the home of bosses is for everybody with a VIP level, also a lent one.
struct NpcBossZhiJia : GateView {
    void enter() override {
        constexpr int32_t forVips = 21461;
        if (myself().vip >= 1) return GateView::enter();
        MessageAlert(forVips, [] { UIopenManager::Open({"quanli", 1}); }, {.cancel = true});
    }
};

// Above it, those whose level doesn't reach pay.
struct NpcBoss2View : GateView {
    void enter() override { MessageAlert({entering, npc_.type}, {.cancel = true}); }
    static Asking entering(int32_t station) {
        constexpr int32_t pays = 21121;
        const Value& row = table("post")[station];
        int32_t level = row["type1_num"][0].i();
        Order go{[](int32_t station) { session<FlyControl>().sendCs(station); }, station};
        if (session<UserData>().vipNum() >= level) return {.yes = go};
        return paying({row["type2"][0].i(), row["type2_num"][0].i()}, language(pays, level, Deal::sum), go);
    }
};

// The wild lands take something for each entry.
class MangHuanNpcView : public npc_manhuangUI {
public:
    MangHuanNpcView() {
        click(btn_jrfb, [this] {
            if (held() >= needed()) session<FlyControl>().chuansong(type_);
            else quickBuy();
        });
        click(btn_ksgm, &MangHuanNpcView::quickBuy);
        redrawOn(Events::updateproconts, &MangHuanNpcView::showCount);
    }
    void dataSource(const Value& npc) override {
        type_ = npc.i("type");
        need_item.text(table("item")[item()].s("name"));
        showCount();
    }

private:
    const Value& station() const { return table("post")[type_]; }
    int32_t item() const { return station()["type1"][0].i(); }
    int32_t needed() const { return station()["type1_num"][0].i(); }
    int64_t held() const { return heldOf(item()); }
    void showCount() { showShare(lab_digongmiaoshu, held(), needed()); }
    void quickBuy() { session<KuaiSuGouMaiView>().showKuaiJie("manhuang"); }
    int32_t type_ = 0;
};

// Here the frame has the button.
struct NpcLuDraView : MangHuanNpcView {
    NpcLuDraView() { showIf(false, btn_jrfb, btn_ksgm); }
};

// Its rules; from there on the city has a way of its own.
struct NpcTianKongZhiCheng : npc_huodong_tiankongUI {
    void dataSource(const Value&) override { showIf(false, btn_chuansong, daojishi); }
};

const NpcPage<NpcXiuluoshendian> temple(410);
const NpcPage<NpcTianKongZhiCheng> skyCity(424);
const NpcPage<NpcLuDraView> oldTemple(35);
const NpcPage<NpcBossZhiJia> home(211);
const NpcPage<NpcBoss2View> upperFloors(350, 351);
const NpcPage<MangHuanNpcView> wildLands(333, 337);

// For scripts.
const OfferAs countdown(
    "JieFengTimeFuc.setInit",
    [](UILabel* label, int32_t day, std::string text) {
        if (label) {
            label->pattern(text);
            session<JieFengTimeFuc>().setInit(*label, day);
        }
    },
    0, "{0}");
const Offer<&JieFengTimeFuc::clearFuct> countdownEnds;

}  // namespace
