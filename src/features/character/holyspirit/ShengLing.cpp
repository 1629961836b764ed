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

enum { Rise, Infuse, Compose, Transfer };
constexpr const char* pages[] = {"ShengLingUpgradeView", "ZhuLingView", "ZhuLingHcView", "ZhuLingHcView"};

constexpr double slotSize = 70;

// The places around the character; whoever listens hears the slot of the one that is chosen.
struct ShengLingEquipmentView : shenglingUI {
    ShengLingControl& control = session<ShengLingControl>();
    std::map<int32_t, Basebox*> slots;
    Image& frame = add<Image>("png.yuanbaozhuanpan.xuanzhong");
    Callback selectClickHandler;
    int32_t chosen = 1;

    ShengLingEquipmentView() {
        for (int32_t place = 1; place <= ShengLingControl::places; ++place)
            if (UIBase3D* ground = getComp("img_" + std::to_string(place))) addSlot(place, *ground);
        addChild(frame);
        frame.setSize(slotSize + 4, slotSize + 4);
        frame.mouseEnabled = false;
        redrawOn({Events::updateShengLingLvInfo_ZhuKongView, Events::eqdata_update, Events::eqZhuLingChange,
                  Events::r_zhenbaoshuju},
                 &ShengLingEquipmentView::refresh);
    }
    void addedToStage() override { refresh(); }
    void addSlot(int32_t place, UIBase3D& ground) {
        auto& box = add<Basebox>("");
        box.setPosition(ground.x(), ground.y());
        box.showTips = false;
        box.index = place;
        click(box, [this, slot = &box] { select(static_cast<int32_t>(slot->index)); });
        slots[place] = &box;
    }
    void refresh() {
        auto& items = session<ItemDataManager>();
        for (const auto& [place, box] : slots) {
            box->data(items.getDataByPart(place));
            int32_t level = control.levelOf(place);
            if (level) box->mark<Image>("spirit", 22, 46).skin("png.shengling.xing_2");
            if (level >= 10) box->mark<Image>("tier", 0, 0).skin(ShengLingControl::tierOf(level));
            if (auto stone = items.getVobyseq(SequenceUtil::sZhenbao + place))
                box->mark<Image>("stone", 2, 2).skin("png.shengling.xing_" + std::to_string(stone->color));
        }
        renwu.setData(&myself());
        select(chosen);
    }
    void select(int32_t place) {
        chosen = place;
        Basebox& box = *slots[place];
        frame.setPosition(box.x() - 2, box.y() - 2);
        selectClickHandler(&box);
    }
};

struct ShengLing : shengling_diUI {
    TabPane& tabs = add<TabPane>(then(&ShengLing::showPage));
    std::shared_ptr<ShengLingEquipmentView> equipment = makeObject<ShengLingEquipmentView>();

    ShengLing() {
        tabs.y(page.y());
        const std::array<UIButton*, 4> buttons{&but_juese, &btn_chenghao, &btn_tianfu, &btn_zhuansheng};
        for (size_t i = 0; i < buttons.size(); ++i) tabs.additem(*buttons[i], pages[i]);
        equipment->selectClickHandler = then(&ShengLing::showPlace);
        addEvent(Events::ShengLingUpgradeInfo_ShengLingEquipView,
                 [this](int32_t, int32_t) { UIeffadd::playOnceEff(UIeffadd::SHENGJI, *this, 260, 360); });
    }
    void opened() override {
        session<ShengLingControl>().req_ShengLingInfo();
        tabs.setindex(index, true);
    }
    void showPage(int tab) {
        page.removeAllChild();
        tabs.x(page.x() + (tab < Compose ? equipment->width() + 12 : 0));
        equipment->tips_1.visible(tab == Rise);
        equipment->tips_2.visible(tab == Infuse);
        // The work on stones has a page of its own, which asks for what it needs.
        if (tab >= Compose) TabPane::tell(*tabs.getSelectComponent(), tab);
        else page.addChild(equipment);
    }
    void showPlace(Basebox* slot) {
        if (equipment->parent()) tabs.getSelectComponent()->dataSource(slot->index);
    }
};

const Registered<ShengLing> shengling("shengling");

// For scripts.
const OfferMember places[] = {
    {"selectClickHandler",
     [](ShengLingEquipmentView& view, Callback hears) { view.selectClickHandler = std::move(hears); }},
    {"restSelect", &ShengLingEquipmentView::refresh},
};

}  // namespace
