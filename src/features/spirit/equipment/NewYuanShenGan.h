#pragma once
#include "base/owner.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Spirits.h"

// A part, and the piece that is meant when it isn't the one that is worn there.
struct SpiritChoice {
    int32_t part = 0;
    std::optional<ItemDataManager::Equip> ev = {};
};

// The player's spirit equipment: what he wears and carries, and what he could do with it now.
class NewYuanShenGan : public Owner {
public:
    using Piece = ItemDataManager::Equip;
    using Pieces = std::vector<Piece>;
    using Parts = Spirits::Parts;

    // The source and the target of an inheritance, and the pieces that were laid down to be fed to another.
    std::array<Piece, 2> chuanArr;
    Pieces arrYuanData;

    const std::vector<Parts>& getPartArr() const { return groups_; }
    const Parts* getItemPar(int32_t part) const;  // of the same group
    int32_t getBossType(int32_t part) const;      // the group's number, 0 for none
    static std::string groupName(size_t group);

    Piece getPartEquip(int32_t part) const;
    Pieces worn() const;
    Pieces carried() const;  // in the spirit bag, as far as his class can wear it
    Spirits::Worn wornSpirits() const;

    static bool isGrown(const EquipVO& piece) { return piece.lucky > 1 || piece.reglvl > 1; }
    static int32_t dayLimit();  // experience that may be fed in a day

    // Something better waits in the bag: for any part, for a group or for one part.
    bool isChuanDai() const;
    bool chuanType(size_t group) const;
    bool sligeGan(int32_t part) const;
    // A worn piece could get a level, a star, or hand on what it has to a better one.
    bool isLevelUp() const;
    bool isEquipUp(const EquipVO& piece) const;
    bool isShowXing() const;
    bool isNumb(const EquipVO& piece) const;
    bool chuanChenGanBo() const;
    bool singleChuanChen(const EquipVO& piece) const;
    bool showZuoLisGan(size_t group) const;

    // Takes a piece as the source or the target, whichever it can be. `toast` says why not.
    bool isChuanChen(const Piece& piece, bool toast);
    // The best of each part to wear by itself.
    Pieces TihuanDateArr() const;

private:
    const std::vector<Parts> groups_ = Spirits::groups();
};
