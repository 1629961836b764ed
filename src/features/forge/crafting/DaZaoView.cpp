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
    void dataSource(const std::shared_ptr<const EquipVO>& shown) {
        equip = shown;
        item1.data(equip);
        lab_name.text(equip->name);
        followTishi(*this, width() - 40, 5, [this] { return DaZaoDatas::singleBool(*equip); });
    }
};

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

// Makes a worn piece finer. It stays what it is.
struct DaZaoView : zb_dazaoUI {
    BaseControl server_;
    Equip selectvo;

    DaZaoView() {
        item1.itemFrom = item3.itemFrom = "dazao";
        list_zuo.selectHandler(then(&DaZaoView::select));
        click(but_qianghua, [this] {
            if (selectvo && !nextOf(*selectvo).isNull()) SendEvent(Events::s_regeq, *selectvo, selectvo);
        });
        addEvent(Events::eqdata_update, [this] { fill(); });
        addEvent(Events::dazao_equipvoupdata, [this] {
            constexpr int untilSpent = 200;  // the bag tells it behind the answer
            fill();
            doOnce(untilSpent, [this] {
                if (!list_zuo.isTapped()) Taps::moveOn(list_zuo, DaZaoDatas::getSeleInde());
            });
        });
        server_.reply(refineItem, *this, [this](int32_t, const Asked<OwnSlot>& slot) {
            if (selectvo && selectvo->id == slot->told) UIeffadd::playOnceEff(UIeffadd::SHENGJI, *this, 823, 185);
        });
    }
    static const Value& nextOf(const EquipVO& equip) { return DaZaoDatas::levelsOf(equip)[equip.reglvl]; }

    void startOver() override { list_zuo.selectedIndex(-1); }
    void dataSource(const Value&) override { fill(); }
    // The player's choice stays as long as it is worn; else it is the first piece that can be made finer.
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

    static void put(Basebox& slot, Label& name, const std::shared_ptr<const PropsVO>& item) {
        slot.data(item);
        name.text(item ? item->name : "");
    }
    void showSelected() {
        const Value none, &next = selectvo ? nextOf(*selectvo) : none;
        put(item1, lab_name1, selectvo);
        showIf(selectvo && next.isNull(), shangxian);
        showIf(!next.isNull(), but_qianghua, item_num);
        if (next.isNull()) {
            put(item2, lab_name2, nullptr);
            return put(item3, lab_name3, nullptr);
        }
        put(item2, lab_name2, std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(next.i("sub_item"))));
        auto finer = std::make_shared<EquipVO>(selectvo->cid);
        finer->reglvl = selectvo->reglvl + 1;
        put(item3, lab_name3, finer);
        int64_t held = session<ItemDataManager>().getItemDaZaoCid(next.i("sub_item"));
        bool isEnough = showShare(item_num, held, next.i("sub_num"));
        but_qianghua.disabled(!isEnough);
        ObjFilterUtil::showEffect(but_qianghua, isEnough);
    }
};

const Controller<CraftingControl> crafting;
const Registered<DaZaoView> daZaoView;
const OfferRow<DaZaoListItem> finerRow;

}  // namespace
