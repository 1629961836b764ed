#include "Climb.h"

#include "Bag.h"

namespace demo {

namespace climb {

constexpr int32_t tooLow = -2101, usedUp = -2102, notCleared = -2103;

}  // namespace climb

int32_t Climb::left() const {
    int32_t left = 0;
    if (isThere())
        for (const auto& thing : place_.lock()->things)
            if (auto* monster = thing->as<Monster>()) left += monster->hp > 0;
    return left;
}

int32_t Climb::known() const { return highest - (isThere() && isFirst_); }

int32_t& Climb::sweepsToday() {
    if (role.server.updateDay(day)) sweeps = 0;
    return sweeps;
}

void Climb::enter(int32_t wanted) {
    if (role.record.lvl < table("scene")[kind_.scene].i("lvl")) throw Refused{climb::tooLow};
    auto scene = role.server.world.copy(kind_.scene);
    const Value& entrance = scene->row()["enter"];
    begin(*scene, std::clamp(wanted, 1, std::min(highest + 1, top())), {entrance[0].i(), entrance[1].i()});
    role.get<Excursion>().begin(kind_.venue, scene);
}

void Climb::next() {
    if (kind_.venue.tell && isThere() && !isOver_) return;  // he has come back to it
    if (!isThere() || !isOver_ || highest < floor || row(floor + 1).isNull()) throw Refused{climb::notCleared};
    begin(*place_.lock(), floor + 1, role.get<Player>().cell());
}

// Its monsters come where he sees them, and its time begins.
void Climb::begin(Scene& scene, int32_t wanted, Cell his) {
    if (wanted <= highest && !kind_.isDaily && sweepsToday() >= row(1).i("saodang")) throw Refused{climb::usedUp};
    place_ = scene.weak_from_this();
    floor = wanted;
    began = role.server.seconds();
    isOver_ = isFirst_ = false;
    role.get<Excursion>().forget();
    const Value& there = row(floor);
    for (int32_t kind = 0, placed = 0; kind < static_cast<int32_t>(there["monster_id"].size()); ++kind)
        for (int32_t i = 0; i < there["monster_num"][kind].i(); ++i, ++placed)
            scene.spawn(there["monster_id"][kind].i(),
                        scene.openNear({his.x + 3 + placed % 3 * 2, his.y - 3 + placed / 3 * 2}));
    role.server.after(int64_t{there.i("time")} * 1000, *this, [](Climb& climb) {
        if (climb.isThere() && !std::exchange(climb.isOver_, true))
            climb.role.get<Excursion>().finish(climb.kind_.failed);
    });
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
    const Value& first = row(floor)["first_award"];
    const Value& brings = isFirst_ && !first.isNull() ? first : row(floor);
    if (!isFirst_ && !kind_.isDaily) ++sweepsToday();
    highest = std::max(highest, floor);
    role.get<Bag>().reward(brings["award_item"], brings["award_num"], Came::Found, true);  // a window shows it already
    role.get<Excursion>().finish(kind_.cleared);
}

}  // namespace demo
