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

// The page of an NPC at a gate with one place behind it. The row of the place in the table "post" has the number of the
// NPC's type.
class GateView : public npc_huodong_bosszhijiaUI {
public:
    GateView() {
        click(travelButton, [this] { enter(); });
    }
    void dataSource(const Value& npc) override {
        npc_ = {npc.i("type"), npc.i("npcid")};
        // Some places open on a certain day after the server's opening. Until then the label shows how much time is
        // left.
        session<JieFengTimeFuc>().setInit(opensInLabel, table("post")[npc_.type]["kaifu_zhihou"].i());
    }

protected:
    virtual void enter() { NpcShowDescView::travel(npc_); }
    NpcTag npc_{};
};

struct NpcXiuluoshendian : GateView {};

// The entrance to the home of the bosses. Its first floor is for players with a VIP level.
struct NpcBossZhiJia : GateView {
    void enter() override {
        constexpr int32_t onlyForVips = 21461;
        if (myself().vip >= 1) return GateView::enter();
        MessageAlert(onlyForVips, [] { UIopenManager::Open({"quanli", 1}); }, {.cancel = true});
    }
};

// The entrance to the upper floors. From a certain VIP level on players enter for free. Others can pay ingots.
struct NpcBoss2View : GateView {
    void enter() override { MessageAlert({entering, npc_.type}, {.cancel = true}); }
    static Asking entering(int32_t station) {
        constexpr int32_t askToPay = 21121;
        const Value& row = table("post")[station];
        int32_t freeFromLevel = row["type1_num"][0].i();
        Price price{row["type2"][0].i(), row["type2_num"][0].i()};
        Order enter{[](int32_t station) { session<FlyControl>().sendCs(station); }, station};
        if (session<UserData>().vipNum() >= freeFromLevel) return {.yes = enter};
        return paying(price, language(askToPay, freeFromLevel, Deal::sum), enter);
    }
};

// The entrance to the wild lands. Each entry costs some items, which the player can also buy here.
class MangHuanNpcView : public npc_manhuangUI {
public:
    MangHuanNpcView() {
        click(enterButton, [this] {
            if (held() >= needed()) session<FlyControl>().chuansong(type_);
            else quickBuy();
        });
        click(buyButton, &MangHuanNpcView::quickBuy);
        redrawOn(Events::updateproconts, &MangHuanNpcView::showCount);
    }
    void dataSource(const Value& npc) override {
        type_ = npc.i("type");
        itemLabel.text(table("item")[item()].s("name"));
        showCount();
    }

private:
    const Value& station() const { return table("post")[type_]; }
    int32_t item() const { return station()["type1"][0].i(); }
    int32_t needed() const { return station()["type1_num"][0].i(); }
    int64_t held() const { return heldOf(item()); }
    void showCount() { showShare(itemCountLabel, held(), needed()); }
    void quickBuy() { session<KuaiSuGouMaiView>().showKuaiJie("manhuang"); }
    int32_t type_ = 0;
};

// The entrance to the old temple. Like the wild lands, it costs some items. The page is shown inside NpcShowDescView,
// which has its own button to enter, so the two buttons of the page are hidden.
struct NpcLuDraView : MangHuanNpcView {
    NpcLuDraView() { showIf(false, enterButton, buyButton); }
};

// The sky city can't be entered here: this page only explains the rules.
struct NpcTianKongZhiCheng : npc_huodong_tiankongUI {
    void dataSource(const Value&) override { showIf(false, travelButton, opensInLabel); }
};

const NpcPage<NpcXiuluoshendian> temple(410);
const NpcPage<NpcTianKongZhiCheng> skyCity(424);
const NpcPage<NpcLuDraView> oldTemple(35);
const NpcPage<NpcBossZhiJia> home(211);
const NpcPage<NpcBoss2View> upperFloors(350, 351);
const NpcPage<MangHuanNpcView> wildLands(333, 337);

// For scripts: shows on a label how much time is left until a place opens. `day` is the day on which it opens; the day
// of the server's opening is 1.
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
