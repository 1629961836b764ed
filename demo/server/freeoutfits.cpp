#include "Bag.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Operations.h"

namespace freeoutfits {

using namespace demo;

constexpr int32_t id = XinHuoDongGanS::MianFeiShiZhuangId, notYet = -2222;
constexpr int32_t bothDone = 3;

struct FreeOutfit {
    static constexpr const char* saved = "freeoutfit";
    int32_t taken = 0;  // pieces, one after the other
};

int32_t doneOf(Role& role, const Value& row) {
    bool isGrown = role.record.lvl >= row.i("get_condition1");
    bool hasFought = role.get<Effort>().kills >= row.i("get_condition1_num");
    return isGrown + 2 * hasFought;
}

XinHuoDong stateOf(Role& role) {
    XinHuoDong shown{id, {}, {}};
    int32_t taken = role.get<FreeOutfit>().taken, piece = 0;
    for (const Value& row : table("other_activity")[id].items()) {
        int32_t done = doneOf(role, row);
        bool isDue = piece == taken && done == bothDone;
        if (done) shown.anum.push_back({piece, done});
        shown.state.push_back({piece, piece < taken ? XinHuoDong::Taken
                                      : isDue       ? XinHuoDong::Claimable
                                                    : XinHuoDong::NotYet});
        ++piece;
    }
    return shown;
}

const OnActivity outfit(id, stateOf, [](Role& role, int32_t piece) {
    if (stateOf(role).stateOf(piece) != XinHuoDong::Claimable) throw Refused{notYet};
    Award award = awardFor(role, table("other_activity")[id][piece]);
    role.get<Bag>().claim(role.get<FreeOutfit>().taken, piece + 1, award.items, award.counts);
});

}  // namespace freeoutfits
