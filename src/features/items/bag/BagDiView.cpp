#include "beibaodiUI.h"
#include "features/items/synthesis/HeChengGan.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/hooks.h"
#include "screens/panels/ItemTag.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/whyDear.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/TabPane.h"
#include "script/Screen.h"

namespace {

enum Tab { Things, Recycling = 2, Synthesis = 4 };

// The pages by their tabs. Each is made when it is shown first, and told then for which tab.
const Screen<UIBase3D> bag("BagView"), recycling("HuiShouView"), synthesis("NewHeChengView"),
    parts("XinFenJieMainView");
const Screen<UIBase3D>* const pages[] = {&bag, &bag, &recycling, &bag, &synthesis, &parts};

struct BagDiView : beibaodiUI {
    TabPane& tab = add<TabPane>(then(&BagDiView::showPage));
    const std::shared_ptr<Button> outfit = make<Button>();  // its tab is opened only by others
    std::map<const Screen<UIBase3D>*, std::shared_ptr<UIBase3D>> made;

    BagDiView() {
        tab.addBtnArr(
            {&bagButton, outfit.get(), &recyclingButton, &warehouseButton, &synthesisButton, &dismantlingButton});
        follow(*this, isSurvival).tell([this](bool on) {
            for (Button* button : {&recyclingButton, &warehouseButton, &synthesisButton, &dismantlingButton})
                button->disabled(on);
            if (on) tab.setindex(Things, true);
        });
        // The button of the bag says nothing of what could be made.
        follow(synthesisButton, [] {
            return SystemOpen::PageOpen("beibao", Synthesis, Silently) && HeChengGan::showGan();
        }).tell([to = &synthesisButton](bool on) { showTishi(*to, on, to->width() - 24, -2); });
    }

    // There the player has another bag and nothing else.
    static bool isSurvival() { return myself().sceneId == Map_SangShi; }

    void opened() override { tab.setindex(isSurvival() ? Things : index, true); }
    void showPage(int index) {
        std::shared_ptr<UIBase3D>& view = made[pages[index]];
        if (!view) view = pages[index]->fresh();
        if (view->parent() != &pageBox) {
            pageBox.removeAllChild();
            pageBox.addChild(view);
        }
        // A tip sends the piece along that is to be taken apart.
        auto* item = std::any_cast<ItemTag>(&tag);
        view->dataSource(pages[index] == &parts && item && item->pro ? item->pro->id : index);
        tag.reset();
    }
};

const Registered<BagDiView> beibao("beibao");
const RedDot useful("beibao", Things, [] {
    return any(session<ItemDataManager>().itemarr(),
               [](const auto& item) { return item && Hooks::isTishiUseItem(*item); });
});
const RedDot unneeded("beibao", Recycling, [] {
    return !BagDiView::isSurvival() && SystemOpen::IssystemOpen("beibao", Recycling) &&
           any(session<ItemDataManager>().itemarr(), [](const auto& item) {
               auto* equip = dynamic_cast<const EquipVO*>(item.get());
               return equip && isUseless(*equip);
           });
});

}  // namespace
