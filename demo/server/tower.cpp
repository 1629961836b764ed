#include "gamedata/Tower.h"
#include "Bag.h"
#include "Deeds.h"
#include "Excursion.h"
#include "gamedata/Definitions.h"
#include "Server.h"

using namespace demo;

namespace {

enum Refusal { tooLow = -2101, sweptOut = -3402, tooPoor = -1410, notCleared = -2103 };

// How far a character has climbed, and the floor that he fights for.
struct Climb {
    static constexpr const char* saved = "tower";
    explicit Climb(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(highest, day, sweeps); }

    static const Value& row(int32_t floor) { return table("tongguan")[floor]; }
    bool isThere() const { return !place.expired() && role.record.sceneId == Tower::scene; }
    int32_t left() const {
        int32_t left = 0;
        if (isThere())
            for (const auto& thing : place.lock()->things)
                if (auto* monster = thing->as<Monster>()) left += monster->hp > 0;
        return left;
    }
    int32_t& sweepsToday() {
        if (int32_t today = role.server.seconds() / 86400; std::exchange(day, today) != today) sweeps = 0;
        return sweeps;
    }

    // Its monsters come, and its time begins.
    void begin(Scene& scene, int32_t wanted) {
        place = scene.weak_from_this(), floor = wanted, began = role.server.seconds(), isOver = false;
        const Value& there = row(floor);
        Cell middle{scene.row()["enter"][0].i(), scene.row()["enter"][1].i()};
        for (int32_t kind = 0, placed = 0; kind < static_cast<int32_t>(there["monster_id"].size()); ++kind)
            for (int32_t i = 0; i < there["monster_num"][kind].i(); ++i, ++placed)
                scene.spawn(there["monster_id"][kind].i(),
                            scene.openNear({middle.x + 5 + placed % 3 * 2, middle.y - 4 + placed / 3 * 3}));
        role.server.after(int64_t{there.i("time")} * 1000, scene.weak_from_this(), [this, moment = int64_t{began}] {
            if (isThere() && !isOver && began == moment) isOver = true, role.send(801704);
        });
    }
    void cleared() {
        isOver = true;
        bool isFirst = floor > highest;
        const Value& brings = isFirst ? row(floor)["first_award"] : row(floor);
        highest = std::max(highest, floor);
        role.get<Bag>().reward(brings["award_item"], brings["award_num"]);
        role.send(801703);
    }

    Role& role;
    std::weak_ptr<Scene> place;
    int32_t highest = 0, day = 0, sweeps = 0;
    int32_t floor = 0, began = 0;
    bool isOver = false;
};

const OnCommand state(103108, [](Role& role) {
    auto& climb = role.get<Climb>();
    bool isThere = climb.isThere();
    return TowerState{isThere ? climb.floor : climb.highest + 1, climb.highest, climb.began, climb.left(),
                      climb.sweepsToday()};
});

const OnCommand enter(103109, [](Role& role, int32_t wanted) {
    auto& climb = role.get<Climb>();
    int32_t top = static_cast<int32_t>(table("tongguan").fields().size());
    if (role.record.lvl < table("scene")[Tower::scene].i("lvl")) throw Refused{tooLow};
    auto scene = role.server.world.copy(Tower::scene);
    climb.begin(*scene, std::clamp(wanted, 1, std::min(climb.highest + 1, top)));
    role.get<Excursion>().begin(scene);
});

const OnCommand next(103112, [](Role& role) {
    auto& climb = role.get<Climb>();
    bool isCleared = climb.isOver && climb.highest >= climb.floor;
    if (!climb.isThere() || !isCleared || Climb::row(climb.floor + 1).isNull()) throw Refused{notCleared};
    climb.begin(*climb.place.lock(), climb.floor + 1);
});

const OnCommand leave(103110, [](Role& role) { role.get<Excursion>().end(); });

// The rewards of the highest floor, without a fight.
const OnCommand sweep(103111, [](Role& role, int32_t) {
    auto& climb = role.get<Climb>();
    const Value& row = Climb::row(climb.highest);
    if (row.isNull() || climb.sweepsToday() >= Climb::row(1).i("saodang")) throw Refused{sweptOut};
    if (!role.get<Bag>().remove(row["saodang_by"][0].i(), row["saodang_by"][1].i())) throw Refused{tooPoor};
    ++climb.sweeps;
    role.get<Bag>().reward(row["award_item"], row["award_num"]);
});

const OnDeed killed([](Role& role, Deed deed, int32_t, int32_t) {
    auto& climb = role.get<Climb>();
    if (deed == Deed::Killed && climb.isThere() && !climb.isOver && !climb.left()) climb.cleared();
});

}  // namespace
