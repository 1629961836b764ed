#pragma once
#include "base/value.h"
#include "gamedata/Cell.h"

#include <algorithm>
#include <optional>

// On some cells of a map one gains more than on others. The tables list those of each kind, from kind 1 on, as x and y
// in turn.
struct Spots {
    // 0 for a place that is like any other.
    static int kindAt(const Value& kinds, Cell cell, int range = 0) {
        for (int kind = 1; kind < static_cast<int>(kinds.size()) + 1; ++kind)
            for (int i = 0; i < count(kinds[kind]); ++i)
                if (Cell spot = at(kinds[kind], i);
                    std::abs(spot.x - cell.x) <= range && std::abs(spot.y - cell.y) <= range)
                    return kind;
        return 0;
    }
    // One of a kind, by a number from 0 to 1.
    static std::optional<Cell> pick(const Value& kind, float luck) {
        if (!count(kind)) return {};
        return at(kind, std::min(static_cast<int>(luck * static_cast<float>(count(kind))), count(kind) - 1));
    }

private:
    static int count(const Value& kind) { return static_cast<int>(kind.size()) / 2; }
    static Cell at(const Value& kind, int i) { return {kind[i * 2].i(), kind[i * 2 + 1].i()}; }
};
