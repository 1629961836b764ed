#include "gamedata/ItemDataManager.h"

#include "base/clock.h"
#include "base/lists.h"
#include "base/maps.h"
#include "gamedata/CoolManager.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemUses.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhuLingData.h"
#include "script/ScriptEvents.h"

namespace {

using Items = ItemDataManager::Items;
using Item = ItemDataManager::Item;

constexpr int32_t currencies = 50;  // smaller ids are currencies
constexpr int32_t bagFull = -1406;  // a text

int32_t containerOf(int32_t seq) { return SequenceUtil::isBodySeq(seq) ? seq / 100 * 100 : SequenceUtil::GetType(seq); }
// The index of a slot in its container. Slots begin with 1, so the number of the container itself gives the largest
// size_t, at which no item lies. For worn spirits the index is the number of the part.
size_t placeOf(int32_t seq) {
    if (SequenceUtil::GetType(seq) == SequenceUtil::YuanXQ) return static_cast<size_t>(seq % 1000);
    return static_cast<size_t>(SequenceUtil::isBodySeq(seq) ? seq % 100 : seq % 1000) - 1;
}
Item at(const Items& items, size_t place) { return place < items.size() ? items[place] : nullptr; }
int32_t kindOf(const PropsVO& item) { return ItemConst::getItemtype(item.cid); }
const EquipVO* equipment(const PropsVO& item) { return dynamic_cast<const EquipVO*>(&item); }
bool isPlain(const PropsVO& item) {
    auto* equip = equipment(item);
    return !equip || equip->reglvl <= 0;
}

const ScriptEvent<int32_t> add_bagitem("add_bagitem");
const ScriptEvent<int32_t> Add_LinShiBagitem("Add_LinShiBagitem");
const ScriptEvent<int32_t> Delete_LinShiBagitem("Delete_LinShiBagitem");
const ScriptEvent<int32_t> add_nybodyequipt("add_nybodyequipt");
const ScriptEvent<int32_t> delete_nybodyequipt("delete_nybodyequipt");
const ScriptEvent<> r_hunshishuju("r_hunshishuju");
const ScriptEvent<> r_hunshishuzu("r_hunshishuzu");
// The events that are sent when something in one of the smaller containers has changed.
struct ContainerEvents {
    int32_t container;
    std::vector<EventOf<>> events;
};
const ContainerEvents containerEvents[] = {
    {SequenceUtil::hunshi, {r_hunshishuzu, Events::updata_hunshuishuzu}},
    {SequenceUtil::nybaoshi, {r_hunshishuzu}},
    {SequenceUtil::shizhuang, {Events::r_shizhuang}},
    {SequenceUtil::YuanXQ, {Events::r_yuanbagdata, Events::up_yuanshentujiantishi}},
    {SequenceUtil::hunshicang, {r_hunshishuju, Events::r_hunshigantan, Events::s_baoshi_listgan}},
    {SequenceUtil::YuanBag, {Events::r_yuanshengtujian, Events::up_yuanshentujiantishi}},
    {SequenceUtil::sZhenbao, {Events::eqZhuLingChange}},
};
void tellOf(int32_t container) {
    for (const ContainerEvents& entry : containerEvents)
        if (entry.container == container)
            for (EventOf<> event : entry.events) SendEvent(event);
}

// The containers in which several items lie in one slot, and the player can take out some of them.
constexpr int32_t withStacks[] = {SequenceUtil::sCangKu, SequenceUtil::hunshicang, SequenceUtil::sbaozang};

// The new items of a change. If they were added to a stack, the result is a copy with only their number, because the
// player was already asked whether he wants to use the others.
Item newItemsOf(const ItemUpdateVO& change) {
    bool isPartOfStack = change.changenum > 0 && change.changenum < change.vo->counts;
    if (equipment(*change.vo) || !isPartOfStack) return change.vo;
    auto added = std::make_shared<PropsVO>(*change.vo);
    added->counts = change.changenum;
    return added;
}

// Uses a new item at once if its row says so and it helps the player now. Returns whether it was used.
bool useAutomatically(const Item& added) {
    const PropsVO& item = *added;
    if (equipment(item) || table("item")[item.cid].i("auto_use") <= 0) return false;
    bool isReady = !session<CoolManager>().isCool(item.cid) && session<ItemUses>().ofUse(item) > 0;
    if (!isReady || !ItemUtil::canUserEq(item)) return false;
    ItemDataManager::useAll(added);
    Prompts::received(language(170013, item.name));
    return true;
}

// The server sends the equipment that is common to all classes of the player only with that of his first class. This
// copies it from there to the set of another class. The index in a set is the part - 1.
void addCommonEquipment(Items& set, const Items& firstSet) {
    constexpr int32_t pearl = 53;  // this part is also copied when it is empty
    for (size_t place = 0; place < firstSet.size(); ++place) {
        auto part = static_cast<int32_t>(place) + 1;
        bool isCopied = EqConst::isBasePart(part) && (firstSet[place] || part == pearl);
        if (!isCopied) continue;
        set.resize(std::max(set.size(), place + 1));
        set[place] = firstSet[place];
    }
}

// Removes the infused attributes of the earlier item in this slot. The server sends those of the new item afterwards.
void forgetInfused(int32_t seq) { session<ZhuLingData>().zhuilingData.erase(seq); }

// The other player has put an item into the trade, or has taken it back.
void updateOtherTrading(const ItemUpdateVO& change) {
    forgetInfused(change.seq);
    bool isOffered = change.type == ItemUpdateVO::ADD;
    SendEvent(isOffered ? Events::other_add_trading_item : Events::other_delete_trading_item, change);
}

}  // namespace

const Items& ItemDataManager::getContainer(int32_t container) const { return valueIn(containers_, container); }

size_t ItemDataManager::getFunIndex() {
    const auto& classes = session<UserData>().funArr;
    auto present = std::ranges::find(classes, myself().faction);
    return present == classes.end() ? 0 : static_cast<size_t>(present - classes.begin());
}

const Items& ItemDataManager::getEQarrByIndex(size_t set) const {
    return getContainer(SequenceUtil::sBody + 100 * static_cast<int32_t>(set));
}

Item ItemDataManager::getVobyseq(int32_t seq) const {
    seq = usualSlot(seq);
    int32_t container = SequenceUtil::GetType(seq);
    if (container == SequenceUtil::sBody) return at(EQarr(), static_cast<size_t>(seq - SequenceUtil::sBody - 1));
    return at(getContainer(container), placeOf(seq));
}

Item ItemDataManager::getByserProvse(int32_t seq) const {
    seq = usualSlot(seq);
    return at(getContainer(containerOf(seq)), placeOf(seq));
}

ItemDataManager::Equip ItemDataManager::getDataByPart(int32_t part) const {
    return asEquip(at(EQarr(), static_cast<size_t>(part) - 1));
}

template <class F> int64_t ItemDataManager::sum(F holds) const {
    int64_t count = 0;
    for (const Item& item : itemarr())
        if (item && holds(*item)) count += item->counts;
    return count;
}

template <class F> Items ItemDataManager::entries(F holds) const {
    Items found;
    for (const Item& item : itemarr())
        if (item && holds(*item)) found.push_back(item);
    return found;
}

int64_t ItemDataManager::getItemCntByItemCid(int32_t cid, bool plain) const {
    if (cid < currencies) return MoneyUtil::haveMoenyNum(cid, false);
    return sum([&](const PropsVO& item) { return item.cid == cid && (!plain || isPlain(item)); });
}
int64_t ItemDataManager::getSkillBookNum() const {
    constexpr int32_t book = 13;
    return sum([](const PropsVO& item) { return table("item")[item.cid].i("type") == book; });
}
int64_t ItemDataManager::getItemDaZaoCid(int32_t cid) const {
    if (cid < currencies) return MoneyUtil::haveMoenyNum(cid, false);
    return sum([&](const PropsVO& item) { return item.cid == cid && ItemUtil::isCanHuiByXilian(item); });
}
int64_t ItemDataManager::getItemHeItemCid(int32_t cid, int32_t reglvl) const {
    return sum([&](const PropsVO& item) {
        auto* equip = equipment(item);
        return item.cid == cid && (!equip || equip->reglvl <= reglvl);
    });
}
int64_t ItemDataManager::getItemEQLvl(int32_t jielvl, int32_t below, int32_t reglvl) const {
    return sum([&](const PropsVO& item) {
        auto* equip = equipment(item);
        return equip && equip->jielvl >= jielvl && equip->jielvl < below && equip->reglvl <= reglvl;
    });
}
int64_t ItemDataManager::getItemBaoshiNum(int32_t cid) const {
    auto wanted = std::dynamic_pointer_cast<GemVO>(MoreUtil::getVobycid(cid));
    if (!wanted) return 0;
    return sum([&](const PropsVO& item) {
        auto* gem = dynamic_cast<const GemVO*>(&item);
        return gem && gem->equip_lvl == wanted->equip_lvl;
    });
}
int64_t ItemDataManager::getGemCntByCid(int32_t cid) const {
    int64_t count = 0;
    for (const Item& item : getContainer(SequenceUtil::hunshicang))
        if (item && item->cid == cid) count += item->counts;
    return count;
}
Items ItemDataManager::getItemArrByItemCid(int32_t cid, bool plain) const {
    return entries([&](const PropsVO& item) { return item.cid == cid && (!plain || isPlain(item)); });
}
Item ItemDataManager::getVoByCid(int32_t cid) const {
    Item greyed;
    for (const Item& item : itemarr()) {
        if (!item || item->cid != cid) continue;
        if (!isGrey(item->id)) return item;
        greyed = item;
    }
    return greyed;
}
Item ItemDataManager::getBagItemVoByCid(int32_t cid) const {
    for (const Item& item : getContainer(SequenceUtil::sLinShiBag))
        if (item && item->cid == cid) return item;
    return getVoByCid(cid);
}
Items ItemDataManager::getBagitemBytype(int32_t type, bool forge) const {
    constexpr int32_t lastForged = 11;  // a part
    return entries([&](const PropsVO& item) {
        bool canBeForged = equipment(item) && item.part <= lastForged;
        return kindOf(item) == type && (!forge || canBeForged);
    });
}

// Returns the equipment that the player wears. With `forge` only the pieces that a page of the forge can improve: the
// pages 0 and 1 enhance equipment, and the pages 2 and 3 infuse it.
Items ItemDataManager::getBodyitem(bool forge, int32_t page) const {
    enum { LastOfEnhancing = 1, LastOfInfusing = 3 };  // pages of the forge
    Items found;
    for (const Item& item : EQarr()) {
        auto* equip = item ? equipment(*item) : nullptr;
        if (!equip) continue;
        bool canBeForged = false;
        if (page <= LastOfEnhancing) canBeForged = equip->regmaxnum > 0;
        else if (page <= LastOfInfusing) canBeForged = equip->maxzhul > 0;
        if (!forge || canBeForged) found.push_back(item);
    }
    return found;
}

void ItemDataManager::ordered(int32_t answer) {
    constexpr double longestWait = 10000;  // milliseconds. Some commands are never answered
    std::erase_if(given_,
                  [](const Given& given) { return given.answer && CacheTimer::time - given.since > longestWait; });
    for (Given& given : given_) {
        if (given.answer) continue;  // this belongs to an earlier command
        given.answer = answer;
        given.since = CacheTimer::time;
    }
}
// If several commands with this answer are waiting, it belongs to the first one, because the server answers in order.
void ItemDataManager::answered(int32_t answer) {
    auto first = std::ranges::find(given_, answer, &Given::answer);
    if (first == given_.end()) return;
    double since = first->since;
    std::erase_if(given_, [=](const Given& given) { return given.answer == answer && given.since == since; });
}
int64_t ItemDataManager::givenAway(int32_t cid) const {
    int64_t count = 0;
    for (const Given& given : given_)
        if (given.cid == cid) count += given.count;
    return count;
}

bool ItemDataManager::isGiven(int32_t seq) const {
    Item item = getByserProvse(seq);
    if (!item) return false;
    int64_t count = 0;
    for (const Given& given : given_) {
        bool isFromHere = !given.seq || given.seq == seq;
        if (given.answer && given.cid == item->cid && isFromHere) count += given.count;
    }
    return count && count >= item->counts;
}

int32_t ItemDataManager::getRoleEquptNum(int32_t cid) const {
    return static_cast<int32_t>(
        std::ranges::count_if(EQarr(), [&](const Item& item) { return item && item->cid == cid; }));
}

// Returns the last item that the server takes when it uses up `count` items of a kind. Null if the player has too few.
Item ItemDataManager::lastToGo(int32_t cid, int64_t count) const {
    // The items in the order in which the server takes them: by turnOf(), and among equal ones the last slot first.
    Items candidates = getItemArrByItemCid(cid);
    drop(candidates, [this](const Item& item) { return isGiven(item->id); });
    std::ranges::reverse(candidates);
    std::ranges::stable_sort(candidates, {}, [](const Item& item) { return ItemUtil::turnOf(*item); });
    for (const Item& item : EQarr())
        if (item && item->cid == cid) candidates.push_back(item);
    for (const Item& item : candidates) {
        count -= item->counts;
        if (count <= 0) return item;
    }
    return nullptr;
}

int32_t ItemDataManager::userItemNum() const {
    return static_cast<int32_t>(std::ranges::count_if(itemarr(), [](const Item& item) { return item != nullptr; }));
}

bool ItemDataManager::isBagfallAndMessage(int32_t more) const {
    if (!IsBagfall(more)) return false;
    Prompts::alert(language(bagFull));
    return true;
}

int64_t ItemDataManager::getOpenNeedMoney(int32_t slots) {
    const Value& price = table("fight_sundry")[4];
    int64_t sum = 0;
    for (int32_t i = 0; i < slots; ++i) sum += price.i("gold") + int64_t{i} * price.i("add_gold");
    return sum;
}

void ItemDataManager::upDatebagLen(int32_t length) {
    containers_[SequenceUtil::sBag].resize(static_cast<size_t>(std::clamp(length, 0, 1000)));
    SendEvent(Events::bagitemlenchange);
}

void ItemDataManager::setContainer(int32_t container, Items items) {
    bool isOfOtherClass = SequenceUtil::isBodySeq(container) && container != SequenceUtil::sBody;
    if (isOfOtherClass) addCommonEquipment(items, getEQarrByIndex(0));
    containers_[container] = std::move(items);
    if (container == SequenceUtil::hunshi) showStones();
}

// Puts an item into a slot. Null empties the slot.
void ItemDataManager::put(int32_t seq, const Item& item) {
    constexpr size_t mostSlots = 1000;
    size_t place = placeOf(seq);
    if (place >= mostSlots) return;
    if (!item) session<ZhuLingData>().zhuilingData.erase(seq);  // the infused attributes of the item that lay there
    auto store = [&](int32_t container) {
        Items& items = containers_[container];
        items.resize(std::max(items.size(), place + 1));
        items[place] = item;
    };
    bool isForAllClasses = SequenceUtil::isBodySeq(seq) && EqConst::isBasePart(seq % 100);
    if (isForAllClasses)
        for (int32_t set : SequenceUtil::funSeqArr) store(set);
    else store(containerOf(seq));
    if (SequenceUtil::isBodySeq(seq)) showWorn();
    if (containerOf(seq) == SequenceUtil::hunshi) showStones();
}

void ItemDataManager::showWorn() {
    auto& shown = myself().eqvoarr;
    shown.clear();
    for (const Item& item : EQarr()) shown.push_back(asEquip(item));
}

// Updates the player's record with the gems that he has set into his equipment.
void ItemDataManager::showStones() {
    auto& shown = myself().baoshiPart;
    shown.clear();
    for (const Item& item : getContainer(SequenceUtil::hunshi)) shown.push_back(std::dynamic_pointer_cast<GemVO>(item));
}

void ItemDataManager::update(const ItemUpdateVO& change) {
    switch (SequenceUtil::GetType(usualSlot(change.seq))) {
        case SequenceUtil::sBag: return updateBag(change);
        case SequenceUtil::sBody:
        case SequenceUtil::nyBody: return updateWorn(change);
        case SequenceUtil::sTrading: return updateTrading(change);
        case SequenceUtil::sOtherTrading: return updateOtherTrading(change);
        default: return updateOther(change);
    }
}

void ItemDataManager::updateBag(const ItemUpdateVO& change) {
    int32_t seq = usualSlot(change.seq);
    int32_t place = seq - SequenceUtil::sBag - 1;
    Item before = getVobyseq(seq);
    bool isAdded = change.type == ItemUpdateVO::ADD && change.vo && change.vo->counts > 0;
    bool isPartTaken = before && change.type == ItemUpdateVO::DEL && before->counts > change.changenum;
    if (isAdded) {
        put(seq, change.vo);
        announce(change.vo);
        Item added = newItemsOf(change);
        if (!useAutomatically(added)) offer(added, change.tsType);
    } else if (isPartTaken) {
        before->counts -= change.changenum;
        announce(before);
    } else if (before) {  // the slot is empty now
        put(seq, nullptr);
        SendEvent(Events::delete_bagitem, place);
        SendEvent(Events::updateproconts, before->cid);
        SendEvent(Events::eqdata_update);
    }
    SendEvent(Events::upduihuanwashi);
    doFrameOnce(5, &ItemDataManager::bagItemUpdate);
    if (change.vo && kindOf(*change.vo) == ItemConst::GEM) tellOf(SequenceUtil::hunshicang);
}

void ItemDataManager::announce(const Item& item) {
    if (SequenceUtil::isBodySeq(item->id)) return tellOfWorn(item->id % 100, true);
    if (SequenceUtil::Check(item->id, SequenceUtil::sBag)) SendEvent(add_bagitem, item->id - SequenceUtil::sBag - 1);
    SendEvent(Events::updateproconts, item->cid);
    doOnce(100, &ItemDataManager::addItemUpdate);
}

// Offers the player to wear or use an item that has come into his bag.
void ItemDataManager::offer(const Item& item, Came reason) {
    if (reason >= Came::Silent) return;
    if (auto equip = asEquip(item)) return offerToWear(equip);
    bool isExpected = reason == Came::Reward || reason == Came::Traded;
    bool isOffered = !isExpected && table("item")[item->cid].i("use_show") > 0;
    if (isOffered && ItemUtil::canUserEq(*item)) offerToUse(item);
}

void ItemDataManager::updateWorn(const ItemUpdateVO& change) {
    int32_t seq = usualSlot(change.seq);
    bool isWorn = change.type == ItemUpdateVO::ADD;
    if (isWorn && change.vo) change.vo->id = seq;
    put(seq, isWorn ? change.vo : nullptr);
    if (SequenceUtil::isBodySeq(seq)) tellOfWorn(seq % 100, isWorn);
    else SendEvent(isWorn ? add_nybodyequipt : delete_nybodyequipt, seq - SequenceUtil::nyBody);
}

// Sends the events after the player has put something on a part, or has taken it off.
void ItemDataManager::tellOfWorn(int32_t part, bool worn) {
    SendEvent(worn ? Events::add_bodyitem : Events::delete_bodyitem, part);
    doOnce(100, &ItemDataManager::addItemUpdate);
    if (worn) SendEvent(Events::refreshBagEquBiJiaoAdd, getDataByPart(part));
    else SendEvent(Events::refreshBagEquBiJiaoSub, part);
}

// The player has put an item into a trade, or has taken it back. Until both players agree it also stays in the bag,
// where it is shown grey.
void ItemDataManager::updateTrading(const ItemUpdateVO& change) {
    forgetInfused(change.seq);
    bool isOffered = change.type == ItemUpdateVO::ADD;
    if (isOffered && !offering.empty()) {
        offered_[change.seq] = offering.front();
        offering.erase(offering.begin());
    }
    int32_t bagSlot = offered_[change.seq];
    if (SequenceUtil::Check(bagSlot, SequenceUtil::sBag)) SendEvent(Events::bag_item_is_the_grey, bagSlot, isOffered);
    if (!isOffered) offered_.erase(change.seq);
    SendEvent(isOffered ? Events::add_trading_item : Events::delete_trading_item, change);
}

int32_t ItemDataManager::offeredFrom(int32_t seq) const { return valueIn(offered_, seq); }

void ItemDataManager::tradeEnded() {
    offering.clear();
    for (const auto& [seq, slot] : std::exchange(offered_, {})) SendEvent(Events::bag_item_is_the_grey, slot, false);
}

// A change in a container that is neither the bag nor the equipment.
void ItemDataManager::updateOther(const ItemUpdateVO& change) {
    int32_t container = SequenceUtil::GetType(change.seq);
    bool isAdded = change.type == ItemUpdateVO::ADD;

    Item before = getVobyseq(change.seq);
    bool isPartTaken = !isAdded && before && before->counts > change.changenum && has(withStacks, container);
    if (isPartTaken) before->counts -= change.changenum;
    else put(change.seq, isAdded ? change.vo : nullptr);

    tellOf(container);
    if (container == SequenceUtil::sLinShiBag)
        SendEvent(isAdded ? Add_LinShiBagitem : Delete_LinShiBagitem, change.seq - container - 1);
    if (container == SequenceUtil::sCangKu)
        SendEvent(isAdded ? Events::addwarehouse : Events::SubWareHouseItem, change);
    auto equip = asEquip(change.vo);
    if (isAdded && equip && container == SequenceUtil::YuanBag) offerToWear(equip);
    if (container == SequenceUtil::sbaozang) SendEvent(Events::baozangupdate, change);
}

void ItemDataManager::addEquByCid(int32_t cid) {
    auto equip = asEquip(MoreUtil::getVobycid(cid));
    if (!equip || !equip->part) return;
    auto worn = getDataByPart(equip->part);
    if (worn && equip->part == EqConst::MEDAL) {  // a new medal keeps the enhancement of the previous one
        equip->reglvl = worn->reglvl;
        equip->regnum = worn->regnum;
        equip->regmaxnum = worn->regmaxnum;
    }
    addToOtherBody(equip->part, equip);
}

void ItemDataManager::addToOtherBody(int32_t part, const Equip& equip) {
    auto worn = getDataByPart(part);
    if ((worn ? worn->cid : 0) == (equip ? equip->cid : 0)) return;
    int32_t seq = SequenceUtil::getBodySeq(part);
    if (equip) equip->id = seq;
    put(seq, equip);
    tellOfWorn(part, equip != nullptr);
}

void ItemDataManager::addItemUpdate() { SendEvent(Events::eqdata_update); }
// The windows and red dots that depend on the content of the bag are updated by these events.
void ItemDataManager::bagItemUpdate() {
    for (EventOf<> event : {Events::fubenfubendata, Events::upherodaojudata, Events::upyuanshen_xing}) SendEvent(event);
}
