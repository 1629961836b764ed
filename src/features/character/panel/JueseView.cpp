#include "jueseUI.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/TabPane.h"
#include "script/Screen.h"

namespace {

// The tabs of the window. Rebirth is 转生, and Reincarnation 轮回.
enum { Equipment, Outfit, Shield, Rebirth, Talents, Honour, Reincarnation };

// The view for each tab. The tab Outfit has none, because it opens another window.
const std::map<int, Screen<UIBase3D>> screens = {{Equipment, "EquipView"},     {Shield, "ShieldView"},
                                                 {Rebirth, "LianHunView"},     {Talents, "NewTianFuView"},
                                                 {Honour, "JueSeRongYaoView"}, {Reincarnation, "LunHuiView"}};

// The character window (角色), in which the player sees and improves his character.
struct JueseView : jueseUI {
    TabPane& tabs = add<TabPane>(then(&JueseView::showPage));
    std::map<int, std::shared_ptr<UIBase3D>> views;  // those that have been opened already
    int shownTab = Equipment;

    JueseView() {
        tabs.addBtnArr({&equipmentButton, &outfitButton, &shieldButton, &rebirthButton, &talentsButton, &honourButton,
                        &reincarnationButton});
    }

    void opened() override {
        tabs.setindex(index, true);
        tabs.refreashButton();
    }
    // Shows the page of a tab. The tab for the divine outfit opens another window instead, and the present page stays.
    void showPage(int tab) {
        if (tab == Outfit) {
            tabs.setindex(shownTab);
            return UIopenManager::Open({"rongzhuang"});
        }
        shownTab = tab;
        std::shared_ptr<UIBase3D>& view = views[tab];
        if (!view) view = screens.at(tab).fresh();
        if (!view->parent()) {
            pageBox.removeAllChild();
            pageBox.addChild(view);
        }
        TabPane::tell(*view, tab);
    }
};

const Registered<JueseView> juese("juese");

}  // namespace
