#pragma once
#include "base/value.h"
#include "net/Message.h"

#include <cstdint>
#include <vector>

struct FoundItem {
    int32_t itemId = 0, itemNum = 0;
};

// The player's position on the stairs of prizes.
struct RiseState {
    int32_t dangwei = 1;               // the row of the table "back_gaosheng"
    int32_t czmoney = 0, xhmoney = 0;  // the ingots that the player has bought, and how many of them draws have used
    int32_t ceng = 0;                  // the step on which the player stands, from 0 to 3
    std::vector<FoundItem> jilu;       // the items that he has won
};

struct Climbed {
    int32_t unused1 = 0, unused2 = 0;
};

// A cell that the player has opened, with the items that were in it.
struct OpenCell {
    int32_t index = 0;
    std::vector<FoundItem> items;
};
struct BoardNumber {
    int32_t index = 0;  // the board
    int32_t value = 0;
};
// The state of the boards with covered cells.
struct SeekState {
    int32_t dangwei = 0;                        // the row of the table "back_baozang"
    std::vector<std::vector<OpenCell>> boards;  // the open cells of each board
    std::vector<BoardNumber> dajian;            // the item id of each board's grand prize
    std::vector<BoardNumber> chongzhi;          // how often the player has reset each board

    Value make() const;  // the record for scripts
};
inline constexpr Command<SeekState()> askSeeking{103010};

// Opens a cell. With `reset` all cells of the board are covered again, and with `refresh` it gets another grand prize.
struct SeekAction {
    int32_t board = 0, cell = 0, reset = 0, refresh = 0;
};
