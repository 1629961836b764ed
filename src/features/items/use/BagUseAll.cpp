#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/UserData.h"
#include "screens/widgets/ListItemPanel.h"
#include "yijianshiyongUI.h"

namespace {

// Everything of the bag that one simply uses up, at once.
struct BagUseAll : yijianshiyongUI {
    ListItemPanel& panel = item_bg.add<ListItemPanel>(
        "baguse", ListItemPanel::Look{.row = 7, .col = 3, .offx = 6, .offy = 4, .listY = 3.3});

    BagUseAll() {
        click(but_goumai, &BagUseAll::useAll);
        redrawOn(Events::eqdata_update, &BagUseAll::fill);
    }
    void popup(double alpha) override {
        fill();
        yijianshiyongUI::popup(alpha);
    }
    void fill() {
        std::vector<Hooks::Item> all;
        const auto& store = session<ItemDataManager>();
        for (const auto& item : store.itemarr())
            if (item && table("item")[item->cid].b("item_yijianshiyong") && hasReached(item->uselvl) &&
                !store.isGrey(item->id) && session<ItemUses>().ofUse(*item))
                all.push_back(item);
        // What is in a gift needs room, and the rest makes some.
        std::ranges::stable_partition(all, [](const auto& item) { return table("gamegift")[item->cid].isNull(); });
        panel.setData(all);
    }
    void useAll() {
        std::vector<int32_t> slots;
        std::map<int32_t, int64_t> left;  // of use, when the piles before are used up
        for (const ListItem& cell : panel.getDataArr()) {
            auto* item = dynamic_cast<const PropsVO*>(cell.data.get());
            if (!item) continue;
            int64_t& rest = left.try_emplace(item->cid, session<ItemUses>().ofUse(*item)).first->second;
            auto count = static_cast<int32_t>(std::min<int64_t>(item->counts, rest));
            rest -= count;
            if (count) slots.insert(slots.end(), {item->id, count});
        }
        if (slots.empty()) AlertCode(215209);
        else SendEvent(Events::usebagall, slots);
        close();
    }
};

const Registered<BagUseAll> bagUseAll;

}  // namespace
