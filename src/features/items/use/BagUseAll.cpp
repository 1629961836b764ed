#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "screens/widgets/ListItemPanel.h"
#include "yijianshiyongUI.h"

namespace {

// Everything of the bag that one simply uses up, at once.
struct BagUseAll : yijianshiyongUI {
    ListItemPanel& panel =
        item_bg.add<ListItemPanel>("baguse", ListItemPanel::Look{.row = 7, .col = 3, .offx = 6, .offy = 4, .listY = 3});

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
                !store.isGrey(item->id))
                all.push_back(item);
        panel.setData(all);
    }
    void useAll() {
        std::vector<SlotCount> slots;
        for (const ListItem& cell : panel.getDataArr())
            if (cell.data) slots.push_back({*cell.data, static_cast<int32_t>(cell.data->counts)});
        if (slots.empty()) AlertCode(215209);
        else SendEvent(Events::usebagall, slots);
        close();
    }
};

const Registered<BagUseAll> bagUseAll;

}  // namespace
