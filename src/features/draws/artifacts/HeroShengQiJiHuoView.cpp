#include "features/activities/frame/events.h"
#include "features/draws/artifacts/ShenQiJiHuoView.h"
#include "gamedata/XinHuoDongGanS.h"
#include "jihuo_diUI.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/panels/events.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/AddTishi.h"
#include "script/Screen.h"

namespace {

const Screen<UIBase3D> exclusive("XinZhuanXiangView");

using All = XinHuoDongGanS;

// What makes a hero a legend. Its other tabs are windows of their own.
class HeroShengQiJiHuoView : public jihuo_diUI {
public:
    HeroShengQiJiHuoView() {
        artifacts_.setPosition(page.x(), page.y());
        offers_.setPosition(page.x(), page.y());
        addChild(offers_);
        click(but_shenqi, [this] { showOffers(false); });
        click(but_shenji, [] { UIopenManager::Open({MenuParams::HeJiShiZhuang, 0, MenuParams::OPEN}); });
        click(but_tehui, [this] { showOffers(true); });
        redrawOn(Events::return_xinhuodonglist, &HeroShengQiJiHuoView::redraw);
        addEvent(Events::return_hdawarddata, [this](int32_t, int32_t, bool) { redraw(); });
    }
    void show() override {
        constexpr int firstActivity = 100, firstItem = 1000;
        jihuo_diUI::show();
        artifacts_.showItem(index > firstItem ? index : 0);
        bool isActivity = index > firstActivity && index < firstItem;
        showOffers(index == Offers || isActivity, isActivity ? index : 0);
        redraw();
    }
    void close(const std::string& type) override {
        jihuo_diUI::close(type);
        offersPage().clears();
    }

private:
    enum Tab { Artifacts, Combos, Offers };
    ActivityPanel& offersPage() { return dynamic_cast<ActivityPanel&>(offers_); }
    void showOffers(bool on, int32_t hid = 0) {
        but_shenqi.selected(!on), but_tehui.selected(on);
        showIf(!on, artifacts_), showIf(on, offers_);
        if (on) offersPage().setDate(hid, All::Exclusive);
        else offersPage().clears();
    }
    void redraw() {
        artifacts_.upshenqiData();
        showTishi(but_shenqi, session<All>().isAnyDue(All::shenqiZuLing2Id), 106, 2);
        showIf(!session<All>().ActByTypeOver(All::Exclusive), but_tehui);
        showTishi(but_tehui, session<All>().hasDot(All::Exclusive), 106, 2);
    }

    ShenQiJiHuoView& artifacts_ = add<ShenQiJiHuoView>();
    UIBase3D& offers_ = exclusive.shared();
};
const Registered<HeroShengQiJiHuoView> shengqijihuo("shengqijihuo");

}  // namespace
