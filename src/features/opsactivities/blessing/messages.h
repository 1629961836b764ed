#pragma once
#include "base/lists.h"
#include "base/value.h"
#include "gamedata/ItemCount.h"

#include <algorithm>
#include <cstdint>
#include <vector>

// The state of the money tree (摇钱树) or of the goddess's blessing (女神赐福). In both the player draws prizes.
struct NvShengVo {
    enum Type : int32_t { Tree = 804, Goddess };

    int32_t type = 0;
    int32_t cinum = 0;  // the number of draws; for the goddess the points of blessing that draws have brought
    int32_t zijin = 0;  // the funds from the goddess, which the player exchanges for items
    // For the tree the rewards by the number of draws that they need; `count` isn't 0 when the player has claimed them.
    // For the goddess the exchanged items and how often the player has exchanged them.
    std::vector<ItemCount> taken;
    std::vector<ItemCount> awarlist;   // the treasures of the tree that the player has won
    std::vector<ItemCount> gerenlist;  // all items that he has won

    template <class Stream> void body(Stream& s) {
        s(type, cinum);
        if (type == Goddess) s(zijin);
        s(taken);
        if (type == Tree) s(awarlist);
        s(gerenlist);
    }
    // Whether `taken` has an entry for this key. The entry of a reward that wasn't claimed yet has the value 0.
    bool knows(int32_t key) const { return findIn(taken, key, &ItemCount::cid); }
    int32_t timesOf(int32_t key) const { return fieldOf(taken, key, &ItemCount::cid, &ItemCount::count); }
    Value make() const;  // the record for scripts
};

// The state of the otherworld's treasure (异界宝藏). The player gets a draw for each sum of ingots that he buys.
struct Otherworld {
    int32_t chongzhi = 0;  // the ingots that the player has bought
    int32_t cjnums = 0;    // the draws that he has made
    int32_t bdnums = 0;    // the draws since the last grand prize, which comes after a fixed number of draws
    int32_t qfnums = 0;    // the draws that count for rewards
    struct Taken {
        int32_t dnum = 0, state = 0;
    };
    std::vector<Taken> duilist;  // the claimed rewards, by the number of draws that they need
};
