#include "jueseUI.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/TabPane.h"
#include "script/Screen.h"

namespace {

enum { Equipment, Outfit, Shield, Rebirth, Talents, Honour, Cycle };

// The pages by their tabs. Each is made when it is shown first, and told then that it is. The divine outfit has a
// window of its own.
const std::map<int, Screen<UIBase3D>> screens = {{Equipment, "EquipView"},     {Shield, "ShieldView"},
                                                 {Rebirth, "LianHunView"},     {Talents, "NewTianFuView"},
                                                 {Honour, "JueSeRongYaoView"}, {Cycle, "LunHuiView"}};

struct JueseView : jueseUI {
    TabPane& tab = add<TabPane>(then(&JueseView::showPage));
    std::map<int, std::shared_ptr<UIBase3D>> made;
    int shown = Equipment;

    JueseView() {
        tab.addBtnArr(
            {&but_juese, &btn_shenzhuang, &btn_chenghao, &btn_zhuansheng, &btn_tianfu, &btn_rongyao, &btn_lunhui});
    }

    void opened() override {
        tab.setindex(index, true);
        tab.refreashButton();
    }
    void showPage(int index) {
        if (index == Outfit) {
            tab.setindex(shown);
            return UIopenManager::Open({"rongzhuang"});
        }
        shown = index;
        std::shared_ptr<UIBase3D>& view = made[index];
        if (!view) view = screens.at(index).fresh();
        if (!view->parent()) {
            page.removeAllChild();
            page.addChild(view);
        }
        TabPane::tell(*view, index);
    }
};

const Registered<JueseView> juese("juese");

}  // namespace
