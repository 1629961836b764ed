#include "gamedata/OwnSlot.h"

#include "base/lists.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"

namespace {

// In the zombies' siege the numbers of the slots in the bag and of the equipment are larger by this.
constexpr int32_t siegeOffset = 30000;

// Adds `offset` to the number of a slot if the player is in the siege and the slot belongs to one of the containers.
int32_t renumbered(int32_t seq, std::initializer_list<int32_t> containers, int32_t offset) {
    bool isIncluded = any(containers, [seq](int32_t container) { return SequenceUtil::Check(seq, container); });
    bool isInSiege = hasSession() && myself().sceneId == Map_SangShi;
    return isIncluded && isInSiege ? seq + offset : seq;
}

int32_t kindAt(int32_t seq) {
    auto item = session<ItemDataManager>().getByserProvse(seq);
    return item ? item->cid : 0;
}

}  // namespace

int32_t usualSlot(int32_t seq) {
    return renumbered(seq, {SequenceUtil::sSangShiBag, SequenceUtil::sSangShiBody}, -siegeOffset);
}

OwnSlot::OwnSlot(int32_t usual) : told(renumbered(usual, {SequenceUtil::sBag, SequenceUtil::sBody}, siegeOffset)) {
    if (hasSession()) {
        cid_ = kindAt(told);
        order_ = session<ItemDataManager>().order;
    }
}
OwnSlot::OwnSlot(const DragVO& item) : OwnSlot(item.id) {
    cid_ = item.cid;
    count_ = item.counts;
}

OwnSlot OwnSlot::of(int64_t count) const {
    OwnSlot some = *this;
    some.count_ = count;
    return some;
}

// Whether the item certainly still lies in its slot.
bool OwnSlot::isKnown() const {
    if (!hasSession()) return true;
    const auto& store = session<ItemDataManager>();
    int32_t usual = usualSlot(told);
    return cid_ == kindAt(told) && order_ == store.order && !store.isSorting(usual) && !store.isGiven(usual);
}

std::shared_ptr<PropsVO> OwnSlot::find() const {
    constexpr int32_t noItem = -1403;
    if (cid_ && isKnown()) return session<ItemDataManager>().getByserProvse(told);
    Prompts::alert(language(noItem));
    return nullptr;
}

void OwnSlot::body(Writer& s) const {
    constexpr int32_t emptySlot = 999;  // no container has so many slots
    int32_t usual = usualSlot(told);
    bool isInBag = SequenceUtil::GetType(usual) == SequenceUtil::sBag;
    if (hasSession() && isInBag && cid_) session<ItemDataManager>().takes(cid_, count_, usual);
    s(isKnown() ? told : SequenceUtil::GetType(told) + emptySlot);
}
