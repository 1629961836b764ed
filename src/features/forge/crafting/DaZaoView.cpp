#include "features/forge/crafting/DaZaoDatas.h"
#include "features/forge/crafting/events.h"
#include "features/forge/crafting/messages.h"
#include "gamedata/events.h"
#include "gamedata/MoreUtil.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/UIeffadd.h"
#include "velm/ObjFilterUtil.h"
#include "velm/OfferRow.h"
#include "velm/Taps.h"
#include "zb_dazao_listUI.h"
#include "zb_dazaoUI.h"

namespace {

using Equip = DaZaoDatas::Equip;

struct DaZaoListItem : zb_dazao_listUI {
    DaZaoListItem() {
        item1.showTips = false;
        item1.itemFrom = "dazao";
    }
    std::shared_ptr<const EquipVO> equip;
    void dataSource(const std::shared_ptr<const EquipVO>& piece) {
        equip = piece;
        item1.data(equip);
        lab_name.text(equip->name);
        followTishi(*this, width() - 40, 5, [this] { return DaZaoDatas::singleBool(*equip); });
    }
};

// Sends the command that refines a piece, and gives the piece its new level.
struct CraftingControl : BaseControl {
    CraftingControl() {
        addEvent(Events::s_regeq, [this](const OwnSlot& item) { con.Send(refineItem, item); });
        reply(refineItem, [](int32_t level, const Asked<OwnSlot>& slot) {
            auto equip = asEquip(session<ItemDataManager>().getByserProvse(slot->told));
            if (!equip) return;
            equip->reglvl = level;
            session<ItemDataManager>().announce(equip);
            SendEvent(Events::dazao_equipvoupdata);
        });
    }
};

// The page in which the player refines the equipment that he wears.
struct DaZaoView : zb_dazaoUI {
    BaseControl server_;
    Equip selectvo;  // the selected piece; null if the player wears none that can be refined

    DaZaoView() {
        item1.itemFrom = item3.itemFrom = "dazao";
        list_zuo.selectHandler(then(&DaZaoView::select));
        click(but_qianghua, [this] {
            if (selectvo && !nextOf(*selectvo).isNull()) SendEvent(Events::s_regeq, *selectvo, selectvo);
        });
        addEvent(Events::eqdata_update, [this] { fill(); });
        addEvent(Events::dazao_equipvoupdata, [this] {
            constexpr int untilBagIsUpdated = 200;  // milliseconds; the server updates the bag after its answer
            fill();
            doOnce(untilBagIsUpdated, [this] {
                if (!list_zuo.isTapped()) Taps::moveOn(list_zuo, DaZaoDatas::getSeleInde());
            });
        });
        server_.reply(refineItem, *this, [this](int32_t, const Asked<OwnSlot>& slot) {
            if (selectvo && selectvo->id == slot->told) UIeffadd::playOnceEff(UIeffadd::SHENGJI, *this, 823, 185);
        });
    }
    // The row of the next level. Null at the highest one.
    static const Value& nextOf(const EquipVO& equip) { return DaZaoDatas::levelsOf(equip)[equip.reglvl]; }

    void startOver() override { list_zuo.selectedIndex(-1); }
    void dataSource(const Value&) override { fill(); }
    // Fills the list and keeps the selected piece. If the player doesn't wear it any more, the first piece that he can
    // refine is selected.
    void fill() {
        list_zuo.array<DaZaoListItem>(DaZaoDatas::getListItem());
        showIf(!list_zuo.length(), zanwu);
        list_zuo.keep(DaZaoDatas::getSeleInde());
    }
    void select() {
        const Equip* equip = list_zuo.selectedItem<Equip>();
        selectvo = equip ? *equip : nullptr;
        showSelected();
    }

    // Null empties the slot and its label.
    static void put(Basebox& slot, Label& label, const std::shared_ptr<const PropsVO>& item) {
        slot.data(item);
        label.text(item ? item->name : "");
    }
    // Shows the selected piece, the material, and the piece as it will be at the next level.
    void showSelected() {
        const Value none, &nextLevel = selectvo ? nextOf(*selectvo) : none;
        put(item1, lab_name1, selectvo);
        showIf(selectvo && nextLevel.isNull(), shangxian);
        showIf(!nextLevel.isNull(), but_qianghua, item_num);
        if (nextLevel.isNull()) {
            put(item2, lab_name2, nullptr);
            put(item3, lab_name3, nullptr);
            return;
        }
        auto refined = std::make_shared<EquipVO>(selectvo->cid);
        refined->reglvl = selectvo->reglvl + 1;
        put(item3, lab_name3, refined);

        int32_t material = nextLevel.i("sub_item");
        put(item2, lab_name2, std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(material)));
        int64_t held = session<ItemDataManager>().getItemDaZaoCid(material);
        bool hasEnough = showShare(item_num, held, nextLevel.i("sub_num"));
        but_qianghua.disabled(!hasEnough);
        ObjFilterUtil::showEffect(but_qianghua, hasEnough);
    }
};

const Controller<CraftingControl> crafting;
const Registered<DaZaoView> daZaoView;
const OfferRow<DaZaoListItem> refinableRow;

}  // namespace
