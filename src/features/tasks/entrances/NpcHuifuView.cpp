#include "features/tasks/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "npc_huifuUI.h"
#include "screens/panels/NpcService.h"

namespace {

// The price of the healer's potion, and the seconds until the player can buy the next one.
const Value& healingRules() { return table("fight_sundry")[6]; }

const Refusal healing(ByCode, {buyPotions});

// The window of the healer, who restores the player's life and magic for coins.
class NpcHuifuView : public npc_huifuUI {
public:
    NpcHuifuView() {
        const Value& price = healingRules()["money_set"];
        priceIcon.skin(MoneyUtil::showMoneyIcon(price[0].i()));
        priceLabel.text(price[1].s());
        click(healButton, &NpcHuifuView::buyPotion);
        server_.reply(buyPotions, *this, &NpcHuifuView::healed);
    }

private:
    void buyPotion() {
        const Value& price = healingRules()["money_set"];
        int32_t currency = price[0].i();
        bool canPay = MoneyUtil::haveMoenyByType(price[1].d(), currency, Aloud);
        if (canPay) server_.con.Send(buyPotions, int32_t{1});
    }
    // Called when the player was healed. The button is disabled until he can buy the next potion.
    void healed() {
        constexpr int32_t isHealed = 215318;
        AlertCode(isHealed);
        healButton.disabled(true);
        doOnce(healingRules().i("cool_time") * 1000, [this] { healButton.disabled(false); });
    }

    BaseControl server_;
};

const Registered<NpcHuifuView> npcHuifuView("huifu");
const NpcService healer(313, [](int32_t npc) { openAt(npc, {.type = "huifu", .action = MenuParams::OPEN}); });

}  // namespace
