#include "features/character/holyspirit/events.h"
#include "features/character/holyspirit/ShengLingControl.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "screens/widgets/Basebox.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "shengling_diUI.h"
#include "shenglingUI.h"

namespace {

// The tabs of the window: raising a spirit, inlaying a stone, merging two stones and transferring an entry.
enum { Rise, Infuse, Compose, Transfer };
constexpr const char* pages[] = {"ShengLingUpgradeView", "ZhuLingView", "ZhuLingHcView", "ZhuLingHcView"};

// Shows the player with a slot for each place that can have a holy spirit.
struct ShengLingEquipmentView : shenglingUI {
    static constexpr double slotSize = 70;

    ShengLingControl& control = session<ShengLingControl>();
    std::map<int32_t, Basebox*> slots;  // by place
    Image& frame = add<Image>("png.yuanbaozhuanpan.xuanzhong");
    Callback selectClickHandler;  // is called with the slot that is selected
    int32_t selectedPlace = 1;

    ShengLingEquipmentView() {
        for (int32_t place = 1; place <= ShengLingControl::places; ++place)
            if (UIBase3D* background = getComp("img_" + std::to_string(place))) addSlot(place, *background);
        addChild(frame);
        frame.setSize(slotSize + 4, slotSize + 4);
        frame.mouseEnabled = false;
        redrawOn({Events::updateShengLingLvInfo_ZhuKongView, Events::eqdata_update, Events::eqZhuLingChange,
                  Events::r_zhenbaoshuju},
                 &ShengLingEquipmentView::refresh);
    }
    void addedToStage() override { refresh(); }
    void addSlot(int32_t place, UIBase3D& background) {
        auto& box = add<Basebox>("");
        box.setPosition(background.x(), background.y());
        box.showTips = false;
        box.index = place;
        click(box, [this, slot = &box] { select(static_cast<int32_t>(slot->index)); });
        slots[place] = &box;
    }
    // Fills the slots with the equipment, and marks each slot that has a spirit, a frame or an infused stone.
    void refresh() {
        auto& items = session<ItemDataManager>();
        for (const auto& [place, box] : slots) {
            box->data(items.getDataByPart(place));
            int32_t level = control.levelOf(place);
            if (level) box->mark<Image>("spirit", 22, 46).skin("png.shengling.xing_2");
            std::string levelFrame = ShengLingControl::tierOf(level);
            if (!levelFrame.empty()) box->mark<Image>("tier", 0, 0).skin(levelFrame);
            auto stone = items.getVobyseq(SequenceUtil::sZhenbao + place);
            if (stone) box->mark<Image>("stone", 2, 2).skin("png.shengling.xing_" + std::to_string(stone->color));
        }
        figureViewer.setData(&myself());
        select(selectedPlace);
    }
    void select(int32_t place) {
        selectedPlace = place;
        Basebox& box = *slots[place];
        frame.setPosition(box.x() - 2, box.y() - 2);
        selectClickHandler(&box);
    }
};

// The window of the holy spirits and the infused stones.
struct ShengLing : shengling_diUI {
    TabPane& tabs = add<TabPane>(then(&ShengLing::showPage));
    std::shared_ptr<ShengLingEquipmentView> equipment = makeObject<ShengLingEquipmentView>();

    ShengLing() {
        tabs.y(pageBox.y());
        const std::array<UIButton*, 4> buttons{&spiritButton, &infusionButton, &mergeButton, &transferButton};
        for (size_t i = 0; i < buttons.size(); ++i) tabs.additem(*buttons[i], pages[i]);
        equipment->selectClickHandler = then(&ShengLing::showPlace);
        addEvent(Events::ShengLingUpgradeInfo_ShengLingEquipView,
                 [this](int32_t, int32_t) { UIeffadd::playOnceEff(UIeffadd::SHENGJI, *this, 260, 360); });
    }
    void opened() override {
        session<ShengLingControl>().req_ShengLingInfo();
        tabs.setindex(index, true);
    }
    // The first two tabs show the equipment, and beside it a page for the selected place. The other two tabs fill
    // the window with a page for stones from the bag.
    void showPage(int tab) {
        constexpr double gap = 12;
        bool hasEquipment = tab < Compose;
        pageBox.removeAllChild();
        tabs.x(hasEquipment ? pageBox.x() + equipment->width() + gap : pageBox.x());
        equipment->upgradeHintLabel.visible(tab == Rise);
        equipment->infusionHintLabel.visible(tab == Infuse);
        if (hasEquipment) pageBox.addChild(equipment);
        else TabPane::tell(*tabs.getSelectComponent(), tab);
    }
    void showPlace(Basebox* slot) {
        if (equipment->parent()) tabs.getSelectComponent()->dataSource(slot->index);
    }
};

const Registered<ShengLing> shengling("shengling");

// For scripts.
const OfferMember places[] = {
    {"selectClickHandler",
     [](ShengLingEquipmentView& view, Callback handler) { view.selectClickHandler = std::move(handler); }},
    {"restSelect", &ShengLingEquipmentView::refresh},
};

}  // namespace
