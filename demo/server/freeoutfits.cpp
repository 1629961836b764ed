// Free outfits (免费时装): the player gets the pieces of an outfit one after the other, for reaching levels and killing
// monsters.
#include "Bag.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Operations.h"
#include "screens/texts.h"

namespace freeoutfits {

using namespace demo;

constexpr int32_t id = XinHuoDongGanS::MianFeiShiZhuangId;

struct FreeOutfit {
    static constexpr const char* saved = "freeoutfit";
    int32_t taken = 0;  // how many pieces the player has claimed
};

// Which of the two conditions for a piece are fulfilled. The client expects the sum of these numbers.
enum Conditions : int32_t { LevelReached = 1, EnoughKills = 2, Both = 3 };
int32_t fulfilledConditions(Role& role, const Value& row) {
    int32_t fulfilled = 0;
    if (role.record.lvl >= row.i("get_condition1")) fulfilled += LevelReached;
    if (role.get<Effort>().kills >= row.i("get_condition1_num")) fulfilled += EnoughKills;
    return fulfilled;
}

// Returns the state of all pieces. The player claims them in their order, each when both of its conditions are
// fulfilled.
XinHuoDong stateOf(Role& role) {
    XinHuoDong activity{id, {}, {}};
    int32_t claimedPieces = role.get<FreeOutfit>().taken, piece = 0;
    for (const Value& row : table("other_activity")[id].items()) {
        int32_t fulfilled = fulfilledConditions(role, row);
        int32_t state = XinHuoDong::NotYet;
        if (piece < claimedPieces) state = XinHuoDong::Taken;
        if (piece == claimedPieces && fulfilled == Both) state = XinHuoDong::Claimable;
        // The client marks the fulfilled conditions of each piece.
        if (fulfilled) activity.anum.push_back({piece, fulfilled});
        activity.state.push_back({piece, state});
        ++piece;
    }
    return activity;
}

// Gives the player the piece, and stores that he has claimed one more.
const OnActivity outfit(id, stateOf, [](Role& role, int32_t piece) {
    if (stateOf(role).stateOf(piece) != XinHuoDong::Claimable) throw Refused{Texts::conditionsNotMet};
    Award award = awardFor(role, table("other_activity")[id][piece]);
    role.get<Bag>().claim(role.get<FreeOutfit>().taken, piece + 1, award.items, award.counts);
});

}  // namespace freeoutfits
