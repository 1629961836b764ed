#pragma once
#include "net/BaseControl.h"
#include "world/entities/LeftOut.h"

#include <map>

class Thing;
struct ThingData;

// Picks up items from the ground. It knows which items the player may take and which ones he wants by his assist
// settings.
class ThingPickControl : public BaseControl {
public:
    ThingPickControl();

    // Whether the player may take the item: it belongs to him, to his team or to nobody, or its time for the owner is
    // over.
    static bool canPick(const ThingData& item);
    // The item that the player should pick up next: one that he may take and wants, within ten cells. Equipment comes
    // first and money last. Null if there is none.
    Thing* getPickdata() const;
    // Whether there are items that the player may take and wants. Items for which his bag is too full count as well.
    bool leavesLoot() const;
    // Leaves the item out for a minute, because no way leads there or the server has refused it.
    void giveUp(int64_t item) { pickedarr_.add(item, LeftOut::Minute); }
    // Picks up the item on which the player stands, or tells him why he may not take it.
    void pick(const ThingData& item);
    // Asks the server for the item. Returns false, and does nothing, if the last request was only a moment ago.
    bool ask(int64_t item);
    // Forgets which items were given up or refused, so that the player tries to pick them up again.
    void tryAll() {
        pickedarr_.clear();
        askedAt_.clear();
    }
    // Forgets that this item was given up or refused, so that the player tries to pick it up again. Scripts call this
    // function.
    void deletePick(int64_t item) {
        pickedarr_.erase(item);
        askedAt_.erase(item);
    }

    // Whether the player's character picks up this kind of item automatically. `cid` is the id of its row.
    static bool canPickType(int32_t cid);

private:
    std::vector<Thing*> inReach() const;
    void tellFull();

    LeftOut pickedarr_;                  // the items that he has asked for or given up
    std::map<int64_t, double> askedAt_;  // when he has asked for each item, in milliseconds of CacheTimer::GetTimer()
    double toldFull_ = 0;                // when he was last told that his bag is full; 0 for never
};
