#pragma once
#include "base/lists.h"
#include "base/value.h"
#include "gamedata/ItemCount.h"

#include <algorithm>
#include <cstdint>
#include <vector>

// How far the player is with the money tree or with the goddess.
struct NvShengVo {
    enum Type : int32_t { Tree = 804, Goddess };

    int32_t type = 0;
    int32_t cinum = 0;                // draws; of the goddess the blessing
    int32_t zijin = 0;                // funds that she gave
    std::vector<ItemCount> taken;     // rewards by the draws that they want, or exchanged items, and how often
    std::vector<ItemCount> awarlist;  // of the tree: what was won out of its pool
    std::vector<ItemCount> gerenlist;

    template <class Stream> void body(Stream& s) {
        s(type, cinum);
        if (type == Goddess) s(zijin);
        s(taken);
        if (type == Tree) s(awarlist);
        s(gerenlist);
    }
    bool knows(int32_t key) const {  // also what wasn't taken yet
        return findIn(taken, key, &ItemCount::cid);
    }
    int32_t timesOf(int32_t key) const { return fieldOf(taken, key, &ItemCount::cid, &ItemCount::count); }
    Value make() const;  // as scripts know it
};

// The treasure of the otherworld, whose draws come with ingots that are bought.
struct Otherworld {
    int32_t chongzhi = 0, cjnums = 0;  // ingots that were bought, and draws that were made
    int32_t bdnums = 0;                // draws towards the grand prize that is certain
    int32_t qfnums = 0;                // draws towards rewards
    struct Taken {
        int32_t dnum = 0, state = 0;
    };
    std::vector<Taken> duilist;  // rewards by the draws that they want
};
