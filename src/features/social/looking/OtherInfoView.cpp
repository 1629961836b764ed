#include "gamedata/EqConst.h"
#include "gamedata/ThingData.h"
#include "otherman_jueseUI.h"
#include "screens/widgets/TabPane.h"
#include "script/Screen.h"
#include "script/shapes.h"
#include "velm/anew.h"

namespace {

const Screen<UIBase3D> wingsPage("OtherWing"), mountPage("otherZuoQi");

// The window with the equipment, the wings and the mount of another player.
struct OtherInfoView : otherman_jueseUI {
    std::shared_ptr<const UsData> shown;
    UIBase3D &wings, &mount;
    const double mountTabX = mountTab.x();
    TabPane& tabs = add<TabPane>(then(&OtherInfoView::showPage), false);

    OtherInfoView() : wings(addPage(wingsPage)), mount(addPage(mountPage)) {
        closeOther = false;  // the window may open late, when the player has already opened another one
        equipmentView.init(false, "otherinfo", true);
        tabs.addBtnArr({&equipmentTab, &wingsTab, &mountTab});
    }
    UIBase3D& addPage(const Screen<UIBase3D>& page) {
        auto view = page.fresh();
        view->setPosition(equipmentView.x(), equipmentView.y());
        addChild(view);
        return *view;
    }

    // Shows the player who is passed in `tag`, by the game or by a script. If the open window is only refreshed, it
    // keeps what it shows.
    void opened() override {
        if (auto* player = std::any_cast<std::shared_ptr<UsData>>(&tag)) shown = *player;
        if (auto* scriptPlayer = std::any_cast<ScriptValue>(&tag))
            shown = fromScript<std::shared_ptr<const UsData>>(*scriptPlayer);
        if (!shown || isShownAnew) return;
        constexpr int32_t noGuild = 101160;
        nameLabel.text(shown->nickname);
        guildLabel.text(shown->familyName.empty() ? language(noGuild) : shown->familyName);
        showEquipment();
        wings.dataSource({});  // these two pages show the player whose data has arrived last
        mount.dataSource({});
        showIf(shown->wornAt(EqConst::WING) != nullptr, wingsTab);
        showIf(shown->wornAt(EqConst::MOUNT) != nullptr, mountTab);
        mountTab.x(wingsTab.visible() ? mountTabX : wingsTab.x());  // leaves no gap for a hidden tab
        tabs.setindex(0, true);
    }
    // Shows the equipment of the class that the player uses now.
    void showEquipment() {
        auto currentClass = std::ranges::find(shown->otherJop, shown->faction);
        bool isKnown = currentClass != shown->otherJop.end();
        equipmentView.setusdata(shown);
        equipmentView.funIndexChange(isKnown ? static_cast<int>(currentClass - shown->otherJop.begin()) : 0);
    }
    void showPage(int page) {
        showIf(page == 0, equipmentView, guildLabel);
        showIf(page == 1, wings);
        showIf(page == 2, mount);
    }
};

const Registered<OtherInfoView> otherinfo("otherinfo", BesideTheWorld);

}  // namespace
