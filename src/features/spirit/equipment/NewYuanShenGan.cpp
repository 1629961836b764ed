#include "features/spirit/equipment/NewYuanShenGan.h"

#include "base/lists.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/rules.h"
#include "screens/widgets/Needed.h"

namespace {

using Pieces = NewYuanShenGan::Pieces;

constexpr int32_t spiritType = 15;

// The spirits in a container for which `fits` returns true.
template <class F> Pieces piecesIn(int32_t container, F fits) {
    Pieces pieces;
    for (const auto& item : session<ItemDataManager>().getContainer(container)) {
        auto piece = asEquip(item);
        if (piece && fits(*piece)) pieces.push_back(piece);
    }
    return pieces;
}
Pieces allIn(int32_t container) {
    return piecesIn(container, [](const EquipVO&) { return true; });
}

// The experience that a spirit needs for its next level. When the player uses this spirit up for another one, that one
// gets the same amount.
int32_t experienceOf(const EquipVO& piece) { return Spirits::levelRow(piece.part, piece.lucky).i("experice"); }

}  // namespace

const NewYuanShenGan::Parts* NewYuanShenGan::groupOf(int32_t part) const {
    int32_t number = groupNumber(part);
    return number ? &groups_[number - 1] : nullptr;
}
int32_t NewYuanShenGan::groupNumber(int32_t part) const {
    for (size_t group = 0; group < groups_.size(); ++group)
        if (has(groups_[group], part)) return static_cast<int32_t>(group) + 1;
    return 0;
}
std::string NewYuanShenGan::groupName(size_t group) {
    constexpr int32_t groupNames = 21125;
    return languageList(groupNames, group);
}
int32_t NewYuanShenGan::dayLimit() { return table("equip_illustrations")[1].i("max_exp"); }

NewYuanShenGan::Piece NewYuanShenGan::wornOn(int32_t part) const {
    return asEquip(session<ItemDataManager>().getVobyseq(SequenceUtil::YuanXQ + part));
}
Pieces NewYuanShenGan::worn() const { return allIn(SequenceUtil::YuanXQ); }
Pieces NewYuanShenGan::carried() const {
    return piecesIn(SequenceUtil::YuanBag, [](const EquipVO& piece) {
        return piece.type == spiritType && (!piece.job || piece.job == myself().faction);
    });
}
Spirits::Worn NewYuanShenGan::wornSpirits() const {
    Spirits::Worn spirits;
    for (const Piece& piece : worn()) spirits.push_back({piece->cid, piece->part, piece->lucky, piece->reglvl});
    return spirits;
}

// A spirit is better than the worn one if its level, its stars or its quality are higher.
bool NewYuanShenGan::hasBetterFor(int32_t part) const {
    Piece worn = wornOn(part);
    auto isBetter = [&](const Piece& piece) {
        if (piece->part != part) return false;
        return !worn || piece->lucky > worn->lucky || piece->reglvl > worn->reglvl || piece->color > worn->color;
    };
    return any(allIn(SequenceUtil::YuanBag), isBetter);
}
bool NewYuanShenGan::hasBetterInGroup(size_t group) const {
    return group < groups_.size() && any(groups_[group], [this](int32_t part) { return hasBetterFor(part); });
}
bool NewYuanShenGan::hasBetter() const {
    for (size_t group = 0; group < groups_.size(); ++group)
        if (hasBetterInGroup(group)) return true;
    return false;
}

// A spirit gets experience when the player uses up other spirits of its group. Returns whether those in the bag are
// enough for the next level. The number of its stars limits its level.
bool NewYuanShenGan::canRaiseLevel(const EquipVO& piece) const {
    const Value& star = Spirits::starRow(piece.reglvl);
    const Parts* group = groupOf(piece.part);
    bool isHighest = !star.isNull() && piece.lucky >= star.i("max_level");
    if (!group || isHighest) return false;
    int64_t supply = 0;
    for (const Piece& other : carried())
        if (has(*group, other->part)) supply += experienceOf(*other);
    return supply >= experienceOf(piece) - piece.regnum;  // `regnum` is the experience that it already has
}
bool NewYuanShenGan::canRaiseAnyLevel() const {
    return any(worn(), [this](const Piece& piece) { return canRaiseLevel(*piece); });
}

// Whether there is another star for this spirit, and the player has the material that it costs.
bool NewYuanShenGan::canAddStar(const EquipVO& piece) const {
    const Value& star = Spirits::starRow(piece.reglvl);
    bool isTop = Spirits::starRow(piece.reglvl + 1).isNull();
    return !isTop && MoreUtil::getVobycid(star.i("item_id")) && Needed(star).isThere();
}
bool NewYuanShenGan::canAddAnyStar() const {
    return any(worn(), [this](const Piece& piece) { return canAddStar(*piece); });
}

bool NewYuanShenGan::hasHeir(const EquipVO& piece) const {
    if (!isGrown(piece)) return false;
    return any(carried(), [&](const Piece& other) {
        return other->part == piece.part && !isGrown(*other) && other->color > piece.color;
    });
}
bool NewYuanShenGan::canAnyInherit() const {
    return any(worn(), [this](const Piece& piece) { return hasHeir(*piece); });
}

bool NewYuanShenGan::canImproveGroup(size_t group) const {
    if (hasBetterInGroup(group)) return true;
    if (group >= groups_.size()) return false;
    return any(groups_[group], [this](int32_t part) {
        Piece piece = wornOn(part);
        return piece && (canRaiseLevel(*piece) || canAddStar(*piece));
    });
}

// A spirit with a higher level than 1 or more than one star becomes the source of the inheritance. A new spirit, which
// has level 1 and one star, becomes the target. Both must be for the same part.
bool NewYuanShenGan::enterInheritance(const Piece& piece, bool toast) {
    constexpr int32_t canNotInherit = 21147, differentParts = 21484;
    auto refuse = [toast](int32_t text) {
        if (toast) alertLanguage(text);
        return false;
    };
    bool isSource = isGrown(*piece);
    bool isNew = piece->lucky == 1 && piece->reglvl == 1;
    if (!isSource && !isNew) return refuse(canNotInherit);
    auto& [source, target] = inheritance;
    const Piece& other = isSource ? target : source;
    if (other && other->part != piece->part) return refuse(differentParts);
    if (isSource) source = piece;
    else target = piece;
    return true;
}

Pieces NewYuanShenGan::bestCarried() const {
    Pieces best;
    for (const Piece& piece : carried()) {
        auto rank = [](const Piece& spirit) { return std::pair(spirit->lucky, spirit->color); };
        auto known = std::ranges::find(best, piece->part, [](const Piece& other) { return other->part; });
        if (known == best.end()) best.push_back(piece);
        else if (rank(piece) > rank(*known)) *known = piece;
    }
    return best;
}

namespace {

const NewYuanShenGan& rules() { return session<NewYuanShenGan>(); }
const RedDot dots[] = {{"yuanshen", 0, [] { return rules().hasBetter(); }},
                       {"yuanshen", 1, [] { return rules().canRaiseAnyLevel(); }},
                       {"yuanshen", 2, [] { return rules().canAddAnyStar(); }},
                       {"yuanshen", 3, [] { return rules().canAnyInherit(); }}};

}  // namespace
