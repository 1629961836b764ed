#pragma once
#include "base/event.h"
#include "base/Hook.h"
#include "gamedata/ItemRecord.h"
#include "gamedata/SequenceUtil.h"
#include "script/session.h"

#include <map>
#include <set>

// A part of the body on which equipment is worn, and how far the player has enhanced this part.
struct EquptPart {
    int32_t part = 0, reglvl = 0, zhufu = 0;
};

// The client's copy of the player's items. It sends these events when something changes:
//  - "delete_bagitem" with the index in the bag;
//  - "add_bodyitem" and "delete_bodyitem" with the part on which something is worn;
//  - "updateproconts" with the `cid` of an item whose number has changed;
//  - "eqdata_update" after any change of items or money. When many items arrive together, it is sent only once.
// The parameter `seq` is the number of a slot (see SequenceUtil), and `cid` is the id of an item's row, which all items
// of a kind share.
struct ItemDataManager : Owner {
    using Item = std::shared_ptr<PropsVO>;
    using Equip = std::shared_ptr<EquipVO>;
    using Items = std::vector<Item>;

    // The items in a container such as the bag. The index is that of the slot, and empty slots are null.
    const Items& getContainer(int32_t container) const;
    const Items& itemarr() const { return getContainer(SequenceUtil::sBag); }
    // The equipment that the player wears. The index is the part - 1. A player can have up to three classes, and wears
    // a set of equipment with each: EQarr() is that of his present class, and `set` is the index of a class.
    const Items& EQarr() const { return getEQarrByIndex(getFunIndex()); }
    const Items& getEQarrByIndex(size_t set) const;
    static size_t getFunIndex();  // the index of the present class

    // getVobyseq() and getByserProvse() return the item in the slot with this number, or null if the slot is empty.
    // They only differ for equipment that the player wears: getVobyseq() always looks into the set of his present
    // class, and getByserProvse() into the set to which the slot belongs.
    Item getVobyseq(int32_t seq) const;
    Item getByserProvse(int32_t seq) const;
    // The equipment on a part, with the present class.
    Equip getDataByPart(int32_t part) const;

    // How many items of a kind lie in the bag. For ids below 50 it is the amount of a currency. With `plain` enhanced
    // equipment doesn't count.
    int64_t getItemCntByItemCid(int32_t cid, bool plain = false) const;
    // How many items of a kind lie in the bag, without equipment that was changed in any way.
    int64_t getItemDaZaoCid(int32_t cid) const;
    int64_t getSkillBookNum() const;
    // The items of a kind in the bag.
    Items getItemArrByItemCid(int32_t cid, bool plain = false) const;
    // An item of a kind in the bag, preferably one that isn't in use elsewhere. Null if there is none.
    Item getVoByCid(int32_t cid) const;
    // An item of a kind in the temporary bag, or else in the bag. Null if there is none.
    Item getBagItemVoByCid(int32_t cid) const;
    // The items in the bag of an ItemConst::Type. With `forge` only equipment that can be enhanced.
    Items getBagitemBytype(int32_t type, bool forge = false) const;
    Items bagEquip() const { return getBagitemBytype(ItemConst::EQUIP); }
    // The equipment that the player wears. With `forge` only what the given page of the forge can improve.
    Items getBodyitem(bool forge = false, int32_t page = 0) const;
    int32_t getRoleEquptNum(int32_t cid) const;  // how many items of a kind the player wears
    // When the server uses up `count` items of a kind, this is the last one that it takes. First it takes those in the
    // bag, and then those that the player wears. Null if he has too few.
    Item lastToGo(int32_t cid, int64_t count) const;

    int32_t bagMaxLen() const { return static_cast<int32_t>(itemarr().size()); }
    int32_t userItemNum() const;  // the number of occupied slots in the bag
    // Whether the bag has no free slot, or wouldn't have one after `more` further items have come.
    // isBagfallAndMessage() also shows the player a message if it is full.
    bool IsBagfall(int32_t more = 0) const { return userItemNum() + more >= bagMaxLen(); }
    bool isBagfallAndMessage(int32_t more = 0) const;
    void upDatebagLen(int32_t length);

    // The following functions are only called by downloaded scripts. Most of them count items.
    int64_t getItemHeItemCid(int32_t cid, int32_t reglvl) const;  // items that are enhanced up to `reglvl`
    int64_t getItemEQLvl(int32_t jielvl, int32_t below, int32_t reglvl) const;  // equipment with tiers from jielvl on
    int64_t getItemBaoshiNum(int32_t cid) const;                                // gems with the level of this one
    int64_t getGemCntByCid(int32_t cid) const;                                  // gems in the bag for stones
    static int64_t getOpenNeedMoney(int32_t slots);                             // the price of more slots for the bag

    // Called when the server has sent the content of a container, or a change to one slot.
    void setContainer(int32_t container, Items items);
    void update(const ItemUpdateVO& change);
    // Puts new wings or a new medal on the player's body, because the server sends no change for them.
    void addEquByCid(int32_t cid);
    // Puts equipment on a part, for all classes of the player. Null takes it off.
    void addToOtherBody(int32_t part, const Equip& equip);
    // Sends the events for an item whose properties have changed.
    void announce(const Item& item);
    // Updates the player's record with what he wears, after he has changed his class.
    void showWorn();
    // The slots of the bag whose items the player has offered in a trade, until the server confirms each.
    std::vector<int32_t> offering;
    // The slot of the bag from which an offered item comes. `seq` is its slot in the trade.
    int32_t offeredFrom(int32_t seq) const;
    void tradeEnded();  // forgets the offered items, and shows those in the bag normally again

    std::vector<EquptPart> EquptPartArr, heroPartArr;  // the enhanced parts of the player and of his hero
    // Which windows are open that take items from the bag: the storage, the guild's storage and the trade. The tooltips
    // of items have a button for them.
    bool cangku = false, hanghuicangku = false, jiaoyi = false;
    std::set<int32_t> greyed;  // slots of the bag whose items are in use elsewhere, for example in a trade
    // The containers that the server is sorting now. Until it has sent the new order, the client doesn't know which
    // item lies in which slot.
    std::set<int32_t> sorting;
    int32_t order = 0;  // grows each time a container is sorted, so that older slot numbers can be recognized
    bool isSorting(int32_t seq) const { return sorting.contains(SequenceUtil::GetType(seq)); }
    bool isGrey(int32_t seq) const { return greyed.contains(seq) || isSorting(seq); }

    // A command may use up items. From then on heldOf() doesn't count them any more, although the server hasn't
    // answered yet. takes() is called before the command is sent. OwnSlot does this for items in commands. Other code
    // only has to call it for a command that names no slot, if the server would buy missing items.
    void takes(int32_t cid, int64_t count, int32_t seq = 0) { given_.push_back({cid, count, seq}); }
    // ordered() is called when the command was sent, and answered() when its answer has arrived. `answer` is the number
    // of the message with the answer.
    void ordered(int32_t answer);
    void answered(int32_t answer);
    // How many items of a kind are used up by commands without an answer.
    int64_t givenAway(int32_t cid) const;
    // Whether such commands use up all items in a slot. Then another item may lie there soon.
    bool isGiven(int32_t seq) const;

    // Implemented by the windows that offer the player to wear or use a new item, and by the code that uses items.
    static inline Hook<void(const Equip& equip)> offerToWear{"offerToWear"};
    static inline Hook<void(const Item& item)> offerToUse{"offerToUse"};
    static inline Hook<void(const Item& item)> use{"use"};        // uses one item of those in the slot
    static inline Hook<void(const Item& item)> useAll{"useAll"};  // uses as many as possible at once

private:
    // sum() returns the number of items in the bag for which `holds` returns true, and entries() the items themselves.
    template <class F> int64_t sum(F holds) const;
    template <class F> Items entries(F holds) const;

    void put(int32_t seq, const Item& item);
    void showStones();
    void updateBag(const ItemUpdateVO& change);
    void updateWorn(const ItemUpdateVO& change);
    void updateOther(const ItemUpdateVO& change);
    void updateTrading(const ItemUpdateVO& change);
    void offer(const Item& item, Came reason);
    void tellOfWorn(int32_t part, bool worn);
    void addItemUpdate();
    void bagItemUpdate();

    // Items that a command uses up.
    struct Given {
        int32_t cid;
        int64_t count;
        int32_t seq;
        int32_t answer = 0;  // the number of the command's answer; 0 until the command was sent
        double since = 0;    // when the command was sent
    };
    std::vector<Given> given_;
    std::map<int32_t, Items> containers_;
    std::map<int32_t, int32_t> offered_;  // from slots of the trade to the slots of the bag from which the items come
};

// How many items of a kind the player has, without those that a command is using up. For ids below 50 the amount of a
// currency.
inline int64_t heldOf(int32_t cid) {
    const auto& store = session<ItemDataManager>();
    return std::max<int64_t>(store.getItemCntByItemCid(cid) - store.givenAway(cid), 0);
}
// The equipment that the player wears on a part with his present class; null for none.
inline ItemDataManager::Equip wornAt(int32_t part) { return session<ItemDataManager>().getDataByPart(part); }
