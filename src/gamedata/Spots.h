#pragma once
#include "base/value.h"
#include "gamedata/Cell.h"

#include <algorithm>
#include <optional>

// In some scenes there are cells on which the player gets more experience or points than elsewhere. There are several
// kinds of them, numbered from 1. A table contains the cells of each kind as a list [x, y, x, y, ...].
struct Spots {
    // Returns the kind of special cell on which a player at `cell` stands. With `range` special cells that are up to so
    // many cells away count as well. 0 if there is none.
    static int kindAt(const Value& kinds, Cell cell, int range = 0) {
        for (int kind = 1; kind <= static_cast<int>(kinds.size()); ++kind)
            for (int i = 0; i < count(kinds[kind]); ++i) {
                Cell spot = at(kinds[kind], i);
                bool isNear = std::abs(spot.x - cell.x) <= range && std::abs(spot.y - cell.y) <= range;
                if (isNear) return kind;
            }
        return 0;
    }
    // Returns a random cell of a kind. `luck` is a random number from 0 to 1, which chooses the cell. Empty if the kind
    // has no cells.
    static std::optional<Cell> pick(const Value& kind, float luck) {
        if (!count(kind)) return {};
        int index = static_cast<int>(luck * static_cast<float>(count(kind)));
        return at(kind, std::min(index, count(kind) - 1));
    }

private:
    // A kind is a list [x, y, x, y, ...]. count() returns the number of cells in it, and at() the cell with the index
    // `i`.
    static int count(const Value& kind) { return static_cast<int>(kind.size()) / 2; }
    static Cell at(const Value& kind, int i) { return {kind[i * 2].i(), kind[i * 2 + 1].i()}; }
};
