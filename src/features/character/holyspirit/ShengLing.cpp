#include "features/character/holyspirit/ShengLingControl.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/widgets/Basebox.h"
#include "screens/widgets/UIeffadd.h"
#include "shengling_diUI.h"
#include "velm/ObjFilterUtil.h"

namespace {

constexpr double slotSize = 70;

// The places around the character, and what the spirit of the chosen one gives.
struct ShengLing : shengling_diUI {
    ShengLingControl& control = session<ShengLingControl>();
    std::map<int32_t, Basebox*> slots;
    Image& frame = add<Image>("png.yuanbaozhuanpan.xuanzhong");
    int32_t chosen = 1;

    ShengLing() {
        for (int32_t place = 1; place <= ShengLingControl::places; ++place)
            if (UIBase3D* ground = getComp("img_" + std::to_string(place))) addSlot(place, *ground);
        frame.setSize(slotSize + 4, slotSize + 4);
        frame.mouseEnabled = false;
        click(btn_tp1, &ShengLing::rise);
        click(btn_shuxing, [this] {
            MessageAlert("当前圣灵部位总加成：" + colored("#55E714", std::to_string(control.share()) + "%"));
        });
        redrawOn("updateShengLingLvInfo_ZhuKongView", &ShengLing::refresh);
        redrawOn("eqdata_update", &ShengLing::refresh);
        addEvent("ShengLingUpgradeInfo_ShengLingEquipView", [this](int32_t, int32_t) {
            if (isPopup()) UIeffadd::playOnceEff(UIeffadd::SHENGJI, *this, 260, 330);
        });
    }
    void addSlot(int32_t place, UIBase3D& ground) {
        auto& box = add<Basebox>("");
        box.setPosition(ground.x(), ground.y());
        box.uirect = Rectangle{0, 0, slotSize, slotSize};
        box.showTips = false, box.index = place;
        click(box, [this, slot = &box] { select(static_cast<int32_t>(slot->index)); });
        slots[place] = &box;
    }
    void show() override {
        shengling_diUI::show();
        refresh();
    }

    void refresh() {
        for (const auto& [place, box] : slots) {
            box->data(session<ItemDataManager>().getDataByPart(place));
            box->showreglvl(control.levelOf(place));
        }
        renwu.setData(&myself());
        select(chosen);
    }
    void select(int32_t place) {
        chosen = place;
        const Basebox& box = *slots[place];
        frame.setPosition(box.x() - 2, box.y() - 2);
        int32_t level = control.levelOf(place);
        const Value &row = control.rowOf(level), &next = control.rowOf(level + 1);
        bool isTop = next.isNull();
        lab_name.text(languageList(10116, static_cast<size_t>(place)));
        lab_dj1.text(std::to_string(level) + "级");
        lab_dj2.text(isTop ? "Max" : std::to_string(level + 1) + "级");
        lab_jc1.text(std::to_string(row["add_rate"][place - 1].i()) + "%");
        lab_jc2.text(isTop ? "Max" : std::to_string(next["add_rate"][place - 1].i()) + "%");
        showIf(!isTop, btn_tp1, lab_time5, shengling_jh), showIf(isTop, shangxian);
        if (isTop) return;
        int64_t held = session<ItemDataManager>().getItemCntByItemCid(next.i("sub_item"));
        int32_t needed = next["sub_num"][place - 1].i();
        shengling_jh.show(next.s("sub_item"));
        lab_time5.text(std::to_string(held) + "/" + std::to_string(needed));
        lab_time5.color(held >= needed ? 0x80FB5E : 0xFF4F4F);
        ObjFilterUtil::showEffect(btn_tp1, held >= needed);
    }
    void rise() {
        if (control.canRise(chosen)) control.req_ShengLingUpgrade(chosen);
        else Prompts::showKuaiJie("shengling");
    }
};

const Registered<ShengLing> shengling("shengling");

}  // namespace
