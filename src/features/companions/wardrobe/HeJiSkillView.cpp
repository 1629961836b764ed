#include "combat/events.h"
#include "combat/skills/SkillLookView.h"
#include "combat/SkillStore.h"
#include "features/companions/wardrobe/YiChuControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/SkillConst.h"
#include "jineng_hejiUI.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"

namespace {

// Shows the combined skill (合击) that the player uses together with his heroes, and two others that he can buy.
class HeJiSkillView : public jineng_hejiUI {
public:
    HeJiSkillView() {
        look_.showHero();
        for (size_t i = 0; i < soldSkills().size(); ++i) {
            auto [icon, id] = soldSkills()[i];
            icon->mouseEnabled = true;
            click(*icon, [tab = static_cast<int>(i), id] {
                if (!has(id)) UIopenManager::Open({"heji", tab});
            });
        }
        click(changeButton, [] {
            constexpr int32_t combinedSkillsTab = 2;
            UIopenManager::Open({.type = "yichu", .index = combinedSkillsTab, .action = MenuParams::OPEN});
        });
        redrawOn(Events::hejiSkillChange, &HeJiSkillView::showChosenSkill);
    }
    void dataSource(const Value&) override { showChosenSkill(); }

    // The level of the combined skills. It depends on the shield that the player upgrades with points from bosses. Only
    // some shields have such a level, so the best one counts that isn't better than his own.
    static int32_t skillLevel() {
        constexpr int32_t shieldPart = 10;
        auto shield = wornAt(shieldPart);
        int32_t ownShield = shield ? shield->cid : 0, countingShield = 0;
        for (const Value::Field& row : table("boss_point").fields()) {
            int32_t cid = row.key.i();
            bool hasLevel = row.value.i("skill_id") > 0;
            if (hasLevel && cid <= ownShield) countingShield = std::max(countingShield, cid);
        }
        return table("boss_point")[countingShield].i("skill_level");
    }

private:
    // The icons and the ids of the two skills that the player can buy.
    std::array<std::pair<Basebox*, int32_t>, 2> soldSkills() {
        return {{{&firstSkillBox, 462000021}, {&secondSkillBox, 462000031}}};
    }
    static bool has(int32_t id) { return session<SkillStore>().isLearned(id); }
    // Shows the combined skill that the player has chosen, with its level, cooldown, mana and description.
    void showChosenSkill() {
        showSoldSkills();
        int32_t chosenId = session<YiChuControl>().chosenSkill();
        int32_t id = chosenId ? chosenId : int32_t{SkillConst::ZhenBaoSkill};
        const Value &row = table("skill")[id], &levels = table("skill_prop")[id];
        double cooldown = row["limit"].d("cool") * YiChuControl::getSkill_CoolValue();  // in milliseconds
        int32_t level = std::max(skillLevel(), 1);
        nameLabel.text(row.s("name"));
        levelLabel.text(std::to_string(level) + "级");
        cooldownLabel.text(std::to_string(static_cast<int>(cooldown / 1000)) + "秒");
        manaLabel.text(std::to_string(row["limit"].i("magic")));
        descriptionLabel.text(levels[level - 1].s("desc"));
        look_.setData(id);
    }
    // Shows the two skills that the player can buy. Those that he doesn't have are grey.
    void showSoldSkills() {
        const std::array nameLabels{&firstSkillLabel, &secondSkillLabel},
            missingLabels{&firstMissingLabel, &secondMissingLabel};
        for (size_t i = 0; i < soldSkills().size(); ++i) {
            auto [icon, id] = soldSkills()[i];
            icon->skin("png.skill." + std::to_string(id));
            icon->setSize(64, 64);
            icon->gray(!has(id));
            nameLabels[i]->text(table("skill")[id].s("name"));
            missingLabels[i]->visible(!has(id));
        }
        bool hasAny = any(soldSkills(), [](const auto& skill) { return has(skill.second); });
        changeButton.visible(hasAny);
    }

    SkillLookView& look_ = add<SkillLookView>();
};

const Registered<HeJiSkillView> heJiSkillView;
const OfferAs levelOfCombinedSkills("ChengzhangGan.ZbLevel", &HeJiSkillView::skillLevel);  // for scripts

}  // namespace
