#include "features/tasks/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "npc_huifuUI.h"
#include "screens/panels/NpcService.h"

namespace {

const Value& reviving() { return table("fight_sundry")[6]; }

const Refusal healing(ByCode, {buyPotions});

// A healer: life and magic for coins, once in a while.
class NpcHuifuView : public npc_huifuUI {
public:
    NpcHuifuView() {
        yuanbao1.skin(MoneyUtil::showMoneyIcon(reviving()["money_set"][0].i()));
        yuanbao.text(reviving()["money_set"][1].s());
        click(but_wcrw, [this] {
            const Value& price = reviving()["money_set"];
            if (!MoneyUtil::haveMoenyByType(price[1].d(), price[0].i(), Aloud)) return;
            server_.con.Send(buyPotions, int32_t{1});
        });
        server_.reply(buyPotions, [this] {
            constexpr int32_t healedText = 215318;
            AlertCode(healedText);
            but_wcrw.disabled(true);
            doOnce(reviving().i("cool_time") * 1000, [this] { but_wcrw.disabled(false); });
        });
    }

private:
    BaseControl server_;
};

const Registered<NpcHuifuView> npcHuifuView("huifu");
const NpcService healer(313, [](int32_t npc) { openAt(npc, {.type = "huifu", .action = MenuParams::OPEN}); });

}  // namespace
