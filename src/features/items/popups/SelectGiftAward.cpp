#include "features/items/bag/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "huodejiangliUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"

namespace {

// Shows what is in a gift before it is opened. The tag is the gift.
struct SelectGiftAward : huodejiangliUI {
    BaseBoxpanel& row = add<BaseBoxpanel>(5, 1, SlotLook{.offx = 3});
    std::shared_ptr<const DragVO> gift;

    SelectGiftAward() {
        closeOther = false;
        row.y(107), row.targetObj(0, width());
        click(btn_one, [this] {
            close();
            if (gift) SendEvent(Events::s_useitem, *gift, 1);
        });
    }
    void show() override {
        if (auto* given = std::any_cast<std::shared_ptr<const DragVO>>(&tag)) gift = *given;
        const Value& award = table("gamegift")[gift ? gift->cid : 0]["award"][0];
        setAwaditem(row, award["award_item"], award["award_num"]);
        huodejiangliUI::show();
    }
};

const Registered<SelectGiftAward> selectGiftAward("SelectGiftAward");
const OfferMember fills("fillData", [](SelectGiftAward& view, Value, std::shared_ptr<const DragVO> gift) {
    view.tag = std::move(gift);
});

}  // namespace
