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

// The skill that the player and his heroes use together, and where there are others.
class HeJiSkillView : public jineng_hejiUI {
public:
    HeJiSkillView() {
        look_.showHero();
        for (size_t i = 0; i < combos().size(); ++i) {
            auto [picture, id] = combos()[i];
            picture->mouseEnabled = true;
            click(*picture, [tab = static_cast<int>(i), id] {
                if (!has(id)) UIopenManager::Open({"heji", tab});
            });
        }
        click(btn_jinengshu, [] {
            constexpr int32_t combos = 2;
            UIopenManager::Open({.type = "yichu", .index = combos, .action = MenuParams::OPEN});
        });
        redrawOn(Events::hejiSkillChange, &HeJiSkillView::upDate);
    }
    void dataSource(const Value&) override { upDate(); }

    // The shield that bosses' points raise makes it stronger: the last of its steps that has brought a skill counts.
    static int32_t ZbLevel() {
        constexpr int32_t shield = 10;
        auto piece = wornAt(shield);
        int32_t worn = piece ? piece->cid : 0, last = 0;
        for (const Value::Field& step : table("boss_point").fields())
            if (int32_t id = step.key.i(); id <= worn && id > last && step.value.i("skill_id") > 0) last = id;
        return table("boss_point")[last].i("skill_level");
    }

private:
    std::array<std::pair<Basebox*, int32_t>, 2> combos() { return {{{&skill1, 462000021}, {&skill2, 462000031}}}; }
    static bool has(int32_t id) { return session<SkillStore>().isLearned(id); }
    void upDate() {
        setHvaeSkill();
        auto& wardrobe = session<YiChuControl>();
        int32_t worn = wardrobe.ChuanSkill() ? wardrobe.ChuanSkill() : int32_t{SkillConst::ZhenBaoSkill};
        const Value &row = table("skill")[worn], &levels = table("skill_prop")[worn];
        double cool = row["limit"].d("cool") * YiChuControl::getSkill_CoolValue();
        int32_t level = std::max(ZbLevel(), 1);
        skill_name1.text(row.s("name"));
        lab_dengji1.text(std::to_string(level) + "级");
        lab_1.text(std::to_string(static_cast<int>(cool / 1000)) + "秒");
        lab_2.text(std::to_string(row["limit"].i("magic")));
        lab_3.text(levels[level - 1].s("desc"));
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

const Registered<HeJiSkillView> heJiSkillView;
const OfferAs levelOfCombos("ChengzhangGan.ZbLevel", &HeJiSkillView::ZbLevel);  // for scripts

}  // namespace
