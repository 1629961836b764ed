#include "features/spirit/equipment/NewYuanShenGan.h"

#include "base/lists.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/rules.h"
#include "screens/widgets/Needed.h"
#include "script/Offer.h"

namespace {

using Pieces = NewYuanShenGan::Pieces;

constexpr int32_t spiritType = 15;

template <class F> Pieces piecesIn(int32_t container, F holds) {
    Pieces all;
    for (const auto& item : session<ItemDataManager>().getContainer(container))
        if (auto piece = asEquip(item); piece && holds(*piece)) all.push_back(piece);
    return all;
}
Pieces inBag() {
    return piecesIn(SequenceUtil::YuanBag, [](const EquipVO&) { return true; });
}

int32_t neededBy(const EquipVO& piece) { return Spirits::levelRow(piece.part, piece.lucky).i("experice"); }

}  // namespace

const NewYuanShenGan::Parts* NewYuanShenGan::getItemPar(int32_t part) const {
    int32_t number = getBossType(part);
    return number ? &groups_[number - 1] : nullptr;
}
int32_t NewYuanShenGan::getBossType(int32_t part) const {
    for (size_t group = 0; group < groups_.size(); ++group)
        if (has(groups_[group], part)) return static_cast<int32_t>(group) + 1;
    return 0;
}
std::string NewYuanShenGan::groupName(size_t group) { return languageList(21125, group); }
int32_t NewYuanShenGan::dayLimit() { return table("equip_illustrations")[1].i("max_exp"); }

NewYuanShenGan::Piece NewYuanShenGan::getPartEquip(int32_t part) const {
    return asEquip(session<ItemDataManager>().getVobyseq(SequenceUtil::YuanXQ + part));
}
Pieces NewYuanShenGan::worn() const {
    return piecesIn(SequenceUtil::YuanXQ, [](const EquipVO&) { return true; });
}
Pieces NewYuanShenGan::carried() const {
    return piecesIn(SequenceUtil::YuanBag, [](const EquipVO& piece) {
        return piece.type == spiritType && (!piece.job || piece.job == myself().faction);
    });
}
Spirits::Worn NewYuanShenGan::wornSpirits() const {
    Spirits::Worn all;
    for (const Piece& piece : worn()) all.push_back({piece->cid, piece->part, piece->lucky, piece->reglvl});
    return all;
}

bool NewYuanShenGan::sligeGan(int32_t part) const {
    Piece own = getPartEquip(part);
    return any(inBag(), [&](const Piece& piece) {
        return piece->part == part &&
               (!own || piece->lucky > own->lucky || piece->reglvl > own->reglvl || piece->color > own->color);
    });
}
bool NewYuanShenGan::chuanType(size_t group) const {
    return group < groups_.size() && any(groups_[group], [this](int32_t part) { return sligeGan(part); });
}
bool NewYuanShenGan::isChuanDai() const {
    for (size_t group = 0; group < groups_.size(); ++group)
        if (chuanType(group)) return true;
    return false;
}

// Whether what he carries of the same group would do for the next level.
bool NewYuanShenGan::isEquipUp(const EquipVO& piece) const {
    const Value& star = Spirits::starRow(piece.reglvl);
    const Parts* group = getItemPar(piece.part);
    if (!group || (!star.isNull() && piece.lucky >= star.i("max_level"))) return false;
    int64_t supply = 0;
    for (const Piece& food : carried())
        if (has(*group, food->part)) supply += neededBy(*food);
    return supply >= neededBy(piece) - piece.regnum;
}
bool NewYuanShenGan::isLevelUp() const {
    return any(worn(), [this](const Piece& piece) { return isEquipUp(*piece); });
}

bool NewYuanShenGan::isNumb(const EquipVO& piece) const {
    const Value& star = Spirits::starRow(piece.reglvl);
    bool isTop = Spirits::starRow(piece.reglvl + 1).isNull();
    return !isTop && MoreUtil::getVobycid(star.i("item_id")) && Needed(star).isThere();
}
bool NewYuanShenGan::isShowXing() const {
    return any(worn(), [this](const Piece& piece) { return isNumb(*piece); });
}

bool NewYuanShenGan::singleChuanChen(const EquipVO& piece) const {
    return isGrown(piece) && any(carried(), [&](const Piece& other) {
               return other->part == piece.part && !isGrown(*other) && other->color > piece.color;
           });
}
bool NewYuanShenGan::chuanChenGanBo() const {
    return any(worn(), [this](const Piece& piece) { return singleChuanChen(*piece); });
}

bool NewYuanShenGan::showZuoLisGan(size_t group) const {
    return chuanType(group) || (group < groups_.size() && any(groups_[group], [this](int32_t part) {
                                    Piece piece = getPartEquip(part);
                                    return piece && (isEquipUp(*piece) || isNumb(*piece));
                                }));
}

bool NewYuanShenGan::isChuanChen(const Piece& piece, bool toast) {
    auto refuse = [toast](int32_t text) {
        if (toast) alertLanguage(text);
        return false;
    };
    bool grown = isGrown(*piece);
    if (!grown && (piece->lucky < 1 || piece->reglvl < 1)) return refuse(21147);
    const Piece& other = chuanArr[grown];
    if (other && other->part != piece->part) return refuse(21484);
    chuanArr[!grown] = piece;
    return true;
}

Pieces NewYuanShenGan::TihuanDateArr() const {
    Pieces best;
    for (const Piece& piece : carried()) {
        auto known = std::ranges::find(best, piece->part, [](const Piece& kept) { return kept->part; });
        if (known == best.end()) best.push_back(piece);
        else if (std::pair(piece->lucky, piece->color) > std::pair((*known)->lucky, (*known)->color)) *known = piece;
    }
    return best;
}

namespace {

const NewYuanShenGan& rules() { return session<NewYuanShenGan>(); }
const RedDot dots[] = {{"yuanshen", 0, [] { return rules().isChuanDai(); }},
                       {"yuanshen", 1, [] { return rules().isLevelUp(); }},
                       {"yuanshen", 2, [] { return rules().isShowXing(); }},
                       {"yuanshen", 3, [] { return rules().chuanChenGanBo(); }}};

}  // namespace

static const Offer<&NewYuanShenGan::arrYuanData> onBlackboard("GlobalVar");
