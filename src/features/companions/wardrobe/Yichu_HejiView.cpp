#include "combat/events.h"
#include "features/companions/wardrobe/YiChuControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "heji_listUI.h"
#include "hejiUI.h"
#include "screens/alerts/alerts.h"

namespace {

using Combo = YiChuControl::Combo;

struct hejiItem : heji_listUI {
    void dataSource(const Combo& combo) {
        icon.skin("png.skill." + std::to_string(combo.id));
        icon.gray(!combo.have);
        lab_name.text(table("skill")[combo.id].s("name"));
        cd.visible(session<YiChuControl>().ChuanSkill() == combo.id);
    }
};

// What the player does together with his heroes: he buys these skills, and uses one of them.
class Yichu_HejiView : public hejiUI {
public:
    Yichu_HejiView() {
        list_sd.selectHandler(then(&Yichu_HejiView::showCombo));
        click(btn_jh, &Yichu_HejiView::buy);
        click(btn_cd, [this] { session<YiChuControl>().chuanSkill(selected()->id); });
        addEvent(Events::hejiSkillChange, &Yichu_HejiView::refresh);
    }
    void dataSource(const Value&) override { refresh(); }

private:
    const Combo* selected() const { return list_sd.getItem<Combo>(std::max(list_sd.selectedIndex(), 0)); }
    void refresh() {
        if (!parent()) return;
        list_sd.array<hejiItem>(YiChuControl::getSkillList());
        if (list_sd.selectedIndex() < 0) list_sd.selectedIndex(0);
        showCombo(0);
        lab_all.text(YiChuControl::getAllSkillTip());
    }
    void showCombo(int) {
        const Combo* combo = selected();
        if (!combo) return;
        const Value& skill = table("skill")[combo->id];
        showIf(!combo->have, btn_jh, lab_hd, lab_tq, clip_qianbi), showIf(combo->have, btn_cd);
        lab_hd.text(fillIn(price_, {std::to_string(combo->gold)}));
        lab_tq.text(fillIn(privilege_, {table("hj_skill")[combo->id].s("tequan")}));
        lab_szname.text(skill.s("name")), lab_hejism.text(skill.s("remark"));
        img_skill.skin("png.skill." + std::to_string(combo->id));
        btn_cd.label(session<YiChuControl>().ChuanSkill() == combo->id ? "卸下" : "使用");
    }
    void buy() {
        const Combo& combo = *selected();
        if (myself().tequanLvl < table("hj_skill")[combo.id].i("tequan")) return AlertCode(215534);
        if (!MoneyUtil::haveyb(combo.gold)) return;
        MessageAlert(language(16009, combo.gold),
                     then([id = int64_t{combo.id}] { session<YiChuControl>().buySkill(static_cast<int32_t>(id)); }),
                     {.cancel = true});
    }

    const std::string price_ = lab_hd.text(), privilege_ = lab_tq.text();
};

const Registered<Yichu_HejiView> entered;

}  // namespace
