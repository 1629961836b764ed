#include "screens/widgets/BaseItempanel.h"

#include "base/lists.h"
#include "screens/widgets/Itembox.h"

BaseItempanel::BaseItempanel(const std::string& itemFrom, int row, int col, SlotLook look)
    : BaseBoxpanel(row, col, std::move(look), [](const SlotLook& look) -> std::shared_ptr<Basebox> {
          auto slot = make<Itembox>(look.skin);
          slot->canDrag = true;
          return slot;
      }) {
    for (Basebox* slot : getitemArr()) slot->itemFrom = itemFrom;
    frame_.skin("png.comp.gezi_cloose_1");
    frame_.mouseEnabled = false;
    frame_.visible(false);
}

void BaseItempanel::tapped(Basebox& slot) {
    constexpr std::string_view choosing[] = {"beibao", "hcangku", "jiaoyi"};
    if (isSelse && slot.data() && has(choosing, slot.itemFrom)) {
        clearSelected();
        slot.selected(true);
        frame_.setPosition(slot.x(), slot.y());
        frame_.setSize(slot.width(), slot.height());
        frame_.visible(true);
        add(frame_.self());  // above all slots
    }
    BaseBoxpanel::tapped(slot);
}

void BaseItempanel::clearSelected() {
    for (Basebox* slot : getitemArr()) slot->selected(false);
    frame_.visible(false);
}

void BaseItempanel::isShowJianTou(bool on) {
    for (Basebox* slot : getitemArr()) static_cast<Itembox*>(slot)->isShowJianTou = on;
}
