#pragma once
#include "base/event.h"
#include "base/Hook.h"
#include "gamedata/ItemRecord.h"
#include "gamedata/SequenceUtil.h"
#include "script/session.h"

#include <map>
#include <set>

// A place where equipment is worn, and how far it was enhanced.
struct EquptPart {
    int32_t part = 0, reglvl = 0, zhufu = 0;
};

// The player's own items, as the server has them. Whoever shows some follows the events: "delete_bagitem" (the place in
// the bag), "add_bodyitem" and "delete_bodyitem" (the part), "updateproconts" (the id in the catalogue), and
// "eqdata_update" for any of them and for money: once after a burst of what has come, and for each that has gone.
struct ItemDataManager : Owner {
    using Item = std::shared_ptr<PropsVO>;
    using Equip = std::shared_ptr<EquipVO>;
    using Items = std::vector<Item>;

    // What lies in a container, by its places from 0; empty ones are null. See SequenceUtil.
    const Items& getContainer(int32_t container) const;
    const Items& itemarr() const { return getContainer(SequenceUtil::sBag); }
    // What is worn, by part - 1: with the present class, and with the first to third one.
    const Items& EQarr() const { return getEQarrByIndex(getFunIndex()); }
    const Items& getEQarrByIndex(size_t set) const;
    static size_t getFunIndex();  // of the present class among those that the player has

    // By the number of a slot. What is worn counts with the present class, or with getByserProvse() with any.
    Item getVobyseq(int32_t seq) const;
    Item getByserProvse(int32_t seq) const;
    Equip getDataByPart(int32_t part) const;

    // How much the player has; ids below 50 are money. `plain` leaves out equipment that was enhanced.
    int64_t getItemCntByItemCid(int32_t cid, bool plain = false) const;
    int64_t getItemDaZaoCid(int32_t cid) const;  // without any that was worked on in any way
    int64_t getSkillBookNum() const;
    Items getItemArrByItemCid(int32_t cid, bool plain = false) const;
    Item getVoByCid(int32_t cid) const;
    Item getBagItemVoByCid(int32_t cid) const;  // looks into the temporary bag first
    Items getBagitemBytype(int32_t type, bool forge = false) const;
    Items bagEquip() const { return getBagitemBytype(ItemConst::EQUIP); }
    Items getBodyitem(bool forge = false, int32_t page = 0) const;
    int32_t getRoleEquptNum(int32_t cid) const;  // how many of them are worn
    // When so many of a kind are used up, the one that goes last: behind all that lie in the bag comes what he wears.
    Item lastToGo(int32_t cid, int64_t count) const;

    int32_t bagMaxLen() const { return static_cast<int32_t>(itemarr().size()); }
    int32_t userItemNum() const;
    bool IsBagfall(int32_t more = 0) const { return userItemNum() + more >= bagMaxLen(); }
    bool isBagfallAndMessage(int32_t more = 0) const;
    void upDatebagLen(int32_t length);

    // Only scripts ask for these.
    int64_t getItemHeItemCid(int32_t cid, int32_t reglvl) const;
    int64_t getItemEQLvl(int32_t jielvl, int32_t below, int32_t reglvl) const;
    int64_t getItemBaoshiNum(int32_t cid) const;  // gems of the same level
    int64_t getGemCntByCid(int32_t cid) const;    // in the bag of stones
    static int64_t getOpenNeedMoney(int32_t slots);

    // A whole container came, or a change to a slot.
    void setContainer(int32_t container, Items items);
    void update(const ItemUpdateVO& change);
    // Shows an item of the catalogue as worn, before the server tells of it: wings, medals. And what he wears there
    // with all his classes, or nothing any more.
    void addEquByCid(int32_t cid);
    void addToOtherBody(int32_t part, const Equip& equip);
    // Something about an item has changed, and not its number.
    void announce(const Item& item);
    // Another class is the present one.
    void showWorn();
    // What the player puts into a trade, by its slots in the bag, until the server has put it there; and where a thing
    // in the trade comes from.
    std::vector<int32_t> offering;
    int32_t offeredFrom(int32_t seq) const;
    void tradeEnded();  // what he had offered is his own again, or gone

    std::vector<EquptPart> EquptPartArr, heroPartArr;  // "up_equipt_partdate" tells which: 0, and 1 of the hero
    // Screens that take items out of the bag while they are open: tips have buttons for them.
    bool cangku = false, hanghuicangku = false, jiaoyi = false;
    std::set<int32_t> greyed;  // slots of the bag whose items are in use elsewhere
    // Containers that get another order: until it is here nobody knows what lies where. The number counts the orders.
    std::set<int32_t> sorting;
    int32_t order = 0;
    bool isSorting(int32_t seq) const { return sorting.contains(SequenceUtil::GetType(seq)); }
    bool isGrey(int32_t seq) const { return greyed.contains(seq) || isSorting(seq); }

    // What an order takes is his no more, and is left out of heldOf() until the server has answered. Whoever sends one
    // that names no slot says it just before, where the server would buy what is missing.
    void takes(int32_t cid, int64_t count, int32_t seq = 0) { given_.push_back({cid, count, seq}); }
    void ordered(int32_t answer);
    void answered(int32_t answer);
    int64_t givenAway(int32_t cid) const;
    bool isGiven(int32_t seq) const;  // all that lies there: by now it may be something else

    // Who offers the player what has come; they enter themselves.
    static inline Hook<void(const Equip& equip)> offerToWear{"offerToWear"};
    static inline Hook<void(const Item& item)> offerToUse{"offerToUse"};
    static inline Hook<void(const Item& item)> use{"use"};        // one of them
    static inline Hook<void(const Item& item)> useAll{"useAll"};  // all that can be used together

private:
    template <class F> int64_t sum(F holds) const;
    template <class F> Items entries(F holds) const;

    void put(int32_t seq, const Item& item);
    void showStones();
    void updateBag(const ItemUpdateVO& change);
    void updateWorn(const ItemUpdateVO& change);
    void updateSide(const ItemUpdateVO& change);
    void updateTrading(const ItemUpdateVO& change);
    void cameIntoBag(const Item& item, Came reason);
    void tellOfWorn(int32_t part, bool worn);
    void addItemUpdate();
    void bagItemUpdate();

    struct Given {
        int32_t cid;
        int64_t count;
        int32_t seq;
        int32_t answer = 0;  // to the order; 0 while that is being written
        double since = 0;
    };
    std::vector<Given> given_;
    std::map<int32_t, Items> containers_;
    std::map<int32_t, int32_t> offered_;  // by slots of the trade, from which one of the bag
};

// How much the player has of an item, and what he wears at a part.
inline int64_t heldOf(int32_t cid) {
    const auto& store = session<ItemDataManager>();
    return std::max<int64_t>(store.getItemCntByItemCid(cid) - store.givenAway(cid), 0);
}
inline ItemDataManager::Equip wornAt(int32_t part) { return session<ItemDataManager>().getDataByPart(part); }
