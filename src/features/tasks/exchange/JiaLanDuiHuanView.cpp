#include "features/tasks/exchange/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Today.h"
#include "npc_jialanduihuan_listUI.h"
#include "npc_jialanduihuanUI.h"
#include "screens/panels/NpcPage.h"
#include "screens/widgets/Needed.h"
#include "velm/OfferRow.h"

namespace {

struct Exchange {
    int32_t npcid = 0, item1 = 0, num1 = 0;  // what it takes
    int32_t item2 = 0, num2 = 0;
};

const Refusal exchanges(ByCode, {exchangeAtVilla});

void exchange(int32_t npc, int32_t item);

struct DuihuanItem : npc_jialanduihuan_listUI {
    Exchange row{};

    DuihuanItem() {
        var_item.itemFrom = var_item1.itemFrom = "duihuan";
        click(btn_exchange, [this] { exchange(row.npcid, row.item2); });
    }
    void dataSource(const Exchange& shown) {
        row = shown;
        showShare(lab_x1, heldOf(row.item1), row.num1);
        var_item.data(MoreUtil::getVobycid(row.item1));
        auto gained = MoreUtil::getVobycid(row.item2);
        if (auto item = std::dynamic_pointer_cast<PropsVO>(gained)) item->counts = row.num2;
        var_item1.data(gained);
    }
};

// A few times a day one thing can be had for another.
class JiaLanDuiHuanView : public npc_jialanduihuanUI {
public:
    JiaLanDuiHuanView() {
        addEvent(Events::zeroclear_event, [this] {
            if (scene()) exchange(npc_, 0);
        });
        redrawOn(Events::eqdata_update, &JiaLanDuiHuanView::redraw);
        server_.reply(exchangeAtVilla, *this, &JiaLanDuiHuanView::answered);
    }
    void dataSource(const Value& npc) override {
        npc_ = npc.i("npcid");
        const Value& row = table("change")[npc_];
        std::vector<Exchange> all;
        for (int i = 0; i < static_cast<int>(row["item_list"].size()); ++i)
            all.push_back(
                {npc_, row["sub_item"][i].i(), row["sub_num"][i].i(), row["item_list"][i].i(), row["item_num"][i].i()});
        list1.array<DuihuanItem>(std::move(all));
        most_ = row.i("day_num");
        exchange(npc_, 0);
    }
    void redraw() { list1.refresh(); }
    // The same command asks how often the player has exchanged today and, with an item, exchanges.
    void exchange(int32_t npc, int32_t item) { server_.con.Send(exchangeAtVilla, npc, item); }
    void answered(const ExchangeCount& count, Asked<int32_t>, Asked<int32_t> item) {
        *done_ = item ? *done_ + 1 : count.done;
        lab_kq.fillIn(std::max(most_ - *done_, 0));
    }

private:
    int32_t npc_ = 0, most_ = 0;
    Today<int32_t> done_;
    BaseControl server_;
};

void exchange(int32_t npc, int32_t item) { session<JiaLanDuiHuanView>().exchange(npc, item); }

const NpcPage<JiaLanDuiHuanView> barterer(422);
const OfferRow<DuihuanItem, Exchange> exchangeRow;

}  // namespace
