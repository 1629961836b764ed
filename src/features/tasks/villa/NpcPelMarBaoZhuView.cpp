#include "features/tasks/villa/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "net/ScriptRows.h"
#include "npc_pelmarUI.h"
#include "screens/panels/KuaiSuGouMaiView.h"
#include "screens/panels/NpcPage.h"
#include "screens/texts.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Itembox.h"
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
        reply(501118, [](int32_t pearl, Asked<int32_t>) {
            session<ItemDataManager>().addEquByCid(pearl);
            SendEvent(Events::r_pmbaozhu_leveldata);
        });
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
        showIf(isAlone, view_3, lab_gj3);
        showIf(!isAlone, view_1, lab_gj1, view_2, lab_gj2, xiajie);
        int32_t next = Pearl::getCurrData().i("next_id");
        show(view_3, lab_gj3, isTop ? Pearl::worn() : next);
        show(view_1, lab_gj1, Pearl::worn());
        show(view_2, lab_gj2, next);
        showMaterial();
    }

private:
    static void show(Itembox& slot, Label& name, int32_t pearl) {
        auto item = pearl > 0 ? MoreUtil::getVobycid(pearl) : nullptr;
        slot.data(item);
        name.text(item ? table("item")[pearl].s("name") : "");
    }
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
        if (Pearl::isbooGan()) return server_.con.Send(101118, Pearl::worn() ? Pearl::worn() : Pearl::pmPart);
        AlertCode(tooFew);
        session<KuaiSuGouMaiView>().showKuaiJie("pelmarbaozhu");
    }
    BaseControl server_;
};

const Controller<PearlControl> pearls;
const NpcPage<NpcPelMarBaoZhuView> jeweller(452);

// For scripts.
const Offer<&Pearl::pmPart, &Pearl::getCurrData, &Pearl::isMaxboo, &Pearl::isbooGan> pearlRules;
const OfferAs morePearlRules[] = {
    {"PelMarBaoZhuData.getBaoZhu", []() -> Value { return table("baozhu"); }},
    {"PelMarBaoZhuData.isJihuos", [] { return Pearl::worn() != 0; }},
};
const ScriptCommand<int32_t> raisePearlEvent("send_pmbaozhu_leveldata", 101118);  // what is worn, or 53

}  // namespace
