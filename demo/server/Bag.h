#pragma once
#include "base/Rows.h"
#include "Due.h"
#include "features/items/bag/messages.h"
#include "gamedata/SequenceUtil.h"
#include "Role.h"

struct SlotCount;

namespace demo {

// Stores that the player gets a reward which he can only get once. Throws Refused{} if he already has it. `had` is the
// list of all rewards that he has got, or the number of the last one.
void book(std::vector<int32_t>& had, int32_t what);
void book(int32_t& had, int32_t what);

// The items and the money of a character. The items are stored by the numbers of their slots. This covers the bag, the
// warehouse and the equipment that he wears. Each change is sent to the player's client at once.
class Bag {
public:
    static constexpr const char* saved = "bag";
    explicit Bag(Role& role);
    template <class S> void body(S& s) {
        // The sizes of the bag and the warehouse in old files. Now they depend on the player's privileges.
        int32_t length = 0;
        s(slots_, length, length, boundIngots, money, points, hasWorn_, raised_);
    }

    // The functions from here to checkRoom() name an item by its id in the table "item". Ids below 100 are kinds of
    // money and points.
    // Gives the player items. If the bag has no room, they are sent to him by mail. With container 0 each item goes
    // into the container for its kind.
    void give(int32_t cid, int64_t count = 1, Came how = Came::Found, int32_t container = 0, bool isBound = false);
    // Gives the player one particular item, which keeps its improvements. If the bag has no room, it is sent by mail.
    void give(const ItemRecord& item, Came how);
    // Gives the player items that he could also get later. If the bag has no room, this throws Refused{} instead of
    // sending them by mail.
    void pack(int32_t cid, int64_t count = 1, Came how = Came::Found, bool isBound = false);
    void pack(const ItemRecord& item, Came how);
    // Takes items or money from the player. Throws Refused{} with a text about what is missing if he has too little.
    // The list is taken completely or not at all.
    void spend(int32_t cid, int64_t count = 1, Went how = Went::Spent);
    void spend(const std::vector<ItemCount>& price);
    // Throws Refused{} with a text about what is missing if the player has too little. Takes nothing.
    void mustHave(int32_t cid, int64_t count) const;
    // Takes ingots, but no vouchers for ingots. In most shops a voucher is worth an ingot, and spend() uses the
    // vouchers first. This function is for prices that can't be paid with vouchers.
    void spendIngots(int64_t count, Went how = Went::Spent);
    int64_t vouchersFor(int64_t ingots) const;  // how many vouchers spend() would use for this price
    // add() and put() give the player items, and remove() takes some from him. They return false and change nothing if
    // the bag has no room, or if the player has too few.
    [[nodiscard]] bool add(int32_t cid, int64_t count = 1, Came how = Came::Found, int32_t container = 0,
                           bool isBound = false);
    [[nodiscard]] bool put(const ItemRecord& item, Came how);
    [[nodiscard]] bool remove(int32_t cid, int64_t count = 1, Went how = Went::Spent);
    // Gives the player a reward from two columns of a table: the ids of the items, and how many there are of each.
    void reward(const Value& items, const Value& counts, Came how = Came::Reward, bool isBound = false);
    // Gives the player a reward that he can only claim once, and stores that he has it, see book(). Throws Refused{} if
    // the bag has no room. Then the player can claim the reward later.
    template <class Had>
    void claim(Had& had, int32_t what, const Value& items, const Value& counts, Came how = Came::Reward) {
        checkRoom(items, counts);
        takeDue(role_, [&] { book(had, what); });
        reward(items, counts, how);
    }
    // Returns how many of these items are in the bag. Vouchers count as ingots.
    int64_t count(int32_t cid) const;
    // Whether the container has at least `slots` free slots.
    bool hasRoom(int32_t slots = 1, int32_t container = SequenceUtil::sBag) const;
    // Whether the bag has room for `times` times this reward. The parameters are two columns of a table: the ids of the
    // items, and how many there are of each. checkRoom() throws Refused{} if it has no room for one.
    bool hasRoomFor(const Value& items, const Value& counts, int64_t times = 1, bool isBound = false) const;
    void checkRoom(const Value& items, const Value& counts) const;

    // The functions from here on name an item by the number of its slot. They throw Refused{} if the slot is empty or
    // if the action isn't allowed.
    const ItemRecord& at(int32_t seq) const;
    // The item in this slot, and the equipment on this part of the body. Null if there is none.
    const ItemRecord* inSlot(int32_t seq) const { return const_cast<Bag*>(this)->find(seq); }
    const ItemRecord* worn(int32_t part) const;
    // Removes items from a slot.
    void take(int32_t seq, int32_t count, Went how);
    // Removes items from several slots, or throws Refused{} and removes nothing. A slot may be named twice. Returns the
    // removed items, so the caller hands over these and not what the client has named.
    std::vector<ItemRecord> take(const std::vector<SlotCount>& slots, Went how);
    // Moves items to the first free slot of another container.
    void move(int32_t seq, int32_t count, int32_t container);
    // Replaces the item in the slot `item.seq`. change() sends it to the client. keep() doesn't, because the answer to
    // the player's command contains the change.
    void change(const ItemRecord& item);
    void keep(const ItemRecord& item);
    // Changes how much a bottle contains.
    void fill(int32_t seq, int32_t amount);
    // Moves `count` items of a stack to a free slot.
    void split(int32_t seq, int32_t count);
    // Exchanges the contents of two slots.
    void swap(int32_t seq, int32_t other);
    void sort(int32_t container);
    // Puts equipment on, and takes it off.
    void wear(int32_t seq);
    void takeOff(int32_t seq);
    // Removes equipment whose time is over. The next piece of its kind gets its level.
    void end(int32_t seq);
    // Creates an item and puts it on at once. It replaces the equipment in the slot `seq`, or on its part of the body
    // if `seq` is 0.
    void wearNew(int32_t cid, int32_t seq = 0);
    // Replaces equipment that grows by its next level. The item isn't sent to the client, which gets it from another
    // message.
    void grow(int32_t cid);
    // The slot for equipment on this part of the body. With each class the player wears other weapons and clothes, so
    // the slot also depends on the class `job`. 0 is the present class.
    int32_t placeOf(int32_t part, int32_t job = 0) const;
    void tellMoney(int64_t earned = 0);  // sends all money. `earned` are new points for equipment
    void changeWorn();  // updates the look and the attributes of the character after his equipment has changed
    void swapSets();    // exchanges the equipment of the player's first and second class, which have changed places

    // All items in a container.
    ContainerList list(int32_t container) const;
    // Counts the changes of the bag. Peer checks with it that a refused command has changed nothing.
    int64_t changes() const { return changes_; }
    // The attributes that the character gets from his equipment. The index is the number of the attribute.
    std::vector<double> property() const;
    // Writes the visible equipment into the character's record, which other players get.
    void dress();

    static constexpr int32_t treasuryLength = 150;   // the container for prizes of the lottery
    static constexpr int32_t spiritsLength = 175;    // the container for equipment of spirits
    int64_t boundIngots = 0, money = 0, points = 0;  // `points` buy equipment

private:
    int64_t* purse(int32_t cid);  // where this kind of money is stored, or null
    void gainMoney(int32_t cid, int64_t count, Came how);
    int32_t capacity(int32_t container) const;
    // Returns how many free slots are needed for `count` items like `thing`. Some of them fit into the existing stacks.
    int32_t slotsFor(const ItemRecord& thing, int64_t count, int32_t container) const;
    int32_t freeSlot(int32_t container) const;
    void removeItems(int32_t cid, int64_t count, Went how);
    int32_t wearerOf(const EquipVO& equip);
    int32_t wearingSlot(int32_t part, int32_t job);
    int32_t whyNobodyWears(const EquipVO& equip) const;
    void putOn(ItemRecord item, int32_t place);
    // The slot for a new piece of equipment. Rings are worn in pairs, so this is the slot of the weaker ring, or a free
    // one.
    int32_t weakestOf(int32_t part, int32_t job);
    void cameOff(const ItemRecord& item);
    void prolong(ItemRecord worn, const ItemRecord& by);
    ItemRecord* find(int32_t seq);
    // Puts the item into its slot and tells the client that `changed` pieces have come.
    void store(const ItemRecord& item, int32_t changed, Came how);
    void came(ItemRecord item, int32_t changed, Came how);
    void went(int32_t seq, int32_t changed, Went how);

    Role& role_;
    std::map<int32_t, ItemRecord> slots_;
    std::map<int32_t, int64_t> emptied_;  // when a slot was emptied, by Server::now()
    // The ids of the equipment that he has taken off, by the class with which he had worn it.
    std::map<int32_t, std::vector<int32_t>> hasWorn_;
    std::map<int32_t, int32_t> raised_;  // the levels of outfits whose time is over, by their ids
    int64_t changes_ = 0;
};

// The time at which an item disappears, in seconds, or INT32_MAX if it doesn't. Code that gives an item to another
// player checks it, because he would get nothing for an item whose time is over.
int32_t keepsUntil(const ItemRecord& item);

// Whether an item is for one of the player's classes and for his gender. Many rewards exist in a version for each
// class. The class that he plays at the moment doesn't matter.
bool isFor(const Role& role, int32_t cid);

// All fields of the record as bytes. Two items are equal if this is equal.
std::string stateOf(const ItemRecord& item);

// Called when a character's equipment has changed. A feature that depends on it registers a function.
struct OnWear : ManyRows<OnWear, void (*)(Role& role)> {
    using ManyRows::ManyRows;
};

// Called for each new item. The functions set the first values of a kind of item in the record.
struct OnMade : ManyRows<OnMade, void (*)(ItemRecord& item)> {
    using ManyRows::ManyRows;
};

// Called before an item is sent to the client. The functions fill in fields of the record that aren't saved with the
// item.
struct OnRecord : ManyRows<OnRecord, void (*)(Role& role, ItemRecord& item)> {
    using ManyRows::ManyRows;
};

// Called when items were sent to the client. The functions send further data about them. They must not change the bag,
// because their caller may be iterating over it. The same holds for OnHeld. Changes are made after the command, see
// Server::after().
struct OnTold : ManyRows<OnTold, void (*)(Role& role, const std::vector<ItemRecord>& items)> {
    using ManyRows::ManyRows;
};

// Called when the player has got or lost an item.
struct OnHeld : ManyRows<OnHeld, void (*)(Role& role, int32_t cid)> {
    using ManyRows::ManyRows;
};

// Called at the end of Bag::dress(). The functions write what hides the visible equipment into the character's record,
// such as an outfit.
struct OnDress : ManyRows<OnDress, void (*)(Role& role)> {
    using ManyRows::ManyRows;
};

// Called by Bag::property(). The functions return further attributes of the character.
struct OnProperty : ManyRows<OnProperty, Value (*)(Role& role)> {
    using ManyRows::ManyRows;
};

// Points that aren't stored in the bag, such as experience (5). The key is their id. Bag::add() calls the function with
// the number of points.
struct OnGain : Rows<OnGain, int32_t, void (*)(Role& role, int64_t count)> {
    using Rows::Rows;
};

// In the zombies' siege the player has a separate bag and separate equipment. The client names their slots by other
// numbers than the server. usualSlot() converts the client's number to that of the server, and toldSlot() does the
// opposite. isOutOfReach() returns true if the slot belongs to the usual bag during the siege, or to the siege at any
// other time. usualSlot() throws Refused{} for such a slot.
int32_t usualSlot(const Role& role, OwnSlot slot);
bool isOutOfReach(const Role& role, int32_t told);
int32_t toldSlot(const Role& role, int32_t seq);

// Takes items from the player. If he has too few, he pays the mall's price for the missing ones. Throws Refused{} if he
// has too little money as well.
void useUp(Role& role, int32_t cid, int32_t count);

// The effect of an item that the player uses. It is registered as an OnUse, with the name that the effect has in the
// table "prop" as the key. All functions throw Refused{} if the item can't be used at the moment.
struct Use {
    // Returns how many items are useful to the player now. No more are used up.
    int64_t (*helps)(Role& role, const Value& effect);
    // Carries out the effect of `count` items.
    void (*does)(Role& role, const Value& effect, int32_t count);
    // Returns how many items the player can open, because he has room for their contents.
    int64_t (*fits)(Role& role, const Value& effect);
};
struct OnUse : Rows<OnUse, std::string, Use> {
    OnUse(const char* effect, decltype(Use::helps) helps, decltype(Use::does) does, decltype(Use::fits) fits = always,
          std::source_location at = std::source_location::current())
        : Rows(effect, {helps, does, fits}, at) {}

    static int64_t always(Role&, const Value&) { return INT32_MAX; }
    static int64_t once(Role&, const Value&) { return 1; }  // for effects that a second item wouldn't change
};

}  // namespace demo
