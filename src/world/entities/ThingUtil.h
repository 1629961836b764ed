#pragma once
#include "world/entities/Animal.h"
#include "world/entities/LeftOut.h"

class User;

// Finds things in the scene. The functions return null if there is no such thing.
struct ThingUtil {
    static Thing* getThingById(int64_t id);
    static Animal* getAnimalById(int64_t id);
    static std::vector<Thing*> getThingsByKind(AnKind::Kind kind);
    static User* getThingByName(std::string_view name);  // another player; only scripts use it
    // A monster or an NPC in view, by the id of its row in the table "robot".
    static Animal* getMonsterByCid(int32_t cid);

    // The nearest plant or ore in view that the player can gather. `cid` is the id of its row, or 0 for any. If the
    // player is in a safe zone, only plants in safe zones count, and outside only those outside.
    static Thing* getProBase(int32_t cid = 0);
    // Leaves a plant out of this search for some time, for example because another player is gathering it.
    static void addNotPro(int64_t id, LeftOut::HowLong wait = LeftOut::Moment);
    static bool canPro(int64_t id);  // false while the plant is left out

    // Whether the name of the thing is always shown. The names of ordinary monsters never are.
    static bool OnlyshowName(const ThingData& data);
    // Whether the player can't attack the thing: an NPC, a plant or his own pet.
    static bool isPeaceful(const Thing& thing);
};
