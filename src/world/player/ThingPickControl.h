#pragma once
#include "net/BaseControl.h"
#include "world/entities/LeftOut.h"

#include <map>

class Thing;
struct ThingData;

// Picking up what lies on the ground: what the player may take, what he wants, and asking for it.
class ThingPickControl : public BaseControl {
public:
    ThingPickControl();

    // His own, his team's, and what nobody owns any more.
    static bool canPick(const ThingData& item);
    // The next thing within ten cells that he may have and wants: equipment first, money last. Nothing when there is
    // none.
    Thing* getPickdata() const;
    // Whether the player would leave something behind that he wants and may have, also when his bag is full.
    bool leavesLoot() const;
    // No way leads there, or the server has refused it: others come first.
    void giveUp(int64_t item) { pickedarr_.add(item, LeftOut::Minute); }
    // He stands on it. Says why when he may not take it.
    void pick(const ThingData& item);
    bool ask(int64_t item);  // false when it was asked for a moment ago
    // Forgets which items were given up or refused, so that the player tries to pick them up again.
    void tryAll() {
        pickedarr_.clear();
        askedAt_.clear();
    }
    // The same for one item; scripts call it.
    void deletePick(int64_t item) {
        pickedarr_.erase(item);
        askedAt_.erase(item);
    }

    // What he wants when he doesn't tap it himself, by its id; his settings say so.
    static bool canPickType(int32_t cid);

private:
    std::vector<Thing*> inReach() const;
    void tellFull();

    LeftOut pickedarr_;                  // asked for already
    std::map<int64_t, double> askedAt_;  // and when: what lies below him is asked for again and again
    double toldFull_ = 0;
};
