#include "screens/widgets/BaseItempanel.h"

#include "screens/widgets/Itembox.h"

BaseItempanel::BaseItempanel(const std::string& itemFrom, int row, int col, SlotLook look)
    : BaseBoxpanel(row, col, std::move(look), [](const SlotLook& look) -> std::shared_ptr<Basebox> {
          auto slot = make<Itembox>(look.skin);
          slot->canDrag = true;
          return slot;
      }) {
    for (Basebox* slot : getitemArr()) slot->itemFrom = itemFrom;
}
