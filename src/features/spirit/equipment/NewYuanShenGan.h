#pragma once
#include "base/owner.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Spirits.h"

// A spirit that the player or a script has chosen: `ev`, or if that is empty, the spirit that is worn on `part`.
struct SpiritChoice {
    int32_t part = 0;
    std::optional<ItemDataManager::Equip> ev = {};
};

// The player's spirits, and the rules for what he can do with them. A spirit is a piece of equipment with a level and
// stars. It is worn on the part for which it is made.
class NewYuanShenGan : public Owner {
public:
    using Piece = ItemDataManager::Equip;
    using Pieces = std::vector<Piece>;
    using Parts = Spirits::Parts;

    // For an inheritance: the spirit that hands its levels and stars on, and the one that receives them.
    std::array<Piece, 2> inheritance;
    // The spirits that the player has chosen to raise the level of another.
    Pieces chosenMaterial;

    const std::vector<Parts>& groups() const { return groups_; }
    const Parts* groupOf(int32_t part) const;  // the group to which a part belongs; null for none
    int32_t groupNumber(int32_t part) const;   // the number of this group, from 1 on; 0 for none
    static std::string groupName(size_t group);

    Piece wornOn(int32_t part) const;  // the spirit that is worn on a part; null for none
    Pieces worn() const;
    Pieces carried() const;  // the spirits in the bag that the player's class can wear
    Spirits::Worn wornSpirits() const;

    // Each new spirit has level 1 and one star. Returns whether this one has more, which it can hand on to another one.
    // `lucky` is the level of a spirit, and `reglvl` the number of its stars.
    static bool isGrown(const EquipVO& piece) { return piece.lucky > 1 || piece.reglvl > 1; }
    static int32_t dayLimit();  // how much experience the spirits can get each day

    // Whether the bag contains a better spirit than the worn one: for any part, for a part of a group, or for one part.
    bool hasBetter() const;
    bool hasBetterInGroup(size_t group) const;
    bool hasBetterFor(int32_t part) const;
    // Whether the level of any worn spirit can be raised, and whether that of one spirit can.
    bool canRaiseAnyLevel() const;
    bool canRaiseLevel(const EquipVO& piece) const;
    // Whether any worn spirit can get another star, and whether one spirit can.
    bool canAddAnyStar() const;
    bool canAddStar(const EquipVO& piece) const;
    // Whether the bag has a spirit of a higher quality to which any of the worn spirits, or this one, can hand its
    // level and its stars on.
    bool canAnyInherit() const;
    bool hasHeir(const EquipVO& piece) const;
    // Whether the player can exchange a spirit of this group for a better one, raise its level, or give it a star.
    bool canImproveGroup(size_t group) const;

    // Puts a spirit into `inheritance`: a grown one as the one that hands on, and a new one as the one that receives.
    // Returns false if that isn't possible. With `toast` the player is told the reason.
    bool enterInheritance(const Piece& piece, bool toast);
    // The best spirit in the bag for each part.
    Pieces bestCarried() const;

private:
    const std::vector<Parts> groups_ = Spirits::groups();
};
