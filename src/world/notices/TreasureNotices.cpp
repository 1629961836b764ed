#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "world/events.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/player/Player.h"

namespace {

// Receives the messages about treasure chests and treasure hunts.
struct TreasureNotices : BaseControl {
    TreasureNotices() {
        hearChests();
        reply(Events::REQ_DABAO_INFO, [](int32_t) {});
        reply(Events::S_TransToSevenFloor,
              [](const std::vector<int32_t>& tasks) { SendEvent(Events::mofengtask, tasks); });
        // The player has claimed the treasure hunts that come with his VIP level.
        reply(Events::S_receiveBenyuan, [](int32_t state) {
            myself().tanbaoState = state;
            SendEvent(Events::UPDATE_TANBAOLING_RECEIVE_STATE);
            SendEvent(Events::s_vipdata);
        });
    }
    void start() override { con.Send(Events::s_tabaojifen); }

    // The chests that several players open together (修罗宝箱): the prize, what the player has won today, and when and
    // where the next chest appears. The windows that show these values listen to the events.
    void hearChests() {
        addEvent(Events::OPENXIULUOCHEST,
                 [this](std::optional<int32_t> kind) { con.Send(openXiuluo, kind.value_or(0)); });
        reply(openXiuluo,
              [](const ChestPrize& prize) { SendEvent(Events::GETCHESTITEM, prize.opens, prize.item, prize.count); });
        addEvent(Events::REQ_OPEN_TIEM, [this](std::optional<int32_t> kind) { con.Send(askXiuluo, kind.value_or(0)); });
        reply(askXiuluo, [](const std::vector<int32_t>& prizes) {
            auto opened = static_cast<int32_t>(prizes.size());
            SendEvent(Events::UPDATE_OPEN_TIME, opened, prizes);
        });
        // The next chest comes in so many seconds. Three windows have an event of their own for that.
        reply(returnTimeChanged, [](int32_t seconds) {
            SendEvent(Events::XIULUOBAOZANG_UPDATE, seconds);
            SendEvent(Events::XIULUOBAOZANG_UPDATE2, seconds);
            SendEvent(Events::XIULUOBAOZANG_UPDATE3, seconds);
        });
        reply(chestAppeared, [](int32_t x, int32_t y) { SendEvent(Events::baoxiangpos, x, y); });
        addEvent(Events::baoxiangpos, [this](int32_t x, int32_t y) { chest = {x, y}; });
    }

    Cell chest;  // the cell of the last chest that has appeared in the scene
};

const Controller<TreasureNotices> treasureNotices;
const OfferProperty chestOnMap("baoxiangpos", [](Player&) { return session<TreasureNotices>().chest; });

}  // namespace
