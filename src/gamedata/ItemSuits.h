#pragma once
#include "base/value.h"

#include <memory>
#include <string>
#include <vector>

struct EquipVO;

// Sets of equipment: a player who wears enough pieces of a set gets additional attributes. `suit` is the id of a set in
// the table "suit". Client and local server both use this.
struct ItemSuits {
    using Worn = std::vector<std::shared_ptr<EquipVO>>;
    // Worn equipment that a script passes to C++. It may belong to another player, and lie in no slot.
    struct AsTold : Worn {
        using Worn::Worn;
    };
    // A piece that belongs to a set, and whether the player wears it or a better one.
    struct Member {
        std::string name;
        bool worn = false;
    };
    static const Value& row(int32_t suit);
    // Returns all pieces of a set that a player of this gender can wear, and for each whether it is among the equipment
    // `worn`.
    static std::vector<Member> members(int32_t suit, int32_t sex, const Worn& worn);
    // Whether the player wears enough pieces of a set to get its additional attributes. `members` are all pieces of the
    // set, as members() returns them.
    static bool isOver(int32_t suit, const std::vector<Member>& members);

    // The divine outfit consists of three sets for each class, and each set has several tiers. This returns the id of
    // the best tier that the player has completed. If he has completed none, it is the first tier.
    static constexpr int32_t columns = 3;
    static int32_t divine(int32_t column, int32_t faction, int32_t sex, const Worn& worn);
};
