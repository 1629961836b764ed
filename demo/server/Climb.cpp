#include "Climb.h"

#include "Bag.h"

namespace demo {

namespace climb {

constexpr int32_t tooLow = -2101, noFightsLeft = -2102, notCleared = -2103;

}  // namespace climb

int32_t Climb::left() const {
    if (!isThere()) return 0;
    int32_t monstersLeft = 0;
    for (const auto& thing : place_.lock()->things) {
        auto* monster = thing->as<Monster>();
        if (monster && monster->hp > 0) ++monstersLeft;
    }
    return monstersLeft;
}

int32_t Climb::known() const {
    bool isNewFloorUnknown = isThere() && isFirst_;
    return isNewFloorUnknown ? highest - 1 : highest;
}

int32_t& Climb::sweepsToday() {
    if (role.server.updateDay(day)) sweeps = 0;
    return sweeps;
}

void Climb::enter(int32_t wanted) {
    if (role.record.lvl < table("scene")[kind_.scene].i("lvl")) throw Refused{climb::tooLow};
    auto scene = role.server.world.copy(kind_.scene);
    const Value& entrance = scene->row()["enter"];
    int32_t highestAllowed = std::min(highest + 1, top());
    begin(*scene, std::clamp(wanted, 1, highestAllowed), {entrance[0].i(), entrance[1].i()});
    role.get<Excursion>().begin(kind_.venue, scene);
}

void Climb::next() {
    if (kind_.venue.tell && isThere() && !isOver_) return;  // he has come back after a lost connection, and fights on
    bool isCleared = isThere() && isOver_ && highest >= floor;
    if (!isCleared || row(floor + 1).isNull()) throw Refused{climb::notCleared};
    begin(*place_.lock(), floor + 1, role.get<Player>().cell());
}

// Begins the fight for a floor: places its monsters near the player, and starts its time limit.
void Climb::begin(Scene& scene, int32_t wanted, Cell playerCell) {
    bool wasCleared = wanted <= highest && !kind_.isDaily;
    if (wasCleared && sweepsToday() >= row(1).i("saodang")) throw Refused{climb::noFightsLeft};
    place_ = scene.weak_from_this();
    floor = wanted;
    began = role.server.seconds();
    isOver_ = isFirst_ = false;
    role.get<Excursion>().forget();
    placeMonsters(scene, playerCell);
    int64_t milliseconds = int64_t{row(floor).i("time")} * 1000;
    role.server.after(milliseconds, *this, [](Climb& climb) { climb.fail(); });
}

// Places the monsters of the floor in rows of three, beside the player.
void Climb::placeMonsters(Scene& scene, Cell playerCell) const {
    constexpr int32_t perRow = 3, distance = 2;
    const Value &monsters = row(floor)["monster_id"], &counts = row(floor)["monster_num"];
    int32_t placed = 0;
    for (int32_t kind = 0; kind < static_cast<int32_t>(monsters.size()); ++kind)
        for (int32_t i = 0; i < counts[kind].i(); ++i) {
            int32_t x = playerCell.x + 3 + placed % perRow * distance;
            int32_t y = playerCell.y - 3 + placed / perRow * distance;
            scene.spawn(monsters[kind].i(), scene.openNear({x, y}));
            ++placed;
        }
}

// The time for the floor is over.
void Climb::fail() {
    if (!isThere() || isOver_) return;
    isOver_ = true;
    role.get<Excursion>().finish(kind_.failed);
}

void Climb::goOn() {
    if (!isThere() || !isOver_ || highest < floor) return;
    if (row(floor + 1).isNull()) role.get<Excursion>().end();
    else next();
}

void Climb::check() {
    if (isThere() && !isOver_ && !left()) clear();
}

void Climb::clear() {
    isOver_ = true;
    isFirst_ = floor > highest;
    const Value& firstReward = row(floor)["first_award"];
    const Value& reward = isFirst_ && !firstReward.isNull() ? firstReward : row(floor);
    if (!isFirst_ && !kind_.isDaily) ++sweepsToday();
    highest = std::max(highest, floor);
    // Came::Reward would open a window that lists the items. The window with the result already does this.
    role.get<Bag>().reward(reward["award_item"], reward["award_num"], Came::Found, true);
    role.get<Excursion>().finish(kind_.cleared);
}

}  // namespace demo
