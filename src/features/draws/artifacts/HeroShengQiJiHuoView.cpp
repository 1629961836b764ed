#include "features/draws/artifacts/ShenQiJiHuoView.h"
#include "gamedata/XinHuoDongGanS.h"
#include "jihuo_diUI.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/AddTishi.h"
#include "session/session.h"

namespace {

using All = XinHuoDongGanS;

// What makes a hero a legend. Its other tabs are windows of their own.
class HeroShengQiJiHuoView : public jihuo_diUI {
public:
    HeroShengQiJiHuoView() {
        artifacts_.setPosition(page.x(), page.y());
        but_shenqi.selected(true);
        click(but_shenji, [] { UIopenManager::Open({MenuParams::HeJiShiZhuang, 0, MenuParams::OPEN}); });
        click(but_tehui, [] { UIopenManager::Open({MenuParams::ZHUANXIANG, 0, MenuParams::OPEN}); });
        redrawOn("shenqijihuo_updataGan", &HeroShengQiJiHuoView::redraw);
        redrawOn("return_xinhuodonglist", &HeroShengQiJiHuoView::redraw);
        addEvent("return_hdawarddata", [this](int32_t, int32_t, bool) { redraw(); });
    }
    void show() override {
        constexpr int firstItem = 1000;
        jihuo_diUI::show();
        artifacts_.showItem(index > firstItem ? index : 0);
        redraw();
    }

private:
    void redraw() {
        artifacts_.upshenqiData();
        showTishi(but_shenqi, session<All>().isAnyDue(All::shenqiZuLing2Id), 106, 2);
        showIf(!session<All>().ActByTypeOver(All::Exclusive), but_tehui);
        showTishi(but_tehui, session<All>().hasDot(All::Exclusive), 106, 2);
    }

    ShenQiJiHuoView& artifacts_ = add<ShenQiJiHuoView>();
};
const Registered<HeroShengQiJiHuoView> shengqijihuo("shengqijihuo");

}  // namespace
