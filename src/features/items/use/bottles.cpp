// The bottles that fill up while the player fights.
#include "features/items/bag/events.h"
#include "features/welfare/bottles/events.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/panels/UIopenManager.h"
#include "session/hud/events.h"
#include "world/replication/updates.h"

namespace {

// What search() needs to know about one type of bottle: its prompt, its window and the event for
// going on to another full bottle.
struct Kind {
    ItemUses::Bottle type;
    int32_t prompt;  // on the main screen
    const char* panel;
    EventOf<> next;
};
constexpr Kind kinds[] = {{ItemUses::Experience, 6, "chaojijingyan", Events::s_jingyanqiunext},
                          {ItemUses::Inner, 22, "chaojineigong", Events::s_neigongqiunext},
                          {ItemUses::ZhiShen, 23, "zhishengping", Events::s_zhishengpingnext}};

// Offers the next full one after the bag has changed, and takes the offer back when none is left.
struct BottleControl : Owner {
    BottleControl() {
        addEvent(Events::eqdata_update, [this] { doOnce(100, &BottleControl::search); });
    }
    void search() {
        for (const Kind& kind : kinds) {
            const auto& items = session<ItemDataManager>().itemarr();
            auto full = std::ranges::find_if(items, [&](const auto& item) {
                // A qiu_san of 2 marks a full bottle, as set in `filled`. Full bottles that the
                // player can't use yet, or that wouldn't help him, are passed over.
                return item && item->type == kind.type && item->qiu_san == 2 && hasReached(item->uselvl) &&
                       ItemUses::isOfUse(*item);
            });
            // No usable full bottle of this type is left. The other types are still searched.
            if (full == items.end()) {
                SendEvent(Events::guanzhutishi, kind.prompt);
                UIopenManager::closeDialog(kind.panel);
                continue;
            }
            session<ItemUses>().tellOfFull(*full);
            // Only a window that is already open is moved on; this loop opens none.
            if (UIopenManager::isOpen(kind.panel)) SendEvent(kind.next);
        }
    }
};

const Controller<BottleControl> entered;

const OnFight filled(4, [](PlayerData&, int64_t, int32_t seq, int32_t amount) {
    auto bottle = session<ItemDataManager>().getVobyseq(seq);
    if (!bottle) return;
    // `amount` is the new content, not the increase, so the gain must be taken before exp_qiu is
    // overwritten: from 400 to 650 it is 250.
    int32_t gain = amount - bottle->exp_qiu;
    // Other types get 0 and so no message.
    int32_t text = bottle->type == ItemUses::Experience ? 101223 : bottle->type == ItemUses::Inner ? 109223 : 0;
    if (gain > 0 && text) Prompts::received(language(text, gain));
    bottle->exp_qiu = amount;
    if (bottle->type == ItemUses::Inner) SendEvent(Events::r_wakuangci);
    // With a capacity of 1000, an amount of 0 gives 0, 400 gives 1 and 1000 gives 2.
    bottle->qiu_san = amount <= 0 ? 0 : amount < bottle->item_copper ? 1 : 2;
    session<ItemUses>().tellOfFull(bottle);
    session<ItemDataManager>().announce(bottle);
});

}  // namespace
