#include "combat/events.h"
#include "combat/skills/SkillLookView.h"
#include "features/companions/wardrobe/YiChuControl.h"
#include "gamedata/Definitions.h"
#include "heji_listUI.h"
#include "hejiUI.h"
#include "velm/OfferRow.h"

namespace {

using Combo = YiChuControl::Combo;

// A row in the list of combined skills.
struct hejiItem : heji_listUI {
    void dataSource(const Combo& combo) {
        icon.skin("png.skill." + std::to_string(combo.id));
        icon.gray(!combo.have);
        lab_name.text(table("skill")[combo.id].s("name"));
        cd.visible(session<YiChuControl>().ChuanSkill() == combo.id);
    }
};

// The page of the wardrobe for combined skills (合击), which the player uses together with his heroes. Here he buys such skills,
// and chooses the one that he uses.
class Yichu_HejiView : public hejiUI {
public:
    Yichu_HejiView() {
        look_.showHero();
        list_sd.selectHandler(then(&Yichu_HejiView::showCombo));
        click(btn_jh, [this] { session<YiChuControl>().askToBuy(selected()->id); });
        click(btn_cd, [this] { session<YiChuControl>().chuanSkill(selected()->id); });
        addEvent(Events::hejiSkillChange, &Yichu_HejiView::refresh);
    }
    void dataSource(const Value&) override { refresh(); }

private:
    // The selected skill. Null if the list is empty.
    const Combo* selected() const { return list_sd.getItem<Combo>(std::max(list_sd.selectedIndex(), 0)); }
    void refresh() {
        list_sd.array<hejiItem>(YiChuControl::getSkillList());
        list_sd.keep();
        btn_shuxing.text(YiChuControl::getAllSkillTip());
    }
    void showCombo(int) {
        const Combo* combo = selected();
        showIf(combo, lab_szname, lab_hejism, lab_hd, lab_tq, clip_qianbi, btn_jh, btn_cd);
        if (!combo) return;
        const Value& skill = table("skill")[combo->id];
        int32_t neededPrivilege = table("hj_skill")[combo->id].i("tequan");
        showIf(!combo->have, btn_jh, lab_hd, clip_qianbi);
        showIf(combo->have, btn_cd);
        showIf(!combo->have && neededPrivilege, lab_tq);
        lab_hd.fillIn(combo->gold);
        lab_tq.fillIn(neededPrivilege);
        lab_szname.text(skill.s("name"));
        lab_hejism.text(skill.s("remark"));
        look_.setData(combo->id);
        bool isChosen = session<YiChuControl>().ChuanSkill() == combo->id;
        btn_cd.label(isChosen ? "卸下" : "使用");
    }

    SkillLookView& look_ = view_jineng.add<SkillLookView>();
};

const Registered<Yichu_HejiView> yichu_HejiView;
const OfferRow<hejiItem> comboRow([](const Value& row) {
    return Combo{.id = row.i("id"), .gold = row.i("gold"), .have = row["have"].truthy()};
});

}  // namespace
