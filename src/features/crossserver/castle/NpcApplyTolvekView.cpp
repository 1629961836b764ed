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

constexpr int32_t summons = 210200074;  // the item with which a guild applies for the siege

// The page of the castle's herald, with whom a guild applies for the siege.
class NpcApplyTolvekView : public npc_gongchengUI {
public:
    NpcApplyTolvekView() {
        summonsSlot.show(summons);
        click(applyButton, &NpcApplyTolvekView::apply);
        addEvent(Events::updateproconts, [this](int32_t item) {
            if (item == summons) showCount();
        });
    }
    void dataSource(const Value&) override { showCount(); }

private:
    void showCount() { countLabel.fillIn(heldOf(summons)); }

    void apply() {
        constexpr int32_t noGuildText = 20035, noOwnerText = 20036, noSummonsText = 20037, siegeRunningText = 215347;
        if (!myself().familyId) return alertLanguage(noGuildText);
        if (DateUtil::GongChengState() == DateUtil::Running) return AlertCode(siegeRunningText);
        bool hasOwner = session<TolVeK>().owner.gonghuiID;
        if (!hasOwner) return alertLanguage(noOwnerText);
        if (heldOf(summons)) return SendEvent(Events::applytolvekgongcheng);
        alertLanguage(noSummonsText);
        if (auto ware = Hooks::getShopVo(summons)) Hooks::buy(*ware);
    }
};

// A window that tells the player that the siege is over. It waits until the player isn't fighting.
struct NpcTolVeKPing : tolvekjiesuan_weiUI {
    NpcTolVeKPing() {
        closeOther = false;
        click(okButton, [this] { close(); });
    }
    void show() override {
        bool mayShow = takeTurn(Turn::News, then(&NpcTolVeKPing::show), this, !isInFight());
        if (mayShow) tolvekjiesuan_weiUI::show();
    }
    void close(const std::string& type = {}) override {
        leaveTurn(then(&NpcTolVeKPing::show));
        tolvekjiesuan_weiUI::close(type);
    }
};

struct ApplyTolvekControl : BaseControl {
    ApplyTolvekControl() {
        constexpr int32_t siegeOverNotice = 315;
        addEvent(Events::update_huodongtishi, [](int32_t notice) {
            if (notice == siegeOverNotice) session<NpcTolVeKPing>().show();
        });
        // The window with the result takes the place of this one.
        addEvent(Events::castleWon, [] { session<NpcTolVeKPing>().close(); });
    }
};

const Controller<ApplyTolvekControl> applyTolvekControl;
const OfferAs siegeOver("NpcTolVeKPing.updataReadyTimer", [] { session<NpcTolVeKPing>().show(); });
const NpcPage<NpcApplyTolvekView> herald(377);

}  // namespace
