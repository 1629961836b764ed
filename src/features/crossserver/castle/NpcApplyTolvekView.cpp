#include "features/crossserver/castle/events.h"
#include "features/crossserver/castle/TolVeK.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "npc_gongchengUI.h"
#include "screens/hooks.h"
#include "screens/panels/NpcPage.h"
#include "screens/panels/room.h"
#include "script/Offer.h"
#include "session/hud/events.h"
#include "tolvekjiesuan_weiUI.h"

namespace {

constexpr int32_t summons = 210200074;

// The herald of the castle: whose guild may attack it.
class NpcApplyTolvekView : public npc_gongchengUI {
public:
    NpcApplyTolvekView() {
        item1.show(summons);
        click(but_wcrw, &NpcApplyTolvekView::apply);
        addEvent(Events::updateproconts, [this](int32_t item) {
            if (item == summons) showCount();
        });
    }
    void dataSource(const Value&) override { showCount(); }

private:
    void showCount() { lab_daoju.fillIn(heldOf(summons)); }

    void apply() {
        constexpr int32_t noGuild = 20035, nobodyHolds = 20036, noItem = 20037, siegeRunningText = 215347;
        if (!myself().familyId) return alertLanguage(noGuild);
        if (DateUtil::GongChengState() == DateUtil::Running) return AlertCode(siegeRunningText);
        if (!session<TolVeK>().owner.gonghuiID) return alertLanguage(nobodyHolds);
        if (heldOf(summons)) return SendEvent(Events::applytolvekgongcheng);
        alertLanguage(noItem);
        if (auto sold = Hooks::getShopVo(summons)) Hooks::buy(*sold);
    }
};

// Tells that a siege is over.
struct NpcTolVeKPing : tolvekjiesuan_weiUI {
    NpcTolVeKPing() {
        closeOther = false;  // it comes by itself
        click(but_que, [this] { close(); });
    }
    void show() override {
        if (takeTurn(Turn::News, then(&NpcTolVeKPing::show), this, !isInFight())) tolvekjiesuan_weiUI::show();
    }
    void close(const std::string& type = {}) override {
        leaveTurn(then(&NpcTolVeKPing::show));
        tolvekjiesuan_weiUI::close(type);
    }
};

struct ApplyTolvekControl : BaseControl {
    ApplyTolvekControl() {
        constexpr int32_t siegeIsOver = 315;
        addEvent(Events::update_huodongtishi, [](int32_t notice) {
            if (notice == siegeIsOver) session<NpcTolVeKPing>().show();
        });
        addEvent(Events::castleWon, [] { session<NpcTolVeKPing>().close(); });  // the result says more
    }
};

const Controller<ApplyTolvekControl> applyTolvekControl;
const OfferAs siegeOver("NpcTolVeKPing.updataReadyTimer", [] { session<NpcTolVeKPing>().show(); });
const NpcPage<NpcApplyTolvekView> herald(377);

}  // namespace
