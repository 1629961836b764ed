#include "gamedata/Definitions.h"
#include "gamedata/Offers.h"
#include "meiritehui_listUI.h"
#include "meiritehuilibaoUI.h"
#include "meiritehuiUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/ActivityTime.h"
#include "screens/texts.h"
#include "screens/widgets/TapAway.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "velm/OfferRow.h"

namespace {

// The parts of the text that a pack has in its row: its name, and the skin of its chest.
enum PartOfText { PackName, Chest };

// A small window with the contents of a pack.
struct XinMeiRitehuiTips : TapAway<meiritehuilibaoUI> {
    void setdata(const ShownRow& pack) {
        nameLabel.text(pack.part(PackName));
        const Value &items = pack.data["award_items"], &counts = pack.data["award_num"];
        std::string lines;
        for (int i = 0; i < static_cast<int>(items.size()); ++i)
            lines += table("item")[items[i].i()].s("name") + " * " + counts[i].s() + "<br/>";
        contentsLabel.text(lines);
        show();
    }
};

// A row in the list of packs. A tap on the chest shows what is in the pack.
class XintehuiListItem : public meiritehui_listUI {
public:
    XintehuiListItem() {
        click(buyButton, &XintehuiListItem::buy);
        click(chestImage, [this] { session<XinMeiRitehuiTips>().setdata(pack_); });
    }
    void dataSource(const ShownRow& pack) {
        pack_ = pack;
        nameLabel.text(pack.part(PackName));
        chestImage.skin("png.fuli_baoxiang." + pack.part(Chest));
        leftLabel.text(std::to_string(pack.left()));
        showIf(!pack.left(), soldOutImage);
        priceLabel.text(price() ? std::to_string(price()) : language(Texts::freeOfCharge));
        showIf(price() > 0, moneyIcon);
        moneyIcon.index(std::max(0, currency() - 1));
        showIf(pack.left() > 0, buyButton);
        buyButton.label(price() ? "购买" : language(Texts::claim));
        buyButton.disabled(!pack.isDue());
        ObjFilterUtil::showEffect(buyButton, pack.isDue() && pack.left());
    }

private:
    int32_t currency() const { return pack_.data["consume_item"][0].i(); }
    int32_t price() const { return currency() ? pack_.data["consume_num"][0].i() : 0; }
    void buy() {
        if (price()) MyAlert({askToBuyPack, pack_, Price(currency(), price())});
        else pack_.claim();
    }
    static Asking askToBuyPack(const ShownRow& pack, const Price& price) {
        return pack.asking("确定花费{0}购买" + pack.part(PackName) + "吗？", price);
    }

    ShownRow pack_;
};

// The page of an activity with daily offers (每日特惠): packs that the player can buy or take again each day.
struct XinTehuiLibaoView : meiritehuiUI, ActivityRowsPanel {
    void redraw() override {
        descriptionLabel.text(info().s("activity_desc"));
        timeLabel.text(activityTime(hid_));
        std::vector<ShownRow> packs = rows(Offers::getMeiridatas());
        auto firstDue = std::ranges::find_if(packs, &ShownRow::isDue);
        int index = firstDue == packs.end() ? 0 : static_cast<int>(firstDue - packs.begin());
        packList.array<XintehuiListItem>(std::move(packs));
        packList.scrollTo(index);
    }
};

const ActivityKind<XinTehuiLibaoView> xinTehuiLibaoView(47);
const OfferRow<XintehuiListItem, ShownRow> packRow;
const OfferAs showsPack("XinMeiRitehuiTips.setdata",
                        [](const Value& row) { session<XinMeiRitehuiTips>().setdata({row}); });

}  // namespace
