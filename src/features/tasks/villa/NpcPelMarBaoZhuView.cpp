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

// The pearl that the player wears. Each row of its table says what the next one takes; the part's own is for the first.
struct PelMarBaoZhuData {
    static constexpr int32_t pmPart = 53;

    static int32_t worn() {
        auto pearl = wornAt(pmPart);
        return pearl ? pearl->cid : 0;
    }
    static const Value& getCurrData() { return table("baozhu")[worn() ? worn() : pmPart]; }
    static bool isMaxboo() { return getCurrData().i("next_id") <= 0; }
    static int32_t needed() { return getCurrData()["sub_num"][0].i(); }
    static int64_t held() { return heldOf(getCurrData()["sub_item"][0].i()); }
    static bool isbooGan() { return !isMaxboo() && held() >= needed(); }
};
using Pearl = PelMarBaoZhuData;

// He wears the new one, whoever has asked for it.
struct PearlControl : BaseControl {
    PearlControl() {
        // The forge hands enhancements on with the same command: only an answer to a question of ours is about pearls.
        reply(raiseVilla, [](int32_t pearl, Asked<int32_t>) {
            session<ItemDataManager>().addEquByCid(pearl);
            SendEvent(Events::r_pmbaozhu_leveldata);
        });
    }
};

struct NpcPelMarBaoZhuList : npc_pelmar_listUI {
    void setData(int32_t pearl) {
        auto shown = pearl > 0 ? MoreUtil::getVobycid(pearl) : nullptr;
        item.data(shown);
        lab_gj.text(shown ? table("item")[pearl].s("name") : "");
    }
};

// A pearl that rises with what the sea gives.
class NpcPelMarBaoZhuView : public npc_pelmarUI {
public:
    NpcPelMarBaoZhuView() {
        click(but_wcrw, &NpcPelMarBaoZhuView::raise);
        redrawOn(Events::updateproconts, &NpcPelMarBaoZhuView::showMaterial);
        addEvent(Events::r_pmbaozhu_leveldata, &NpcPelMarBaoZhuView::upbaozhuLvl);
    }
    void dataSource(const Value&) override { upbaozhuLvl(); }

    void upbaozhuLvl() {
        bool isTop = Pearl::isMaxboo(), isAlone = isTop || !Pearl::worn();
        showIf(isTop, baozhu);
        showIf(!isTop, box_cailiao);
        showIf(isAlone, only_);
        showIf(!isAlone, now_, next_, xiajie);
        int32_t next = Pearl::getCurrData().i("next_id");
        only_.setData(isTop ? Pearl::worn() : next);
        now_.setData(Pearl::worn());
        next_.setData(next);
        showMaterial();
    }

private:
    void showMaterial() {
        constexpr int32_t wakes = 180706;
        lab_xiaohao.text(std::to_string(Pearl::needed()));
        lab_yongyou.text(std::to_string(Pearl::held()));
        lab_yongyou.color(Pearl::held() >= Pearl::needed() ? Color::GREEN : Color::RED);
        but_wcrw.label(language(!Pearl::worn() ? wakes : Pearl::isbooGan() ? Texts::rises : Texts::howToGet));
        ObjFilterUtil::showEffect(but_wcrw, Pearl::isbooGan());
    }
    void raise() {
        constexpr int32_t tooFew = 102111;
        if (Pearl::isbooGan()) return server_.con.Send(raiseVilla, Pearl::worn() ? Pearl::worn() : Pearl::pmPart);
        AlertCode(tooFew);
        session<KuaiSuGouMaiView>().showKuaiJie("pelmarbaozhu");
    }

    NpcPelMarBaoZhuList &now_ = part("view_1"), &next_ = part("view_2"), &only_ = part("view_3");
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
const ScriptCommand raisePearlEvent("send_pmbaozhu_leveldata", raiseVilla);  // what is worn, or 53

}  // namespace
