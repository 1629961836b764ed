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

constexpr int32_t currencies = 50, bagFull = -1406;

int32_t containerOf(int32_t seq) { return SequenceUtil::isBodySeq(seq) ? seq / 100 * 100 : SequenceUtil::GetType(seq); }
// Of the first numbers of the containers it is beyond every end. Worn spirits stand at the number of their part.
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
// The smaller containers: who hears that something in them has changed.
struct Side {
    int32_t container;
    std::vector<EventOf<>> told;
};
const Side sides[] = {
    {SequenceUtil::hunshi, {r_hunshishuzu, Events::updata_hunshuishuzu}},
    {SequenceUtil::nybaoshi, {r_hunshishuzu}},
    {SequenceUtil::shizhuang, {Events::r_shizhuang}},
    {SequenceUtil::YuanXQ, {Events::r_yuanbagdata, Events::up_yuanshentujiantishi}},
    {SequenceUtil::hunshicang, {r_hunshishuju, Events::r_hunshigantan, Events::s_baoshi_listgan}},
    {SequenceUtil::YuanBag, {Events::r_yuanshengtujian, Events::up_yuanshentujiantishi}},
    {SequenceUtil::sZhenbao, {Events::eqZhuLingChange}},
};
void tellOf(int32_t container) {
    for (const Side& side : sides)
        if (side.container == container)
            for (EventOf<> event : side.told) SendEvent(event);
}

// Of these one may take a part of what lies in a place.
constexpr int32_t withPiles[] = {SequenceUtil::sCangKu, SequenceUtil::hunshicang, SequenceUtil::sbaozang};

// Of a pile only as many as have come: for the others it was asked already. When none has, something about it is new.
Item cameOf(const ItemUpdateVO& change) {
    if (equipment(*change.vo) || change.changenum <= 0 || change.changenum >= change.vo->counts) return change.vo;
    auto came = std::make_shared<PropsVO>(*change.vo);
    came->counts = change.changenum;
    return came;
}

// Some things are used at once.
bool usesItself(const Item& came) {
    const PropsVO& item = *came;
    bool isReady = !session<CoolManager>().isCool(item.cid) && session<ItemUses>().ofUse(item) > 0;
    if (equipment(item) || table("item")[item.cid].i("auto_use") <= 0 || !ItemUtil::canUserEq(item) || !isReady)
        return false;
    ItemDataManager::useAll(came);
    Prompts::received(language(170013, item.name));
    return true;
}

// The panels and red dots that count what is in the bag.
constexpr EventOf<> countsBag[] = {Events::fubenfubendata, Events::upherodaojudata, Events::upyuanshen_xing};
template <size_t n> void tell(const EventOf<> (&events)[n]) {
    for (EventOf<> event : events) SendEvent(event);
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
    bool isWorn = SequenceUtil::GetType(seq) == SequenceUtil::sBody;
    return isWorn ? at(EQarr(), static_cast<size_t>(seq - SequenceUtil::sBody - 1))
                  : at(getContainer(SequenceUtil::GetType(seq)), placeOf(seq));
}

Item ItemDataManager::getByserProvse(int32_t seq) const {
    seq = usualSlot(seq);
    return at(getContainer(containerOf(seq)), placeOf(seq));
}

ItemDataManager::Equip ItemDataManager::getDataByPart(int32_t part) const {
    return asEquip(at(EQarr(), static_cast<size_t>(part) - 1));
}

template <class F> int64_t ItemDataManager::sum(F holds) const {
    int64_t all = 0;
    for (const Item& item : itemarr())
        if (item && holds(*item)) all += item->counts;
    return all;
}

template <class F> Items ItemDataManager::entries(F holds) const {
    Items all;
    for (const Item& item : itemarr())
        if (item && holds(*item)) all.push_back(item);
    return all;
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
    return !wanted ? 0 : sum([&](const PropsVO& item) {
        auto* gem = dynamic_cast<const GemVO*>(&item);
        return gem && gem->equip_lvl == wanted->equip_lvl;
    });
}
int64_t ItemDataManager::getGemCntByCid(int32_t cid) const {
    int64_t all = 0;
    for (const Item& item : getContainer(SequenceUtil::hunshicang))
        if (item && item->cid == cid) all += item->counts;
    return all;
}
Items ItemDataManager::getItemArrByItemCid(int32_t cid, bool plain) const {
    return entries([&](const PropsVO& item) { return item.cid == cid && (!plain || isPlain(item)); });
}
// One that he can use, if there is any: others may lie in a trade.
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
    return entries(
        [&](const PropsVO& item) { return kindOf(item) == type && (!forge || (equipment(item) && item.part < 12)); });
}

// Page 0 and 1 of the forge enhance, the next two work on spirits.
Items ItemDataManager::getBodyitem(bool forge, int32_t page) const {
    Items all;
    for (const Item& item : EQarr()) {
        auto* equip = item ? equipment(*item) : nullptr;
        if (!equip) continue;
        bool fits = page <= 1 ? equip->regmaxnum > 0 : page <= 3 && equip->maxzhul > 0;
        if (!forge || fits) all.push_back(item);
    }
    return all;
}

void ItemDataManager::ordered(int32_t answer) {
    constexpr double longest = 10000;  // milliseconds: some orders have no answer
    std::erase_if(given_, [](const Given& one) { return one.answer && CacheTimer::time - one.since > longest; });
    for (Given& one : given_)
        if (!one.answer) {
            one.answer = answer;
            one.since = CacheTimer::time;
        }
}
// Answers come in the order of the orders.
void ItemDataManager::answered(int32_t answer) {
    auto first = std::ranges::find(given_, answer, &Given::answer);
    if (first == given_.end()) return;
    double since = first->since;
    std::erase_if(given_, [=](const Given& one) { return one.answer == answer && one.since == since; });
}
int64_t ItemDataManager::givenAway(int32_t cid) const {
    int64_t all = 0;
    for (const Given& one : given_)
        if (one.cid == cid) all += one.count;
    return all;
}

bool ItemDataManager::isGiven(int32_t seq) const {
    Item item = getByserProvse(seq);
    int64_t all = 0;
    for (const Given& one : given_)
        if (one.answer && item && one.cid == item->cid && (!one.seq || one.seq == seq)) all += one.count;
    return all && all >= item->counts;
}

int32_t ItemDataManager::getRoleEquptNum(int32_t cid) const {
    return static_cast<int32_t>(
        std::ranges::count_if(EQarr(), [&](const Item& item) { return item && item->cid == cid; }));
}

Item ItemDataManager::lastToGo(int32_t cid, int64_t count) const {
    Items all = getItemArrByItemCid(cid);
    drop(all, [this](const Item& item) { return isGiven(item->id); });
    std::ranges::reverse(all);
    std::ranges::stable_sort(all, {}, [](const Item& item) { return ItemUtil::turnOf(*item); });
    for (const Item& item : EQarr())
        if (item && item->cid == cid) all.push_back(item);
    for (const Item& item : all) {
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

// What every class wears alike lies in all three sets.
void ItemDataManager::setContainer(int32_t container, Items items) {
    Items& kept = containers_[container] = std::move(items);
    if (container == SequenceUtil::hunshi) showStones();
    if (!SequenceUtil::isBodySeq(container)) return;
    const Items& first = getEQarrByIndex(0);
    for (size_t place = 0; container != SequenceUtil::sBody && place < first.size(); ++place) {
        constexpr int32_t pearl = 53;  // there is none when the first class has none
        auto part = static_cast<int32_t>(place) + 1;
        if (!EqConst::isBasePart(part) || (!first[place] && part != pearl)) continue;
        kept.resize(std::max(kept.size(), place + 1));
        kept[place] = first[place];
    }
}

void ItemDataManager::put(int32_t seq, const Item& item) {
    size_t place = placeOf(seq);
    if (place >= 1000) return;
    if (!item) session<ZhuLingData>().zhuilingData.erase(seq);  // nothing is left of a stone where it has gone
    auto store = [&](int32_t container) {
        Items& items = containers_[container];
        items.resize(std::max(items.size(), place + 1));
        items[place] = item;
    };
    bool isForAll = SequenceUtil::isBodySeq(seq) && EqConst::isBasePart(seq % 100);
    if (isForAll)
        for (int32_t set : SequenceUtil::funSeqArr) store(set);
    else store(containerOf(seq));
    if (SequenceUtil::isBodySeq(seq)) showWorn();
    if (containerOf(seq) == SequenceUtil::hunshi) showStones();
}

// The player's record has what he wears with his present class.
void ItemDataManager::showWorn() {
    auto& shown = myself().eqvoarr;
    shown.clear();
    for (const Item& item : EQarr()) shown.push_back(asEquip(item));
}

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
        default: return updateSide(change);
    }
}

void ItemDataManager::updateBag(const ItemUpdateVO& change) {
    int32_t seq = usualSlot(change.seq), place = seq - SequenceUtil::sBag - 1;
    Item before = getVobyseq(seq);
    if (change.type == ItemUpdateVO::ADD && change.vo && change.vo->counts > 0) {
        put(seq, change.vo);
        announce(change.vo);
        if (Item came = cameOf(change); !usesItself(came)) cameIntoBag(came, change.tsType);
    } else if (before && change.type == ItemUpdateVO::DEL && before->counts > change.changenum) {
        before->counts -= change.changenum;
        announce(before);
    } else if (before) {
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

// He is told of what he can use or wear.
void ItemDataManager::cameIntoBag(const Item& item, Came reason) {
    if (auto equip = asEquip(item)) {
        if (reason < Came::Silent) offerToWear(equip);
        return;
    }
    bool isNews = reason != Came::Reward && reason != Came::Traded && reason < Came::Silent;
    if (isNews && table("item")[item->cid].i("use_show") > 0 && ItemUtil::canUserEq(*item)) offerToUse(item);
}

void ItemDataManager::updateWorn(const ItemUpdateVO& change) {
    int32_t seq = usualSlot(change.seq);
    if (change.type == ItemUpdateVO::ADD && change.vo) change.vo->id = seq;
    put(seq, change.type == ItemUpdateVO::ADD ? change.vo : nullptr);
    bool isWorn = change.type == ItemUpdateVO::ADD;
    if (SequenceUtil::isBodySeq(seq)) tellOfWorn(seq % 100, isWorn);
    else SendEvent(isWorn ? add_nybodyequipt : delete_nybodyequipt, seq - SequenceUtil::nyBody);
}

void ItemDataManager::tellOfWorn(int32_t part, bool worn) {
    worn ? SendEvent(Events::add_bodyitem, part) : SendEvent(Events::delete_bodyitem, part);
    doOnce(100, &ItemDataManager::addItemUpdate);
    worn ? SendEvent(Events::refreshBagEquBiJiaoAdd, getDataByPart(part))
         : SendEvent(Events::refreshBagEquBiJiaoSub, part);
}

// It stays in the bag until both agree.
void ItemDataManager::updateTrading(const ItemUpdateVO& change) {
    bool came = change.type == ItemUpdateVO::ADD;
    if (came && !offering.empty()) {
        offered_[change.seq] = offering.front();
        offering.erase(offering.begin());
    }
    if (int32_t slot = offered_[change.seq]; SequenceUtil::Check(slot, SequenceUtil::sBag))
        SendEvent(Events::bag_item_is_the_grey, slot, came);
    if (!came) offered_.erase(change.seq);
}

int32_t ItemDataManager::offeredFrom(int32_t seq) const { return valueIn(offered_, seq); }

void ItemDataManager::tradeEnded() {
    offering.clear();
    for (const auto& [seq, slot] : std::exchange(offered_, {})) SendEvent(Events::bag_item_is_the_grey, slot, false);
}

void ItemDataManager::updateSide(const ItemUpdateVO& change) {
    int32_t container = SequenceUtil::GetType(change.seq);
    bool came = change.type == ItemUpdateVO::ADD;
    auto both = [&](EventOf<ItemUpdateVO> add, EventOf<ItemUpdateVO> del) { SendEvent(came ? add : del, change); };
    bool isOffered = container == SequenceUtil::sTrading || container == SequenceUtil::sOtherTrading;
    if (isOffered) session<ZhuLingData>().zhuilingData.erase(change.seq);  // what is in this stone is told behind it
    if (container == SequenceUtil::sTrading) {
        updateTrading(change);
        return both(Events::add_trading_item, Events::delete_trading_item);
    }
    if (container == SequenceUtil::sOtherTrading)
        return both(Events::other_add_trading_item, Events::other_delete_trading_item);
    Item before = getVobyseq(change.seq);
    if (came) put(change.seq, change.vo);
    else if (before && before->counts > change.changenum && has(withPiles, container))
        before->counts -= change.changenum;
    else put(change.seq, nullptr);
    tellOf(container);
    if (container == SequenceUtil::sLinShiBag)
        SendEvent(came ? Add_LinShiBagitem : Delete_LinShiBagitem, change.seq - container - 1);
    if (container == SequenceUtil::sCangKu) both(Events::addwarehouse, Events::SubWareHouseItem);
    auto equip = asEquip(change.vo);
    if (came && equip && container == SequenceUtil::YuanBag) offerToWear(equip);
    if (container == SequenceUtil::sbaozang) SendEvent(Events::baozangupdate, change);
}

void ItemDataManager::addEquByCid(int32_t cid) {
    auto equip = asEquip(MoreUtil::getVobycid(cid));
    if (!equip || !equip->part) return;
    auto worn = getDataByPart(equip->part);
    constexpr int32_t medal = 10;  // a better one keeps how far the last one was enhanced
    if (worn && equip->part == medal)
        std::tie(equip->reglvl, equip->regnum, equip->regmaxnum) =
            std::tie(worn->reglvl, worn->regnum, worn->regmaxnum);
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
void ItemDataManager::bagItemUpdate() { tell(countsBag); }
