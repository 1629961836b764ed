#pragma once
#include "world/entities/Animal.h"
#include "world/entities/LeftOut.h"

class User;

// Finds things in the scene. All answer nothing when there is none.
struct ThingUtil {
    static Thing* getThingById(int64_t id);
    static Animal* getAnimalById(int64_t id);
    static std::vector<Thing*> getThingsByKind(AnKind::Kind kind);
    static User* getThingByName(std::string_view name);  // another player; for scripts
    // Those that the player sees.
    static Animal* getMonsterByCid(int32_t cid);

    // The nearest thing to be gathered, of this row or any, on the player's side of a safe zone's edge. What others are
    // at, what was refused and what was gathered is left out for a while.
    static Thing* getProBase(int32_t cid = 0);
    static void addNotPro(int64_t id, LeftOut::HowLong wait = LeftOut::Moment);
    static bool canPro(int64_t id);

    // Whether its name stands over it all the time. Those of other monsters are never seen.
    static bool OnlyshowName(const ThingData& data);
    // Nobody fights it: an NPC, what one gathers from, or the own pet.
    static bool isPeaceful(const Thing& thing);
};
