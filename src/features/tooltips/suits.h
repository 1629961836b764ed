#pragma once
#include "gamedata/DragVO.h"

#include <optional>

// Equipment that belongs together, and what it gives when enough of it is worn.
struct Suit {
    struct Member {
        std::string name;
        bool worn;
    };
    struct Skill {
        int32_t id, level;
    };
    std::string name;
    std::vector<Member> members;
    Value property;
    std::vector<Skill> skills;
    bool over = false;  // enough

    std::string effect = {};  // the light of a set of awakened pieces,
    int32_t place = 0;        // and which one it is, from 1
};

// Of an item, by what its owner wears; the player's own items by what he wears. Nothing when it belongs to none.
std::optional<Suit> getVosuitInfo(const EquipVO& item);
// Of awakened pieces of the divine outfit: the best one that all their levels together reach, or the first one.
std::optional<Suit> qilingTaoZhuan(const EquipVO& item);
// Of a row of either kind; the levels stand in a field of their own.
std::vector<Suit::Skill> skillsOf(const Value& row, const char* levels);
