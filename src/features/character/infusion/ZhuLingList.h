#pragma once
#include "gamedata/ItemDataManager.h"
#include "screens/widgets/TabPane.h"
#include "zhuling_beibaoUI.h"

// The infused stones in the bag: all of them, or those of one quality.
class ZhuLingList : public zhuling_beibaoUI {
public:
    using Items = ItemDataManager::Items;
    ZhuLingList();

    void begin();    // shows the list with no stone selected
    void refresh();  // reads the stones from the bag again and keeps the selection
    // `handler` is called with each stone that the player taps.
    void chooseHandler(Callback handler) { choose_ = std::move(handler); }
    // Selects the first stone until the player selects another one. If the list is empty, the handler is called with
    // null.
    bool picksFirst = false;
    // Puts a tick on the stones in `chosen`, and removes it from all others.
    void tick(const Items& chosen);

private:
    TabPane& tabs_ = add<TabPane>(then(&ZhuLingList::begin), false);
    Callback choose_;
};

// The prices for inlaying, removing, merging and transferring stones.
struct ZhuLingCost {
    // The row of the table "zhuling" for a quality. Qualities below the lowest one get its row.
    static const Value& rowOf(int32_t quality);
    // Tells the player that he has too little material, and where he can get more.
    static void tellOfLack();
};
