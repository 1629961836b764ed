#include "combat/events.h"
#include "combat/skills/SkillLookView.h"
#include "combat/SkillStore.h"
#include "features/companions/wardrobe/YiChuControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "xuanzeyingxiong_xiaoUI.h"

namespace {

// Sells two combined skills, which the player uses together with his heroes. It is a tab of the window of the
// artifacts. When it is opened by its own key "heji", it opens that window.
class PickHeroView : public xuanzeyingxiong_xiaoUI {
public:
    PickHeroView() {
        look_.showHero();
        tabs_.addBtnArr({&firstSkillButton, &secondSkillButton});
        for (UIButton* button : {&firstSkillButton, &secondSkillButton})
            button->label(table("skill")[button->name].s("name"));
        click(buyButton, [this] { session<YiChuControl>().askToBuy(skill()); });
        redrawOn(Events::hejiSkillChange, &PickHeroView::showSkill);
        tabs_.setindex(0);
    }
    void show() override {
        constexpr int32_t combinedSkillsTab = 1;
        UIopenManager::Open({"shengqijihuo", combinedSkillsTab, MenuParams::OPEN, index});
    }
    void dataSource(const Value& tab) override { tabs_.setindex(tab.i(), true); }
    // For scripts.
    void selectSkill(int32_t id) {
        bool isSecondTab = secondSkillButton.name == std::to_string(id);
        tabs_.setindex(isSecondTab, true);
    }

private:
    // The skill of the selected tab. The name of each button is the id of its skill.
    int32_t skill() const { return Value(tabs_.getBut(tabs_.index())->name).i(); }
    // Shows the skill that belongs to the selected tab, with its price or with the note that the player has bought it.
    void showSkill() {
        int32_t id = skill();
        const Value& offer = table("hj_skill")[id];
        int32_t neededPrivilege = offer.i("tequan");
        bool isBought = session<SkillStore>().isLearned(id);
        showIf(isBought, boughtImage);
        showIf(!isBought, priceLabel, ingotsIcon, buyButton);
        showIf(!isBought && neededPrivilege, privilegeLabel);
        priceLabel.text(offer.s("gold"));
        privilegeLabel.fillIn(offer.s("tequan"));
        descriptionLabel.text(table("skill")[id].s("remark"));
        showBonus(table("skill_prop")[id][0]);
        look_.setData(id);
    }
    // Each skill that the player buys shortens the cooldown of all combined skills, or increases their damage.
    void showBonus(const Value& row) {
        int32_t shorterCooldown = row.i("shuxing3"), moreDamage = shorterCooldown ? 0 : row.i("other");
        showIf(shorterCooldown, cooldownImage);
        showIf(moreDamage, damageImage);
        showIf(shorterCooldown || moreDamage, percent_);
        percent_.text(std::to_string(shorterCooldown + moreDamage) + "%");
        percent_.x(-percent_.textWidth() / 2.);
    }

    SkillLookView& look_ = lookView.add<SkillLookView>();
    ClipText& percent_ = percentView.add<ClipText>("png.comp.num.clip_shuzi", 1, 11);
    TabPane& tabs_ = add<TabPane>(then(&PickHeroView::showSkill), false);
};

const Registered<PickHeroView> heji("heji");
const Offer<&PickHeroView::selectSkill> selectsSkill;
// The main screen shows the button of the artifacts as long as one of the three tabs still has something for the
// player.
const Running artifacts("shengqijihuo", [] {
    using Activities = XinHuoDongGanS;
    bool hasSkillsLeft = !YiChuControl::hejiBuyOver();
    if (hasSkillsLeft) return true;
    const auto& activities = session<Activities>();
    bool hasArtifactsLeft = !activities.isAllTaken(Activities::shenqiZuLing2Id);
    return hasArtifactsLeft || !activities.ActByTypeOver(Activities::Exclusive);
});

}  // namespace
