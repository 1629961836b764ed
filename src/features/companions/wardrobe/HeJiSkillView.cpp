#include "base/lists.h"
#include "combat/events.h"
#include "combat/skills/SkillLookView.h"
#include "combat/SkillStore.h"
#include "features/companions/wardrobe/YiChuControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/SkillConst.h"
#include "jineng_hejiUI.h"
#include "screens/panels/UIopenManager.h"

namespace {

// The skill that the player and his heroes use together, and where there are others.
class HeJiSkillView : public jineng_hejiUI {
public:
    HeJiSkillView() {
        look_.showHero();
        for (auto [picture, id] : combos()) {
            picture->mouseEnabled = true;
            click(*picture, [this, id = int64_t{id}] {
                if (!has(static_cast<int32_t>(id))) UIopenManager::Open({MenuParams::HeJiShiZhuang});
            });
        }
        click(btn_jinengshu, [] {
            constexpr int32_t combos = 2;
            UIopenManager::Open({.type = MenuParams::YICHU, .index = combos, .action = MenuParams::OPEN});
        });
        addEvent(Events::hejiSkillChange, [this] {
            if (parent()) upDate();
        });
    }
    void dataSource(const Value&) override { upDate(); }

private:
    std::array<std::pair<Basebox*, int32_t>, 2> combos() { return {{{&skill1, 462000021}, {&skill2, 462000031}}}; }
    static bool has(int32_t id) { return session<SkillStore>().isLearned(id); }
    void upDate() {
        setHvaeSkill();
        auto& wardrobe = session<YiChuControl>();
        int32_t worn = wardrobe.ChuanSkill() ? wardrobe.ChuanSkill() : int32_t{SkillConst::ZhenBaoSkill};
        const Value &row = table("skill")[worn], &levels = table("skill_prop")[worn];
        double cool = row["limit"].d("cool") * YiChuControl::getSkill_CoolValue();
        skill_name1.text(row.s("name"));
        lab_1.text(std::to_string(static_cast<int>(cool / 1000)) + "秒");
        lab_2.text(std::to_string(row["limit"].i("magic")));
        lab_3.text(levels[0].s("desc"));
        look_.setData(worn);
    }
    void setHvaeSkill() {
        const std::pair<Label*, Label*> texts[] = {{&lab_skill1, &lab_goumai1}, {&lab_skill2, &lab_goumai2}};
        size_t place = 0;
        for (auto [picture, id] : combos()) {
            auto [name, missing] = texts[place++];
            picture->skin("png.skill." + std::to_string(id));
            picture->setSize(64, 64);
            picture->gray(!has(id));
            name->text(table("skill")[id].s("name"));
            missing->visible(!has(id));
        }
        btn_jinengshu.visible(any(combos(), [](const auto& combo) { return has(combo.second); }));
    }

    SkillLookView& look_ = add<SkillLookView>();
};

const Registered<HeJiSkillView> entered;

}  // namespace
