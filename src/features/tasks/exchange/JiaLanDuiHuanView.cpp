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

// An exchange that an NPC offers: he takes the item `item1` and gives the item `item2` for it. Scripts use the names of
// the fields.
struct Exchange {
    int32_t npcid = 0, item1 = 0, num1 = 0;
    int32_t item2 = 0, num2 = 0;
};

const Refusal exchanges(ByCode, {exchangeWithNpc});

void exchange(int32_t npc, int32_t item);

struct DuihuanItem : npc_jialanduihuan_listUI {
    Exchange row{};

    DuihuanItem() {
        givenSlot.itemFrom = "duihuan";
        wantedSlot.itemFrom = "duihuan";
        click(exchangeButton, [this] { exchange(row.npcid, row.item2); });
    }
    void dataSource(const Exchange& shown) {
        row = shown;
        showShare(heldLabel, heldOf(row.item1), row.num1);
        givenSlot.data(MoreUtil::getVobycid(row.item1));
        auto gained = MoreUtil::getVobycid(row.item2);
        if (auto item = std::dynamic_pointer_cast<PropsVO>(gained)) item->counts = row.num2;
        wantedSlot.data(gained);
    }
};

// The page of an NPC with whom the player can exchange items a few times a day.
class JiaLanDuiHuanView : public npc_jialanduihuanUI {
public:
    JiaLanDuiHuanView() {
        // At midnight the server resets the number of exchanges, so the client asks for it again. The 0 means that
        // nothing is exchanged.
        addEvent(Events::zeroclear_event, [this] {
            if (scene()) exchange(npc_, 0);
        });
        redrawOn(Events::eqdata_update, &JiaLanDuiHuanView::redraw);
        server_.reply(exchangeWithNpc, *this, &JiaLanDuiHuanView::answered);
    }
    void dataSource(const Value& npc) override {
        npc_ = npc.i("npcid");
        const Value& row = table("change")[npc_];
        const Value &given = row["sub_item"], &givenCounts = row["sub_num"];
        const Value &wanted = row["item_list"], &wantedCounts = row["item_num"];
        std::vector<Exchange> exchanges;
        for (int i = 0; i < static_cast<int>(wanted.size()); ++i)
            exchanges.push_back({npc_, given[i].i(), givenCounts[i].i(), wanted[i].i(), wantedCounts[i].i()});
        exchangeList.array<DuihuanItem>(std::move(exchanges));
        mostPerDay_ = row.i("day_num");
        exchange(npc_, 0);
    }
    void redraw() { exchangeList.refresh(); }
    // Exchanges something for `item`. With 0 the client only asks how often the player has exchanged today.
    void exchange(int32_t npc, int32_t item) { server_.con.Send(exchangeWithNpc, npc, item); }
    // If the client has only asked (`item` is 0), the answer has today's number of exchanges. After an exchange the
    // client adds one to its own number.
    void answered(const ExchangeCount& count, Asked<int32_t>, Asked<int32_t> item) {
        if (item) *doneToday_ += 1;
        else *doneToday_ = count.done;
        exchangesLeftLabel.fillIn(std::max(mostPerDay_ - *doneToday_, 0));
    }

private:
    int32_t npc_ = 0, mostPerDay_ = 0;
    Today<int32_t> doneToday_;
    BaseControl server_;
};

void exchange(int32_t npc, int32_t item) { session<JiaLanDuiHuanView>().exchange(npc, item); }

const NpcPage<JiaLanDuiHuanView> barterer(422);
const OfferRow<DuihuanItem, Exchange> exchangeRow;

}  // namespace
