#pragma once
#include "gamedata/DragVO.h"
#include "gamedata/ItemSuits.h"

#include <optional>

// Equipment that belongs together, and what it gives when enough of it is worn.
struct Suit {
    struct Skill {
        int32_t id, level;
    };
    std::string name;
    std::vector<ItemSuits::Member> members;
    Value property;
    std::vector<Skill> skills;
    bool over = false;  // enough

    std::string missing = {};  // what it takes, for one that isn't reached
    std::string effect = {};   // the light of a set of awakened pieces,
    int32_t needed = 0;        // and the level that it begins with
};

class TipRows;
struct UsData;

// By its number, with what somebody wears of it.
// `set` tells which of his classes wears it.
std::optional<Suit> suitOf(int32_t id, const UsData& player, int32_t sex, size_t set = 0);
// Of an item, by what its owner wears; the player's own items by what he wears. Nothing when it belongs to none.
std::optional<Suit> getVosuitInfo(const EquipVO& item);
// Of awakened pieces of the divine outfit: the best one that all their levels together reach, or the first one.
std::optional<Suit> qilingTaoZhuan(const EquipVO& item);
std::string missingLevels(int32_t needed, int32_t have);
// Its members, and what it gives to a class.
void addSuit(TipRows& rows, const Suit& suit, int32_t job);
// Of a row of either kind; the levels stand in a field of their own.
std::vector<Suit::Skill> skillsOf(const Value& row, const char* levels);
