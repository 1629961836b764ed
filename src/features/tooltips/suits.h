#pragma once
#include "gamedata/DragVO.h"
#include "gamedata/ItemSuits.h"

#include <optional>

// A set of equipment, with the bonus for a player who wears enough pieces of it.
struct Suit {
    struct Skill {
        int32_t id, level;
    };
    std::string name;
    std::vector<ItemSuits::Member> members;
    Value property;
    std::vector<Skill> skills;
    bool over = false;  // the player wears enough pieces

    // The other fields are only for sets of awakened pieces.
    std::string missing = {};  // a text about the level that the player still has to reach; "" if he has reached it
    std::string effect = {};   // the name of the effect that shines around the player
    int32_t needed = 0;        // the sum of levels from which on the set is complete
};

class TipRows;
struct UsData;

// The set with this id, with the pieces that a player wears with one of his classes. `set` is the index of the class.
// Empty if there is no such set.
std::optional<Suit> suitOf(int32_t id, const UsData& player, int32_t sex, size_t set = 0);
// The set to which an item belongs, with the pieces that the item's owner wears. Empty if it belongs to none.
std::optional<Suit> suitOfItem(const EquipVO& item);
// The set of awakened pieces for an item of the divine outfit: the highest one that its owner has completed, or else
// the first one. Empty for an item that can't be awakened.
std::optional<Suit> awakenedSuit(const EquipVO& item);
std::string missingLevels(int32_t needed, int32_t have);
// Adds the pieces of a set and its bonus for a class.
void addSuit(TipRows& rows, const Suit& suit, int32_t job);
// The skills that a row of the table "suit" or "qiling" brings. `levels` is the name of the field with their levels.
std::vector<Suit::Skill> skillsOf(const Value& row, const char* levels);
