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
        skillIcon.skin("png.skill." + std::to_string(combo.id));
        skillIcon.gray(!combo.have);
        nameLabel.text(table("skill")[combo.id].s("name"));
        usedLabel.visible(session<YiChuControl>().chosenSkill() == combo.id);
    }
};

// The page of the wardrobe for combined skills (合击), which the player uses together with his heroes. Here he buys
// such skills, and chooses the one that he uses.
class Yichu_HejiView : public hejiUI {
public:
    Yichu_HejiView() {
        look_.showHero();
        skillList.selectHandler(then(&Yichu_HejiView::showCombo));
        click(buyButton, [this] { session<YiChuControl>().askToBuy(selected()->id); });
        click(useButton, [this] { session<YiChuControl>().chuanSkill(selected()->id); });
        addEvent(Events::hejiSkillChange, &Yichu_HejiView::refresh);
    }
    void dataSource(const Value&) override { refresh(); }

private:
    // The selected skill. Null if the list is empty.
    const Combo* selected() const { return skillList.getItem<Combo>(std::max(skillList.selectedIndex(), 0)); }
    void refresh() {
        skillList.array<hejiItem>(YiChuControl::getSkillList());
        skillList.keep();
        bonusLabel.text(YiChuControl::getAllSkillTip());
    }
    // Shows the selected skill, with a button that buys it or, if the player owns it, chooses it.
    void showCombo(int) {
        const Combo* combo = selected();
        showIf(combo, nameLabel, descriptionLabel, priceLabel, privilegeLabel, ingotsIcon, buyButton, useButton);
        if (!combo) return;
        const Value& skill = table("skill")[combo->id];
        int32_t neededPrivilege = table("hj_skill")[combo->id].i("tequan");
        showIf(!combo->have, buyButton, priceLabel, ingotsIcon);
        showIf(combo->have, useButton);
        showIf(!combo->have && neededPrivilege, privilegeLabel);
        priceLabel.fillIn(combo->gold);
        privilegeLabel.fillIn(neededPrivilege);
        nameLabel.text(skill.s("name"));
        descriptionLabel.text(skill.s("remark"));
        look_.setData(combo->id);
        bool isChosen = session<YiChuControl>().chosenSkill() == combo->id;
        useButton.label(isChosen ? "卸下" : "使用");
    }

    SkillLookView& look_ = lookView.add<SkillLookView>();
};

const Registered<Yichu_HejiView> yichu_HejiView;
const OfferRow<hejiItem> comboRow([](const Value& row) {
    return Combo{.id = row.i("id"), .gold = row.i("gold"), .have = row["have"].truthy()};
});

}  // namespace
