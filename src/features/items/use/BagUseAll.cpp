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

// The window that lists all items in the bag which the player can simply use up, and uses them all at once.
struct BagUseAll : yijianshiyongUI {
    ListItemPanel& panel = gridBox.add<ListItemPanel>(
        "baguse", ListItemPanel::Look{.row = 7, .col = 3, .offx = 6, .offy = 4, .listY = 3.3});

    BagUseAll() {
        click(useAllButton, &BagUseAll::useAll);
        redrawOn(Events::eqdata_update, &BagUseAll::fill);
    }
    void popup(double alpha) override {
        fill();
        yijianshiyongUI::popup(alpha);
    }
    void fill() {
        std::vector<Hooks::Item> items;
        for (const auto& item : session<ItemDataManager>().itemarr())
            if (item && isListed(*item)) items.push_back(item);
        // Gifts come last: their content needs free slots, which the other items leave.
        std::ranges::stable_partition(items, [](const auto& item) { return table("gamegift")[item->cid].isNull(); });
        panel.setData(items);
    }
    // Whether the player can use the item now, and needn't choose anything for that.
    static bool isListed(const PropsVO& item) {
        bool isSimple = table("item")[item.cid].b("item_yijianshiyong");
        if (!isSimple || !hasReached(item.uselvl)) return false;
        return !session<ItemDataManager>().isGrey(item.id) && session<ItemUses>().ofUse(item);
    }
    // Uses all listed items, but not more of a kind than help the player.
    void useAll() {
        constexpr int32_t nothingToUse = 215209;
        std::vector<int32_t> slotsAndCounts;
        // For each kind: how many items would still help the player, without those that are already in the list.
        std::map<int32_t, int64_t> usableCounts;
        for (const ListItem& cell : panel.getDataArr()) {
            auto* item = dynamic_cast<const PropsVO*>(cell.data.get());
            if (!item) continue;
            auto entry = usableCounts.try_emplace(item->cid, session<ItemUses>().ofUse(*item)).first;
            int64_t& usable = entry->second;
            auto count = static_cast<int32_t>(std::min<int64_t>(item->counts, usable));
            usable -= count;
            if (count) slotsAndCounts.insert(slotsAndCounts.end(), {item->id, count});
        }
        if (slotsAndCounts.empty()) AlertCode(nothingToUse);
        else SendEvent(Events::usebagall, slotsAndCounts);
        close();
    }
};

const Registered<BagUseAll> bagUseAll;

}  // namespace
