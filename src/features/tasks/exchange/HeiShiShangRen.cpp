/*
 * Talking to the merchant only notes the NPC and asks the server for the offer. The window opens
 * when an answer with an offer arrives, and shows the lines stored from it.
 */
#include "features/tasks/exchange/messages.h"
#include "features/tasks/npc/NpcPage.h"
#include "npc_heishiUI.h"
#include "screens/panels/UIopenManager.h"

namespace {

constexpr int32_t npcType = 359;

// A merchant who isn't always there. What he has to offer is news of where things can be had.
class HeiShiShangRen : public npc_heishiUI {
public:
    void dataSource(const NpcTag&) {
        std::string all;
        for (const std::string& line : offer_.arr) all += (all.empty() ? "" : "<br>") + line;
        lab_nr.text(all);
    }
    void came(const BlackMarket& offer) {
        constexpr int32_t isAway = 18009;
        if (!offer.id) return alertLanguage(isAway);
        // Stored before the window opens, because dataSource() takes the lines from here and
        // ignores its argument.
        offer_ = offer;
        UIopenManager::Open({MenuParams::NPCTALK, npcType, MenuParams::OPEN, NpcTag{npcType, npc}});
    }
    int32_t npc = 0;

private:
    struct Control : BaseControl {
        explicit Control(HeiShiShangRen& window) {
            request("S_HeiShiShangRen", 100641);
            reply(500641, window, &HeiShiShangRen::came);
        }
    };
    BlackMarket offer_;
    Control control_{*this};
};

const NpcPage<HeiShiShangRen> merchant(npcType);
const NpcService greets(npcType, [](int32_t npc) {
    // Set before the request, since came() puts it into the window's tag.
    session<HeiShiShangRen>().npc = npc;
    SendEvent("S_HeiShiShangRen");
});

}  // namespace
