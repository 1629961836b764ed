// Sets that are worn whole: what they add, and the notice when one has just become so.
#include "Bag.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"

namespace sets {

using namespace demo;

// The sets found whole at the last change of equipment, kept so that the next change can tell
// which ones are new.
struct Sets {
    static constexpr const char* saved = "sets";
    std::vector<int32_t> worn;  // rows of the table "suit"
};

// Counts the listed items that are worn in their own part. More than "num" also passes: with five
// listed and "num" 3, any three suffice.
bool isWhole(const Bag& bag, const Value& set) {
    auto isWorn = [&](const Value& cid) {
        const ItemRecord* worn = bag.worn(table("item")[cid.i()].i("part"));
        return worn && worn->cid == cid.i();
    };
    return std::ranges::count_if(set["name"].items(), isWorn) >= set.i("num");
}

const OnWear changed([](Role& role) {
    constexpr int32_t divine = 1;
    // Empties the list for rebuilding, so a set that was broken is announced again once it is
    // whole again.
    Sets before = std::exchange(role.get<Sets>(), {});
    for (const Value::Field& row : table("suit").fields()) {
        if (!isWhole(role.get<Bag>(), row.value[0])) continue;
        role.get<Sets>().worn.push_back(row.key.i());
        if (!std::ranges::count(before.worn, row.key.i())) role.send(800310, divine, row.key.i());
    }
});

const OnProperty property([](Role& role) {
    std::vector<double> sum(34);
    for (const Value::Field& row : table("suit").fields()) {
        const Value& set = row.value[0];
        // Checks the bag itself instead of `Sets::worn`, so the sum doesn't depend on `changed`
        // having run first.
        if (!isWhole(role.get<Bag>(), set)) continue;
        addTo(sum, set["property"]);
        addSkills(sum, set["skill_id"], set["skill_lvl"]);
    }
    return Value(std::vector<Value>(sum.begin(), sum.end()));
});

}  // namespace sets
