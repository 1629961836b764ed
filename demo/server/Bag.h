#pragma once
#include "base/Rows.h"
#include "Due.h"
#include "features/items/bag/messages.h"
#include "gamedata/SequenceUtil.h"
#include "Role.h"

struct SlotCount;

namespace demo {

// What somebody can have once is noted before he gets it, and Refused{} is thrown when he asks again: in a list of all
// that he has had, or in a number that stands for the last of it.
void book(std::vector<int32_t>& had, int32_t what);
void book(int32_t& had, int32_t what);

// What a character has: items by the numbers of their slots, and money. The client hears of every change by itself.
class Bag {
public:
    static constexpr const char* saved = "bag";
    explicit Bag(Role& role);
    template <class S> void body(S& s) {
        int32_t length = 0;  // of the bag and the warehouse: they go by the privileges now
        s(slots_, length, length, boundIngots, money, points, hasWorn_, raised_);
    }

    // By ids of the catalogue; those below 100 are money and points.
    // What finds no room comes by letter. Without a container each goes where its kind lies.
    void give(int32_t cid, int64_t count = 1, Came how = Came::Found, int32_t container = 0, bool isBound = false);
    // One that was worked on keeps what it has.
    void give(const ItemRecord& item, Came how);
    // For what he may have later: Refused{} is thrown when there is no room.
    void pack(int32_t cid, int64_t count = 1, Came how = Came::Found, bool isBound = false);
    void pack(const ItemRecord& item, Came how);
    // Refused{} is thrown when fewer are there, and says what is missing. Of several kinds all go, or none.
    void spend(int32_t cid, int64_t count = 1, Went how = Went::Spent);
    void spend(const std::vector<ItemCount>& all);
    void mustHave(int32_t cid, int64_t count) const;
    // Vouchers stand in for ingots, and go first: they don't buy everything. This is for where they don't count.
    void spendIngots(int64_t count, Went how = Went::Spent);
    int64_t vouchersFor(int64_t ingots) const;  // how many of so many would be paid with them
    // For who decides himself what follows: they return false, and change nothing, when there is no room or fewer are
    // there.
    [[nodiscard]] bool add(int32_t cid, int64_t count = 1, Came how = Came::Found, int32_t container = 0,
                           bool isBound = false);
    [[nodiscard]] bool put(const ItemRecord& item, Came how);
    [[nodiscard]] bool remove(int32_t cid, int64_t count = 1, Went how = Went::Spent);
    // Lists, as tables have them.
    void reward(const Value& items, const Value& counts, Came how = Came::Reward, bool isBound = false);
    // The same for what waits until he asks for it, once: see book(). Without room for it he may ask later.
    template <class Had>
    void claim(Had& had, int32_t what, const Value& items, const Value& counts, Came how = Came::Reward) {
        checkRoom(items, counts);
        takeDue(role_, [&] { book(had, what); });
        reward(items, counts, how);
    }
    int64_t count(int32_t cid) const;
    bool hasRoom(int32_t slots = 1, int32_t container = SequenceUtil::sBag) const;
    // For lists of tables, so many times. The second throws Refused{}.
    bool hasRoomFor(const Value& items, const Value& counts, int64_t times = 1, bool isBound = false) const;
    void checkRoom(const Value& items, const Value& counts) const;

    // By slots. Refused{} is thrown for what isn't there or can't be done.
    const ItemRecord& at(int32_t seq) const;
    const ItemRecord* inSlot(int32_t seq) const { return const_cast<Bag*>(this)->find(seq); }
    const ItemRecord* worn(int32_t part) const;
    void take(int32_t seq, int32_t count, Went how);
    // All of them or none, whichever of them are named twice. Only what comes back from here was handed over.
    std::vector<ItemRecord> take(const std::vector<SlotCount>& slots, Went how);
    void move(int32_t seq, int32_t count, int32_t container);  // to its first free slot
    void change(const ItemRecord& item);                       // in its slot, and the client hears of it
    void keep(const ItemRecord& item);                         // the same, where the answer says it
    void fill(int32_t seq, int32_t amount);                    // a bottle, up to there
    void split(int32_t seq, int32_t count);
    void swap(int32_t seq, int32_t other);
    void sort(int32_t container);
    void wear(int32_t seq);
    void takeOff(int32_t seq);
    void end(int32_t seq);  // it was for a while only; the next one of its kind has its level
    // At once, in place of what was worn there, or in the slot that is named.
    void wearNew(int32_t cid, int32_t seq = 0);
    // The same for what his client puts on by itself, when it hears in another way which one it is now.
    void grow(int32_t cid);
    // The slot in which he wears such a part: weapons and clothes belong to one of his classes, by default the present.
    int32_t placeOf(int32_t part, int32_t job = 0) const;
    void tellMoney(int64_t earned = 0);  // points for equipment
    void changeWorn();                   // what is worn looks or counts in another way now
    void swapSets();                     // his first two classes have changed places

    ContainerList list(int32_t container) const;
    // Grows with all that comes, goes or changes: it is as before when a command was refused.
    int64_t changes() const { return changes_; }
    // What all that is worn adds to the character, by the numbers of attributes.
    std::vector<double> property() const;
    // Puts what can be seen of it into the record, which others get to see.
    void dress();

    static constexpr int32_t treasuryLength = 150;  // what draws bring waits there
    static constexpr int32_t spiritsLength = 175;
    int64_t boundIngots = 0, money = 0, points = 0;  // the last for equipment

private:
    struct Purse;
    int64_t* purse(int32_t cid);
    int32_t capacity(int32_t container) const;
    int32_t slotsFor(const ItemRecord& thing, int64_t count, int32_t container) const;
    int32_t freeSlot(int32_t container) const;
    int32_t wearerOf(const EquipVO& equip);
    int32_t weakestOf(int32_t part, int32_t job);  // the place where it is most of use
    void cameOff(const ItemRecord& item);
    void prolong(ItemRecord worn, const ItemRecord& by);
    ItemRecord* find(int32_t seq);
    // Puts the item into its slot and tells the client that `changed` pieces have come.
    void store(const ItemRecord& item, int32_t changed, Came how);
    void came(ItemRecord item, int32_t changed, Came how);
    void went(int32_t seq, int32_t changed, Went how);

    Role& role_;
    std::map<int32_t, ItemRecord> slots_;
    std::map<int32_t, int64_t> emptied_;               // slots, and when by Server::now()
    std::map<int32_t, std::vector<int32_t>> hasWorn_;  // with each of his classes
    std::map<int32_t, int32_t> raised_;                // levels of outfits that have ended
    int64_t changes_ = 0;
};

// The second when a thing is over, INT32_MAX for what stays. Whoever hands it on asks: its new owner would have
// nothing.
int32_t keepsUntil(const ItemRecord& item);

// Whether he is the one whom a thing is meant for, of those that are there for each class and gender. Each set of
// equipment belongs to one of his classes, whichever he plays at the moment.
bool isFor(const Role& role, int32_t cid);

// All that is known of it, to compare it with.
std::string stateOf(const ItemRecord& item);

// Runs whenever a character wears something else: who counts attributes enters himself here, at the end of his file.
struct OnWear : ManyRows<OnWear, void (*)(Role& role)> {
    using ManyRows::ManyRows;
};

// What a new item of some kind begins with: it changes the record.
struct OnMade : ManyRows<OnMade, void (*)(ItemRecord& item)> {
    using ManyRows::ManyRows;
};

// What an item's record says that isn't kept with it: it is filled in each time that the client is told of it.
struct OnRecord : ManyRows<OnRecord, void (*)(Role& role, ItemRecord& item)> {
    using ManyRows::ManyRows;
};

// What the client must hear besides, whenever it is told of items. Nothing comes or goes here, nor in OnHeld, because
// somebody may be going through the bag: what follows from it happens behind the command, see Server::after().
struct OnTold : ManyRows<OnTold, void (*)(Role& role, const std::vector<ItemRecord>& items)> {
    using ManyRows::ManyRows;
};

// Runs when an item has come into a bag or gone out of it.
struct OnHeld : ManyRows<OnHeld, void (*)(Role& role, int32_t cid)> {
    using ManyRows::ManyRows;
};

// What covers the equipment that can be seen: it changes the record behind Bag::dress().
struct OnDress : ManyRows<OnDress, void (*)(Role& role)> {
    using ManyRows::ManyRows;
};

// What else adds to the character's attributes, as Bag::property() counts them.
struct OnProperty : ManyRows<OnProperty, Value (*)(Role& role)> {
    using ManyRows::ManyRows;
};

// Points that others keep, such as experience (5): what Bag::add() does with them.
struct OnGain : Rows<OnGain, int32_t, void (*)(Role& role, int64_t count)> {
    using Rows::Rows;
};

// In the battle against the dead the client has other numbers for its bag and for what it wears. What lies at home is
// out of reach there, and the other way round: Refused{} is thrown for it.
int32_t usualSlot(const Role& role, OwnSlot slot);
bool isOutOfReach(const Role& role, int32_t told);
int32_t toldSlot(const Role& role, int32_t seq);

// Takes so many of an item; what is missing is paid for as the mall sells it. Refused{} when neither is possible.
void useUp(Role& role, int32_t cid, int32_t count);

// What using a thing does, by the name of its effect, and how many of them are of use to him now: no more are used up.
// Nor are those for whose contents he has no room. All throw Refused when it can't be used here at all.
struct Use {
    int64_t (*helps)(Role& role, const Value& effect);
    void (*does)(Role& role, const Value& effect, int32_t count);
    int64_t (*fits)(Role& role, const Value& effect);
};
struct OnUse : Rows<OnUse, std::string, Use> {
    OnUse(const char* effect, decltype(Use::helps) helps, decltype(Use::does) does, decltype(Use::fits) fits = always,
          std::source_location at = std::source_location::current())
        : Rows(effect, {helps, does, fits}, at) {}

    static int64_t always(Role&, const Value&) { return INT32_MAX; }
    static int64_t once(Role&, const Value&) { return 1; }  // a second one at the same time would do nothing more
};

}  // namespace demo
