#include "features/activities/frame/events.h"
#include "features/draws/artifacts/ShenQiJiHuoView.h"
#include "gamedata/XinHuoDongGanS.h"
#include "jihuo_diUI.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/panels/events.h"
#include "screens/widgets/AddTishi.h"
#include "script/Screen.h"

namespace {

const Screen<UIBase3D> exclusive("XinZhuanXiangView"), combos("PickHeroView");

using All = XinHuoDongGanS;

// What makes a hero a legend: weapons, skills that he uses together with the player, and what only he is offered.
class HeroShengQiJiHuoView : public jihuo_diUI {
public:
    HeroShengQiJiHuoView() {
        for (UIBase3D* other : {&offers_, combos_.get()}) other->setPosition(page.x(), page.y());
        addChild(offers_);
        click(but_shenqi, [this] { showTab(Artifacts); });
        click(but_shenji, [this] { showTab(Combos); });
        click(but_tehui, [this] { showTab(Offers); });
        redrawOn(Events::return_xinhuodonglist, &HeroShengQiJiHuoView::redraw);
        redrawOn(Events::return_hdawarddata, &HeroShengQiJiHuoView::redraw);
    }
    void opened() override {
        constexpr int firstActivity = 100, firstItem = 1000;
        artifacts_.showItem(index > firstItem ? index : 0);
        bool isActivity = index > firstActivity && index < firstItem;
        if (isActivity) showTab(Offers, index);
        else showTab(index == Combos || index == Offers ? static_cast<Tab>(index) : Artifacts);
        if (auto* combo = std::any_cast<int>(&tag); combo && index == Combos) combos_->dataSource(*combo);
        redraw();
    }
    void close(const std::string& type) override {
        jihuo_diUI::close(type);
        offersPage().clears();
    }

private:
    enum Tab { Artifacts, Combos, Offers };
    ActivityPanel& offersPage() { return dynamic_cast<ActivityPanel&>(offers_); }
    void showTab(Tab tab, int32_t hid = 0) {
        index = tab;
        but_shenqi.selected(tab == Artifacts), but_shenji.selected(tab == Combos), but_tehui.selected(tab == Offers);
        showIf(tab == Artifacts, artifacts_), showIf(tab == Offers, offers_);
        if (tab == Offers) offersPage().setDate(hid, All::Exclusive);
        else offersPage().clears();
        if (tab == Combos) addChild(combos_), combos_->dataSource({});
        else combos_->removeSelf();
    }
    void redraw() {
        artifacts_.upshenqiData();
        followTishi(but_shenqi, 106, 2, [] { return session<All>().isAnyDue(All::shenqiZuLing2Id); });
        showIf(!session<All>().ActByTypeOver(All::Exclusive), but_tehui);
        followTishi(but_tehui, 106, 2, [] { return session<All>().hasDot(All::Exclusive); });
    }

    ShenQiJiHuoView& artifacts_ = addOver<ShenQiJiHuoView>(page);
    UIBase3D& offers_ = exclusive.shared();
    const std::shared_ptr<UIBase3D> combos_ = combos.fresh();
};
const Registered<HeroShengQiJiHuoView> shengqijihuo("shengqijihuo");

}  // namespace
