#pragma once
#include "gamedata/DragVO.h"
#include "gamedata/ItemConst.h"

// An item as all messages carry it.
struct ItemRecord {
    int32_t seq = 0, cid = 0;  // its slot, see SequenceUtil, and its row
    int32_t counts = 1, bind = 0;
    int32_t exp_qiu = 0, exp_ci = 0, exp_vipci = 0;
    int32_t reglvl = 0, qlvl = 0, jianding = 0, lucky = 0, never = 0;  // of equipment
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
    // The item itself. Null when the id doesn't stand for one.
    std::shared_ptr<PropsVO> make() const;
};

// As others see what somebody wears: all of it is equipment, whatever its number says.
struct WornRecord : ItemRecord {
    template <class Stream> void body(Stream& s) {
        s(seq, cid);
        equipment(s);
    }
};

// Why an item came or went. The player is told by the words of the texts 10171 and 10172 at that place; some changes
// pass in silence.
enum class Came : int32_t { Found, Bought, Reward, Picked, Back, Made, Prize, Traded, Mailed, Silent };
enum class Went : int32_t { Silent, Sold, Moved, Spent, Dropped, Merged, HandedIn, Traded, Used };

// What happened to an item in one of the player's containers.
struct ItemUpdateVO {
    enum Type { ADD, DEL };
    Type type = ADD;
    Came tsType{};  // why, when it came
    int32_t seq = 0, changenum = 0;
    std::shared_ptr<PropsVO> vo;  // as it is now, when it came or changed
};

// The battleground of survival has a bag and equipment of its own. There they stand in for the usual ones.
int32_t usualSlot(int32_t seq);

// The place of an item in its container, from 0. Below 0 when its number stands for no slot.
int32_t slotIndex(const PropsVO& item);
