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

// Sells the skills that the player uses together with his heroes. It is a tab of the window of artifacts, and its own
// key leads there.
class PickHeroView : public xuanzeyingxiong_xiaoUI {
public:
    PickHeroView() {
        look_.showHero();
        tabs_.addBtnArr({&btn_zhan2, &btn_zhan});
        for (UIButton* button : {&btn_zhan2, &btn_zhan}) button->label(table("skill")[button->name].s("name"));
        click(btn_jh, [this] { session<YiChuControl>().askToBuy(skill()); });
        redrawOn(Events::hejiSkillChange, &PickHeroView::showSkill);
        tabs_.setindex(0);  // another combo may be chosen before this page is seen
    }
    void show() override {
        constexpr int32_t tab = 1;
        UIopenManager::Open({"shengqijihuo", tab, MenuParams::OPEN, index});
    }
    void dataSource(const Value& tab) override { tabs_.setindex(tab.i(), true); }
    // For scripts.
    void selectSkill(int32_t id) { tabs_.setindex(btn_zhan.name == std::to_string(id), true); }

private:
    int32_t skill() const { return Value(tabs_.getBut(tabs_.index())->name).i(); }
    void showSkill() {
        int32_t id = skill();
        const Value &sold = table("hj_skill")[id], &gain = table("skill_prop")[id][0];
        bool isBought = session<SkillStore>().isLearned(id);
        showIf(isBought, yigoumai);
        showIf(!isBought, lab_hd, clip_qianbi, btn_jh);
        showIf(!isBought && sold.i("tequan"), lab_tq);
        lab_hd.text(sold.s("gold"));
        lab_tq.fillIn(sold.s("tequan"));
        lab_ms.text(table("skill")[id].s("remark"));

        int32_t sooner = gain.i("shuxing3"), harder = sooner ? 0 : gain.i("other");
        showIf(sooner, suojian);
        showIf(harder, shanghai);
        showIf(sooner || harder, percent_);
        percent_.text(std::to_string(sooner + harder) + "%");
        percent_.x(-percent_.textWidth() / 2.);
        look_.setData(id);
    }

    SkillLookView& look_ = jineng.add<SkillLookView>();
    ClipText& percent_ = shuzi.add<ClipText>("png.comp.num.clip_shuzi", 1, 11);
    TabPane& tabs_ = add<TabPane>(then(&PickHeroView::showSkill), false);
};

const Registered<PickHeroView> heji("heji");
const Offer<&PickHeroView::selectSkill> pickedCombo;
// The button of that window stays as long as one of its tabs has something left.
const Running left("shengqijihuo", [] {
    using All = XinHuoDongGanS;
    const auto& all = session<All>();
    return !YiChuControl::hejiBuyOver() || !all.isAllTaken(All::shenqiZuLing2Id) || !all.ActByTypeOver(All::Exclusive);
});

}  // namespace
