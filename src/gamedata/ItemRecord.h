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
        switch (ItemConst::getItemtype(std::to_string(cid))) {
            case ItemConst::EQUIP:
            case ItemConst::MOUNTS: return s(counts, bind, reglvl, qlvl, jianding, lucky, exp_qiu, never, chongzhu);
            case ItemConst::PROPS:
            case ItemConst::GEM: return s(counts, bind, exp_qiu, exp_ci, exp_vipci);
            default: return s.stop();
        }
    }

    // The item itself. Null when the id doesn't stand for one.
    std::shared_ptr<PropsVO> make() const;
};

// The place of an item in its container, from 0. Below 0 when its number stands for no slot.
int32_t slotIndex(const PropsVO& item);
