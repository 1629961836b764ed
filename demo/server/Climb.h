#pragma once
#include "Deeds.h"
#include "Excursion.h"
#include "gamedata/Definitions.h"
#include "Server.h"

namespace demo {

// A tower that is climbed floor by floor, how far a character has got, and the floor that he fights for. Each tower is
// a state of its own:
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
        const char* floors;            // the table with a row for each
        Push<void()> cleared, failed;  // messages that tell the client
        Venue venue{};
        bool isDaily = false;  // one begins at its foot each day
    };
    Climb(Role& role, const Kind& kind) : role(role), kind_(kind) {}
    template <class S> void body(S& s) { s(highest, day, sweeps); }

    const Value& row(int32_t floor) const { return table(kind_.floors)[floor]; }
    int32_t top() const { return static_cast<int32_t>(table(kind_.floors).fields().size()); }
    bool isThere() const { return !place_.expired() && role.record.sceneId == kind_.scene; }
    int32_t left() const;   // who is still to be killed
    int32_t known() const;  // the highest floor as his client has it: it counts one only once it hears of its end
    int32_t& sweepsToday();

    // Up to the one behind the highest that he has cleared. What he has cleared before he may fight for as often a day
    // as he may sweep it.
    void enter(int32_t wanted);
    void next();
    // Who has come back to a floor that he has cleared begins the next one.
    void goOn();

    Role& role;
    int32_t highest = 0;
    int32_t floor = 0, began = 0;  // that he fights for, and since when

    template <class Tower> static void heard(Role& role, Deed deed, int32_t, int32_t) {
        if (deed == Deed::Killed) role.get<Tower>().check();
    }

private:
    void begin(Scene& scene, int32_t wanted, Cell his);
    void check();
    void clear();

    const Kind& kind_;
    std::weak_ptr<Scene> place_;
    int32_t day = 0, sweeps = 0;
    bool isOver_ = false, isFirst_ = false;  // and he hadn't cleared it before
};

}  // namespace demo
