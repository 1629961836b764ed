#include "features/items/bag/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoreUtil.h"
#include "huodejiangliUI.h"
#include "screens/widgets/BaseBoxpanel.h"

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
            if (gift) ifThere(*gift, {Events::s_useitem, gift->id, 1})();
        });
    }
    void show() override {
        if (auto* given = std::any_cast<std::shared_ptr<const DragVO>>(&tag)) gift = *given;
        if (gift) fillData(table("gamegift")[gift->cid]["award"][0]);
        huodejiangliUI::show();
    }
    void fillData(const Value& award) {
        std::vector<std::shared_ptr<const DragVO>> all;
        for (size_t i = 0; i < award["item"].size(); ++i) {
            auto item = MoreUtil::getVobycid(award["item"].items()[i].i());
            auto* props = dynamic_cast<PropsVO*>(item.get());
            if (!item || (props && ItemUtil::isEqupetJop(*props))) continue;
            item->counts = award["num"][static_cast<int64_t>(i)].i(1);
            all.push_back(item);
        }
        row.setData(all);
    }
};

const Registered<SelectGiftAward> selectGiftAward("SelectGiftAward");

}  // namespace
