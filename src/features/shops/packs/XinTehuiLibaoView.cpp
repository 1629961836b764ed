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

enum { PackName, Chest };

// What is in a pack.
struct XinMeiRitehuiTips : TapAway<meiritehuilibaoUI> {
    void setdata(const ShownRow& pack) {
        lab_name.text(pack.part(PackName));
        std::string lines;
        int i = 0;
        for (const Value& cid : pack.data["award_items"].items())
            lines += table("item")[cid.i()].s("name") + " * " + pack.data["award_num"][i++].s() + "<br/>";
        lab_text.text(lines);
        show();
    }
};

class XintehuiListItem : public meiritehui_listUI {
public:
    XintehuiListItem() {
        click(but_gm, &XintehuiListItem::buy);
        click(img_bx, [this] { session<XinMeiRitehuiTips>().setdata(pack_); });
    }
    void dataSource(const ShownRow& pack) {
        pack_ = pack;
        lab_ms.text(pack.part(PackName));
        img_bx.skin("png.fuli_baoxiang." + pack.part(Chest));
        lab_cs.text(std::to_string(pack.left()));
        showIf(!pack.left(), img_over);
        showIf(pack.left() > 0, but_gm);
        lab_jg.text(price() ? std::to_string(price()) : language(Texts::freeOfCharge));
        but_gm.label(price() ? "购买" : language(Texts::claim));
        showIf(price() > 0, clip_qianbi);
        clip_qianbi.index(std::max(0, currency() - 1));
        but_gm.disabled(!pack.isDue());
        ObjFilterUtil::showEffect(but_gm, pack.isDue() && pack.left());
    }

private:
    int32_t currency() const { return pack_.data["consume_item"][0].i(); }
    int32_t price() const { return currency() ? pack_.data["consume_num"][0].i() : 0; }
    void buy() {
        if (!price()) return pack_.claim();
        auto buying = [](const ShownRow& pack, const Price& price) {
            return pack.asking("确定花费{0}购买" + pack.part(PackName) + "吗？", price);
        };
        MyAlert({buying, pack_, Price(currency(), price())});
    }

    ShownRow pack_;
};

// Packs that are sold for a few days each, some of them every day anew.
struct XinTehuiLibaoView : meiritehuiUI, ActivityRowsPanel {
    void redraw() override {
        tiaojian.text(info().s("activity_desc"));
        time.text(activityTime(hid_));
        std::vector<ShownRow> packs = rows(Offers::getMeiridatas());
        auto due = std::ranges::find_if(packs, &ShownRow::isDue);
        int first = due == packs.end() ? 0 : static_cast<int>(due - packs.begin());
        list_th.array<XintehuiListItem>(std::move(packs));
        list_th.scrollTo(first);
    }
};

const ActivityKind<XinTehuiLibaoView> xinTehuiLibaoView(47);
const OfferRow<XintehuiListItem, ShownRow> packRow;
const OfferAs showsPack("XinMeiRitehuiTips.setdata",
                        [](const Value& row) { session<XinMeiRitehuiTips>().setdata({row}); });

}  // namespace
