#include "features/tasks/messages.h"
#include "features/tasks/villa/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "net/ScriptRows.h"
#include "npc_pelmar_listUI.h"
#include "npc_pelmarUI.h"
#include "screens/panels/KuaiSuGouMaiView.h"
#include "screens/panels/NpcPage.h"
#include "screens/texts.h"
#include "screens/widgets/Color.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"

namespace {

// The rules for the pearl (宝珠) that the player wears. He raises it step by step with pearl shells. Each row of the
// table "baozhu" says what the next step costs. For the first pearl this is the row with the number of the body part.
struct PelMarBaoZhuData {
    static constexpr int32_t pmPart = 53;

    // The id of the pearl, or 0 when the player has none yet.
    static int32_t worn() {
        auto pearl = wornAt(pmPart);
        return pearl ? pearl->cid : 0;
    }
    static const Value& getCurrData() { return table("baozhu")[worn() ? worn() : pmPart]; }
    static bool isMaxboo() { return getCurrData().i("next_id") <= 0; }
    // The material for the next step: how much of it is needed, and how much the player has.
    static int32_t needed() { return getCurrData()["sub_num"][0].i(); }
    static int64_t held() { return heldOf(getCurrData()["sub_item"][0].i()); }
    // Whether the player can raise the pearl now.
    static bool isbooGan() { return !isMaxboo() && held() >= needed(); }
};
using Pearl = PelMarBaoZhuData;

// Puts the new pearl on when the server has raised it. This also works while the window is closed.
struct PearlControl : BaseControl {
    PearlControl() {
        // The server sends a message with the same number when the player transfers enhancements in the forge. Because
        // of the Asked parameter this function is only called when the client has asked for a pearl.
        reply(raisePearl, [](int32_t pearl, Asked<int32_t>) {
            session<ItemDataManager>().addEquByCid(pearl);
            SendEvent(Events::r_pmbaozhu_leveldata);
        });
    }
};

// A pearl with its name below.
struct NpcPelMarBaoZhuList : npc_pelmar_listUI {
    void setData(int32_t pearl) {
        auto shown = pearl > 0 ? MoreUtil::getVobycid(pearl) : nullptr;
        pearlSlot.data(shown);
        nameLabel.text(shown ? table("item")[pearl].s("name") : "");
    }
};

// The page of the NPC with whom the player raises his pearl. It shows the present pearl and the next one. The first
// pearl and the highest one are shown alone.
class NpcPelMarBaoZhuView : public npc_pelmarUI {
public:
    NpcPelMarBaoZhuView() {
        click(raiseButton, &NpcPelMarBaoZhuView::raise);
        redrawOn(Events::updateproconts, &NpcPelMarBaoZhuView::showMaterial);
        addEvent(Events::r_pmbaozhu_leveldata, &NpcPelMarBaoZhuView::showPearls);
    }
    void dataSource(const Value&) override { showPearls(); }

    void showPearls() {
        int32_t worn = Pearl::worn(), next = Pearl::getCurrData().i("next_id");
        bool isHighest = Pearl::isMaxboo(), isAlone = isHighest || !worn;
        showIf(isHighest, highestLabel);
        showIf(!isHighest, materialBox);
        showIf(isAlone, only_);
        showIf(!isAlone, current_, next_, arrowImage);
        only_.setData(isHighest ? worn : next);
        current_.setData(worn);
        next_.setData(next);
        showMaterial();
    }

private:
    void showMaterial() {
        constexpr int32_t activate = 180706;
        bool canRaise = Pearl::isbooGan();
        neededLabel.text(std::to_string(Pearl::needed()));
        heldLabel.text(std::to_string(Pearl::held()));
        heldLabel.color(Pearl::held() >= Pearl::needed() ? Color::GREEN : Color::RED);
        if (!Pearl::worn()) raiseButton.label(language(activate));
        else raiseButton.label(language(canRaise ? Texts::rises : Texts::howToGet));
        ObjFilterUtil::showEffect(raiseButton, canRaise);
    }
    // Raises the pearl. If the player has too few shells, he is shown where he can buy them.
    void raise() {
        constexpr int32_t tooFewMaterials = 102111;
        if (Pearl::isbooGan()) {
            int32_t worn = Pearl::worn();
            server_.con.Send(raisePearl, worn ? worn : Pearl::pmPart);
            return;
        }
        AlertCode(tooFewMaterials);
        session<KuaiSuGouMaiView>().showKuaiJie("pelmarbaozhu");
    }

    NpcPelMarBaoZhuList &current_ = part("view_1"), &next_ = part("view_2"), &only_ = part("view_3");
    BaseControl server_;
};

const Controller<PearlControl> pearls;
const Registered<NpcPelMarBaoZhuList> slot;
const NpcPage<NpcPelMarBaoZhuView> jeweller(452);

// For scripts.
const Offer<&Pearl::pmPart, &Pearl::getCurrData, &Pearl::isMaxboo, &Pearl::isbooGan> pearlRules;
const Offer<&NpcPelMarBaoZhuList::setData> shownPearl;
const OfferAs morePearlRules[] = {
    {"PelMarBaoZhuData.getBaoZhu", []() -> Value { return table("baozhu"); }},
    {"PelMarBaoZhuData.isJihuos", [] { return Pearl::worn() != 0; }},
};
// Scripts send the id of the pearl that the player wears, or 53 if he has none.
const ScriptCommand raisePearlEvent("send_pmbaozhu_leveldata", raisePearl);

}  // namespace
