#pragma once
#include <cstdint>
#include <memory>
#include <vector>

struct SkillVO;

// Rules that follow from a skill's id and from its row in the table "skill".
struct SkillUtil {
    // The classes of characters, as the fields `faction` have them.
    enum Class : int32_t { Warrior = 1, Mage, Taoist };

    // The kinds of targets on which a skill can be used, as bits of the column "target" in the table "skill".
    enum Target : int32_t {
        tMonseter = 1,
        tSelf = 2,
        tSelfPet = 4,
        tUser = 8,  // other players whom the own player can't attack at present
        tUserPet = 16,
        tUserPk = 32,  // other players whom he can attack
        tUserPetPk = 64,
        aSelf = tSelf,  // only the own role
        aSelfPet = tSelfPet,
        aGain = tSelf | tSelfPet | tUser | tUserPet,  // heals or strengthens players and pets
    };
    static int32_t getType(int32_t id);  // the bits of Target
    // True for a skill that heals or strengthens, and attacks nobody.
    static bool doesGood(int32_t id) { return getType(id) & tSelf; }

    // True for a skill of a player's class. The skills of heroes and treasures have larger ids.
    static bool isBaseSFunkill(int32_t id) { return id < 440000000; }

    // Starts the skill's cooldown. `margin` is added to the time in its row, in milliseconds.
    static void startCool(int32_t id, int margin = 30);
    // Draws by lot whether a warrior's next blow is a special one (攻杀). The chance depends on the level of that
    // skill.
    static bool isCisha();
    // Returns the time in milliseconds for which the role can't move after a blow with the skill.
    static int getYingZhi(int32_t id, int32_t faction);

    // Creates an entry for each skill that a class can learn, sorted by the player's level that the skill needs. In
    // these entries the basic attack has the skill level 1, the other skills have 0.
    static std::vector<std::shared_ptr<SkillVO>> getSkillList(int32_t faction);
    // True if the automatic fight of a class can use the skill.
    static bool isAtuoSkill(int32_t id, int32_t faction);
};
