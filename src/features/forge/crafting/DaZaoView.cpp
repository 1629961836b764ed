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
        itemBox.showTips = false;
        itemBox.itemFrom = "dazao";
    }
    std::shared_ptr<const EquipVO> equip;
    void dataSource(const std::shared_ptr<const EquipVO>& piece) {
        equip = piece;
        itemBox.data(equip);
        nameLabel.text(equip->name);
        followTishi(*this, width() - 40, 5, [this] { return DaZaoDatas::canRefine(*equip); });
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
    Equip selectedPiece;  // null if the player wears none that can be refined

    DaZaoView() {
        currentBox.itemFrom = nextBox.itemFrom = "dazao";
        equipmentList.selectHandler(then(&DaZaoView::select));
        click(refineButton, [this] {
            if (selectedPiece && !nextOf(*selectedPiece).isNull())
                SendEvent(Events::s_regeq, *selectedPiece, selectedPiece);
        });
        addEvent(Events::eqdata_update, [this] { fill(); });
        // A piece has been refined. Then the first piece that can be refined is selected, unless the player has
        // selected one himself.
        addEvent(Events::dazao_equipvoupdata, [this] {
            constexpr int untilBagIsUpdated = 200;  // milliseconds; the server updates the bag after its answer
            fill();
            doOnce(untilBagIsUpdated, [this] {
                if (!equipmentList.isTapped()) Taps::moveOn(equipmentList, DaZaoDatas::getSeleInde());
            });
        });
        server_.reply(refineItem, *this, [this](int32_t, const Asked<OwnSlot>& slot) {
            if (selectedPiece && selectedPiece->id == slot->told)
                UIeffadd::playOnceEff(UIeffadd::SHENGJI, *this, 823, 185);
        });
    }
    // The row of the next level. Null at the highest one.
    static const Value& nextOf(const EquipVO& equip) { return DaZaoDatas::levelsOf(equip)[equip.reglvl]; }

    void startOver() override { equipmentList.selectedIndex(-1); }
    void dataSource(const Value&) override { fill(); }
    // Fills the list and keeps the selected piece. If the player doesn't wear it any more, the first piece that he can
    // refine is selected.
    void fill() {
        equipmentList.array<DaZaoListItem>(DaZaoDatas::getListItem());
        showIf(!equipmentList.length(), nothingWornLabel);
        equipmentList.keep(DaZaoDatas::getSeleInde());
    }
    void select() {
        const Equip* equip = equipmentList.selectedItem<Equip>();
        selectedPiece = equip ? *equip : nullptr;
        showSelected();
    }

    // Null empties the slot and its label.
    static void put(Basebox& slot, Label& label, const std::shared_ptr<const PropsVO>& item) {
        slot.data(item);
        label.text(item ? item->name : "");
    }
    // Shows the selected piece, the material, and the piece as it will be at the next level.
    void showSelected() {
        const Value none, &nextLevel = selectedPiece ? nextOf(*selectedPiece) : none;
        put(currentBox, currentLabel, selectedPiece);
        showIf(selectedPiece && nextLevel.isNull(), highestLevelLabel);
        showIf(!nextLevel.isNull(), refineButton, materialLabel);
        if (nextLevel.isNull()) {
            put(materialBox, materialCaption, nullptr);
            put(nextBox, nextLabel, nullptr);
            return;
        }
        auto refined = std::make_shared<EquipVO>(selectedPiece->cid);
        refined->reglvl = selectedPiece->reglvl + 1;
        put(nextBox, nextLabel, refined);

        int32_t material = nextLevel.i("sub_item");
        put(materialBox, materialCaption, std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(material)));
        int64_t held = session<ItemDataManager>().getItemDaZaoCid(material);
        bool hasEnough = showShare(materialLabel, held, nextLevel.i("sub_num"));
        refineButton.disabled(!hasEnough);
        ObjFilterUtil::showEffect(refineButton, hasEnough);
    }
};

const Controller<CraftingControl> crafting;
const Registered<DaZaoView> daZaoView;
const OfferRow<DaZaoListItem> refinableRow;

}  // namespace
