#pragma once
#include "Deeds.h"
#include "Excursion.h"
#include "gamedata/Definitions.h"
#include "Server.h"

namespace demo {

// A tower in which the player defeats the monsters of one floor after the other. This stores the highest floor that he
// has cleared, and runs the fight for the present one. Each tower of the game is a class of its own:
//   struct Mines : Climb {
//       static constexpr const char* saved = "mines";
//       static constexpr Kind kind{.scene = Map_WKTTT, .floors = "wk_tongguan", .cleared = mineTowerCleared,
//                                   .failed = mineTowerFailed};
//       explicit Mines(Role& role) : Climb(role, kind) {}
//   };
//   const OnDeed killed(Climb::heard<Mines>);
class Climb : public std::enable_shared_from_this<Climb> {
public:
    struct Kind {
        int32_t scene;
        const char* floors;            // the name of the table with a row for each floor
        Push<void()> cleared, failed;  // the messages that end a floor on the client
        Venue venue{};
        bool isDaily = false;  // the player begins with the first floor again each day, and gets all rewards again
    };
    Climb(Role& role, const Kind& kind) : role(role), kind_(kind) {}
    template <class S> void body(S& s) { s(highest, day, sweeps); }

    const Value& row(int32_t floor) const { return table(kind_.floors)[floor]; }
    // The number of floors.
    int32_t top() const { return static_cast<int32_t>(table(kind_.floors).fields().size()); }
    // Whether the player is in the tower.
    bool isThere() const { return !place_.expired() && role.record.sceneId == kind_.scene; }
    int32_t left() const;  // how many monsters of the floor are still alive
    // The highest cleared floor that the client knows. It counts a new floor only after it has left it, so this is one
    // less than `highest` until then.
    int32_t known() const;
    // Fights and sweeps of cleared floors today. Sweeping a floor brings its rewards without a fight.
    int32_t& sweepsToday();

    // Brings the player into the tower, at most to the floor behind the highest that he has cleared. The number of
    // fights each day for floors that he has cleared before is limited.
    void enter(int32_t wanted);
    // Begins the next floor, or throws Refused{} if the present one isn't cleared.
    void next();
    // Begins the next floor for a player who has lost his connection on a floor that he has cleared. After the last
    // floor it leads him out of the tower.
    void goOn();

    Role& role;
    int32_t highest = 0;
    int32_t floor = 0, began = 0;  // the floor for which he fights, and the second at which this has begun. 0 for none

    // Checks after each killed monster whether the floor is cleared. Each tower registers this function as an OnDeed.
    template <class Tower> static void heard(Role& role, Deed deed, int32_t, int32_t) {
        if (deed == Deed::Killed) role.get<Tower>().check();
    }

private:
    void begin(Scene& scene, int32_t wanted, Cell playerCell);
    void placeMonsters(Scene& scene, Cell playerCell) const;
    void check();
    void clear();
    void fail();

    const Kind& kind_;
    std::weak_ptr<Scene> place_;
    int32_t day = 0, sweeps = 0;
    // `isOver_`: the floor is cleared, or its time is over. `isFirst_`: the player has just cleared it for the first
    // time.
    bool isOver_ = false, isFirst_ = false;
};

}  // namespace demo
