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

// The page for each tab. The bag's page serves three tabs. A page is created when it is shown for the first time.
const Screen<UIBase3D> bag("BagView"), recycling("HuiShouView"), synthesis("NewHeChengView"),
    dismantling("XinFenJieMainView");
const Screen<UIBase3D>* const pages[] = {&bag, &bag, &recycling, &bag, &synthesis, &dismantling};

// The dialog of the bag (背包). It has a tab for each thing that the player can do with his items.
struct BagDiView : beibaodiUI {
    TabPane& tab = add<TabPane>(then(&BagDiView::showPage));
    // The button of the tab with the outfit isn't in the dialog: only other windows open this tab.
    const std::shared_ptr<Button> outfitButton = make<Button>();
    std::map<const Screen<UIBase3D>*, std::shared_ptr<UIBase3D>> createdPages;

    BagDiView() {
        tab.addBtnArr(
            {&bagButton, outfitButton.get(), &recyclingButton, &warehouseButton, &synthesisButton, &dismantlingButton});
        // In the zombies' siege only the first tab can be used.
        follow(*this, isSurvival).tell([this](bool isInSiege) {
            for (Button* button : {&recyclingButton, &warehouseButton, &synthesisButton, &dismantlingButton})
                button->disabled(isInSiege);
            if (isInSiege) tab.setindex(Things, true);
        });
        // The tab for synthesis has a red dot when the player can produce something. It isn't a RedDot rule, because
        // such a rule would also add a red dot to the bag's button on the main screen.
        follow(synthesisButton, canSynthesize).tell([button = &synthesisButton](bool isOn) {
            constexpr double dotWidth = 24, dotTop = -2;
            showTishi(*button, isOn, button->width() - dotWidth, dotTop);
        });
    }

    // In the zombies' siege the player has a separate bag, and can't use the other tabs.
    static bool isSurvival() { return myself().sceneId == Map_SangShi; }
    static bool canSynthesize() {
        return SystemOpen::PageOpen("beibao", Synthesis, Silently) && HeChengGan::canMakeAny();
    }

    void opened() override { tab.setindex(isSurvival() ? Things : index, true); }
    // Shows the page for a tab, and tells the page which tab it is.
    void showPage(int index) {
        const Screen<UIBase3D>* page = pages[index];
        std::shared_ptr<UIBase3D>& view = createdPages[page];
        if (!view) view = page->fresh();
        if (view->parent() != &pageBox) {
            pageBox.removeAllChild();
            pageBox.addChild(view);
        }
        // The tip of an item has a button that opens the dialog to dismantle this item. Then the item is in `tag`, and
        // the page gets its slot instead of the tab.
        auto* item = std::any_cast<ItemTag>(&tag);
        bool hasItem = page == &dismantling && item && item->pro;
        view->dataSource(hasItem ? item->pro->id : index);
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
