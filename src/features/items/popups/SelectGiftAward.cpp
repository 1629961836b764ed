#include "features/items/bag/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "huodejiangliUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"

namespace {

// The window that shows the content of a gift before the player opens it. The code that opens
// the window passes the gift in `tag`.
struct SelectGiftAward : huodejiangliUI {
    BaseBoxpanel& contents = add<BaseBoxpanel>(5, 1, SlotLook{.offx = 3});
    std::shared_ptr<const DragVO> gift;

    SelectGiftAward() {
        closeOther = false;
        contents.y(107);
        contents.targetObj(0, width());
        contents.setData({});
        click(openButton, [this] {
            close();
            if (gift) SendEvent(Events::s_useitem, *gift, 1);
        });
    }
    // Shows the items of `award`, and remembers the gift for the button that opens it.
    void fillData(const Value& award, std::shared_ptr<const DragVO> shown) {
        gift = std::move(shown);
        setAwaditem(contents, award["award_item"], award["award_num"]);
    }
    void show() override {
        if (auto* given = std::any_cast<std::shared_ptr<const DragVO>>(&tag))
            fillData(table("gamegift")[(*given)->cid]["award"][0], *given);
        tag.reset();
        huodejiangliUI::show();
    }
};

const Registered<SelectGiftAward> selectGiftAward("SelectGiftAward");
const Offer<&SelectGiftAward::fillData> fills;

}  // namespace
