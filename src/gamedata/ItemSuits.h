#pragma once
#include "base/value.h"

#include <memory>
#include <string>
#include <vector>

struct EquipVO;

// Sets of certain pieces, rows of the table "suit": enough of them bring more attributes. The server counts with the
// same.
struct ItemSuits {
    using Worn = std::vector<std::shared_ptr<EquipVO>>;
    // As scripts tell it, who wear nothing themselves: things of other players lie in no slot here.
    struct AsTold : Worn {
        using Worn::Worn;
    };
    struct Member {
        std::string name;
        bool worn = false;
    };
    static const Value& row(int32_t suit);
    static std::vector<Member> members(int32_t suit, int32_t sex, const Worn& worn);
    static bool isOver(int32_t suit, const std::vector<Member>& members);

    // The divine outfit has three sets for each class, and each of them has tiers: of those only the best one counts
    // that he has, or the first one is to come.
    static constexpr int32_t columns = 3;
    static int32_t divine(int32_t column, int32_t faction, int32_t sex, const Worn& worn);
};
