/*
 * Works out which set bonus a list of levels earns. The tables differ in shape, so rowsOf() and
 * stepOf() turn their rows into uniform steps, which steps() sorts by level. levelsOf() gathers
 * levels from worn pieces, counted() measures them against a step, and reached() and property()
 * walk the same steps for the level or the attributes of the last one fulfilled. Nothing is kept
 * between calls: the steps are built anew each time.
 */
#include "gamedata/LevelSuits.h"

#include "base/lists.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Strength.h"

#include <numeric>

namespace {

constexpr int32_t starParts[] = {15, 17, 18, 16, 12};

// Returns a copy of the attributes `property` to which the `rates` are added. The tables have them in columns of their
// own. Each rate comes with its index in the list of attributes (see Strength::Place).
Value withRates(const Value& property, std::initializer_list<std::pair<size_t, Value>> rates) {
    std::vector<Value> attributes(property.items().begin(), property.items().end());
    for (const auto& [place, rate] : rates) {
        if (!rate.truthy()) continue;
        // The list only grows: with 3 attributes and place 5 it gets 6 entries, of which 3 and 4
        // stay empty. Without max(), a place inside the list would cut off the attributes behind
        // it.
        attributes.resize(std::max(attributes.size(), place + 1));
        attributes[place] = rate;
    }
    return attributes;
}

// Returns the step in a row of the table for ordinary and divine equipment and equipment of honour.
LevelSuits::Step ordinaryStep(int32_t level, const Value& row) {
    Value property = withRates(row["property"],
                               {{Strength::MoreLife, row["blood_rate"]}, {Strength::MoreForce, row["neigong_rate"]}});
    // `row` points into the table and is no copy, so the step relies on that table staying loaded.
    return {.level = level, .needed = row.i("count"), .name = row.s("name"), .property = property, .row = &row};
}

// Returns the step in a row of a table. Each kind has its own table, with other columns.
LevelSuits::Step stepOf(LevelSuits::Kind kind, int32_t level, const Value& row) {
    switch (kind) {
        case LevelSuits::Stones:
            return {.level = level,
                    .needed = row.i("num"),
                    .name = language(21460, level),
                    .property = row["property"],
                    .row = &row};
        case LevelSuits::Enhanced:
            return {.level = level,
                    .needed = row.i("count"),
                    .name = language(10061, level),
                    .property = row["property"],
                    .row = &row};
        case LevelSuits::Stars:
            return {.level = level,
                    .needed = row.i("num"),
                    .name = language(1028011, level),
                    .property = withRates({}, {{Strength::LessDamage, row["sub_damage"]}}),
                    .row = &row};
        case LevelSuits::Awakened:
            // The key is a sum of levels here, so it is also the number that counted() must reach:
            // for 30, the levels 10, 8 and 12 are enough.
            return {.level = level, .needed = level, .name = row.s("name"), .property = row["property"], .row = &row};
        default: return ordinaryStep(level, row);
    }
}

const Value& rowsOf(LevelSuits::Kind kind) {
    switch (kind) {
        case LevelSuits::Stones: return table("xinshi")["shuxing"];
        case LevelSuits::Enhanced: return table("equiplvl_suit");
        case LevelSuits::Stars: return table("shenlu_ex");
        case LevelSuits::Awakened: return table("qiling")["taozhuang"];
        default: return table("level_suit");
    }
}

}  // namespace

bool LevelSuits::counts(Kind kind, int32_t part) {
    switch (kind) {
        case Worn: return part <= 11 && part != 10;
        case Divine: return part >= 20 && part <= 30 && part != EqConst::HUDUN;
        case Honour: return EqConst::isrongyao(part);
        case Stars: return has(starParts, part);
        // For the remaining kinds levelsOf() therefore returns an empty list, and their levels
        // have to come from elsewhere.
        default: return false;
    }
}

std::vector<LevelSuits::Step> LevelSuits::steps(Kind kind) {
    std::vector<Step> steps;
    for (const Value::Field& level : rowsOf(kind).fields()) {
        if (kind == Stones) {  // this table has several steps for each level
            for (const Value& row : level.value.items()) steps.push_back(stepOf(kind, level.key.i(), row));
            continue;
        }
        bool sharesTable = kind <= Honour;  // the first three kinds are in one table
        // The number of the kind is compared with the column, so renumbering the enum would pick
        // the wrong rows.
        bool isOtherKind = sharesTable && level.value.i("type") != kind;
        if (!isOtherKind) steps.push_back(stepOf(kind, level.key.i(), level.value));
    }
    // reached() and property() keep the last step that is fulfilled, which is the highest only in
    // ascending order.
    sortBy(steps, [](const Step& step) { return step.level; });
    return steps;
}

std::vector<int32_t> LevelSuits::levelsOf(Kind kind, const std::vector<std::shared_ptr<EquipVO>>& worn) {
    std::vector<int32_t> levels;
    for (const auto& piece : worn)
        if (piece && counts(kind, piece->part))
            levels.push_back(kind == Stars ? piece->jielvl : table("item")[piece->cid].i("suit_lvl"));
    return levels;
}

int32_t LevelSuits::counted(Kind kind, const Step& step, const std::vector<int32_t>& levels) {
    if (kind == Awakened) return std::accumulate(levels.begin(), levels.end(), 0);
    // A higher piece also counts for lower steps: of the levels 3, 5 and 5, three count for step 3
    // and two for step 5.
    return static_cast<int32_t>(std::ranges::count_if(levels, [&](int32_t level) { return level >= step.level; }));
}

int32_t LevelSuits::reached(Kind kind, const std::vector<int32_t>& levels) {
    int32_t best = 0;
    // Doesn't stop at a step that isn't fulfilled, since a higher one may need fewer pieces.
    for (const Step& step : steps(kind))
        if (counted(kind, step, levels) >= step.needed) best = step.level;
    return best;
}

// Bonuses of several steps aren't added up: each fulfilled step replaces the one before. The
// result is a null Value if there is none.
Value LevelSuits::property(Kind kind, const std::vector<int32_t>& levels) {
    Value reached;
    for (const Step& step : steps(kind))
        if (counted(kind, step, levels) >= step.needed) reached = step.property;
    return reached;
}
