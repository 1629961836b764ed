#pragma once
#include "gamedata/ItemDataManager.h"
#include "screens/widgets/TabPane.h"
#include "zhuling_beibaoUI.h"

// The infused stones in the bag: all of them, or those of one quality.
class ZhuLingList : public zhuling_beibaoUI {
public:
    using Items = ItemDataManager::Items;
    ZhuLingList();

    void begin();    // for something else
    void refresh();  // the same with what lies in the bag now
    // Hears each stone that is tapped.
    void chooseHandler(Callback handler) { choose_ = std::move(handler); }
    // One is always chosen: the first one, until the player takes another. The handler hears nothing when there is
    // none.
    bool picksFirst = false;
    // These are ticked.
    void tick(const Items& chosen);

private:
    TabPane& tabs_ = add<TabPane>(then(&ZhuLingList::begin), false);
    Callback choose_;
};

// What the work on stones costs: `zhuling` has a row for each quality.
struct ZhuLingCost {
    static const Value& rowOf(int32_t quality);
    static void tellOfLack();
};
