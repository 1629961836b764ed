#pragma once
#include <cstdint>
#include <memory>
#include <vector>

struct SkillVO;

// What the number of a skill and its row say about it.
struct SkillUtil {
    // Whom it may hit: bits of the row's "target".
    enum Target : int32_t {
        tMonseter = 1,
        tSelf = 2,
        tSelfPet = 4,
        tUser = 8,  // other players and their pets, while they mustn't be fought
        tUserPet = 16,
        tUserPk = 32,  // and those who may
        tUserPetPk = 64,
        aSelf = tSelf,  // nobody but the player
        aSelfPet = tSelfPet,
        aGain = tSelf | tSelfPet | tUser | tUserPet,  // does good
    };
    static int32_t getType(int32_t id);
    // Heals or strengthens, and strikes nobody.
    static bool doesGood(int32_t id) { return getType(id) & tSelf; }

    static bool isBaseSFunkill(int32_t id) { return id < 440000000; }

    // The player can't use it again for its time and a margin, in milliseconds.
    static void startCool(int32_t id, int margin = 30);
    // Whether a warrior's blow is a special one, this time.
    static bool isCisha();
    // How long one rests after it.
    static int getYingZhi(int32_t id, int32_t faction);

    // All that a class can learn, by the level that it takes. Nothing but the plain blow is known.
    static std::vector<std::shared_ptr<SkillVO>> getSkillList(int32_t faction);
    // Whether one who fights by himself uses it.
    static bool isAtuoSkill(int32_t id, int32_t faction);
};
