#pragma once
#include "gamedata/DragVO.h"
#include "gamedata/ItemConst.h"

// An item in a message. The fields have the same meaning as those of PropsVO and EquipVO.
struct ItemRecord {
    int32_t seq = 0, cid = 0;  // the slot (see SequenceUtil) and the id of the row
    int32_t counts = 1, bind = 0;
    int32_t exp_qiu = 0, exp_ci = 0, exp_vipci = 0;
    int32_t reglvl = 0, qlvl = 0, jianding = 0, lucky = 0, never = 0;  // only for equipment
    std::vector<Washed> chongzhu;

    template <class Stream> void body(Stream& s) {
        s(seq, cid);
        switch (kind()) {
            case ItemConst::EQUIP:
            case ItemConst::MOUNTS: return equipment(s);
            case ItemConst::PROPS:
            case ItemConst::GEM: return plain(s);
        }
    }
    template <class Stream> void equipment(Stream& s) {
        s(counts, bind, reglvl, qlvl, jianding, lucky, exp_qiu, never, chongzhu);
    }
    template <class Stream> void plain(Stream& s) { s(counts, bind, exp_qiu, exp_ci, exp_vipci); }

    int32_t kind() const { return ItemConst::getItemtype(cid); }
    // Creates the item. Null when `cid` is not the id of an item.
    std::shared_ptr<PropsVO> make() const;
};

// Equipment that another player wears. It is always sent with the fields of equipment, whatever its `cid` is.
struct WornRecord : ItemRecord {
    template <class Stream> void body(Stream& s) {
        s(seq, cid);
        equipment(s);
    }
};

// Why the player got or lost an item. The value is also the index of the word in the texts 10171 and 10172 by which the
// player is told. He isn't told of changes with the value Silent.
enum class Came : int32_t { Found, Bought, Reward, Picked, Back, Made, Prize, Traded, Mailed, Silent };
enum class Went : int32_t { Silent, Sold, Moved, Spent, Dropped, Merged, HandedIn, Traded, Used };

// A change to a slot in one of the player's containers.
struct ItemUpdateVO {
    enum Type { ADD, DEL };  // an item was added or has changed; an item or some of a stack were removed
    Type type = ADD;
    Came tsType{};                   // why it was added
    int32_t seq = 0, changenum = 0;  // the slot, and the number of added or removed items
    std::shared_ptr<PropsVO> vo;     // the new content of the slot; only for ADD
};

// In the zombies' siege the player has a separate bag and separate equipment. The client shows them in place of the
// usual ones, so this converts the number of a slot there to that of the usual slot. Other numbers are returned
// unchanged.
int32_t usualSlot(int32_t seq);

// The index of an item in its container. Negative when the item lies in no slot.
int32_t slotIndex(const PropsVO& item);
