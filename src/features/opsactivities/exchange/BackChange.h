#pragma once
#include "base/lists.h"
#include "gamedata/Definitions.h"

// The rules for exchanging equipment of the player's second class for better equipment. The client and the server use
// the same rules, which are in the table "back_change".
struct BackChange {
    // The piece that the player gets, and how often he can exchange equipment for the same part of the body. `cid` is 0
    // when there is no such piece.
    struct Target {
        int32_t cid = 0, limit = 0;
    };
    // The table has a row for each range of levels, with the pieces for all classes.
    static Target getCanUse(int32_t cid, int32_t secondClass, int32_t gender) {
        const Value& piece = table("item")[cid];
        for (const Value& row : table("back_change")[piece.i("part")].items()) {
            bool isInRange = firstLevel(row) <= piece.i("lvl") && piece.i("lvl") <= lastLevel(row);
            if (!isInRange) continue;
            for (const Value& id : row["item_id"].items())
                if (suits(id.i(), secondClass, gender)) return {id.i(), row.i("limit_num")};
            break;
        }
        return {};
    }
    // Whether a piece can be exchanged. `secondClass` is 0 when the player has no second class.
    static bool isExchangeable(int32_t cid, int32_t secondClass, int32_t gender) {
        const Value &piece = table("item")[cid], &rows = table("back_change")[piece.i("part")];
        constexpr int32_t firstOtherType = 100;  // the types below are equipment
        if (!rows.size() || !secondClass || piece.i("type") >= firstOtherType) return false;
        if (!suits(cid, secondClass, gender)) return false;
        return piece.i("lvl") >= firstLevel(rows[0]) && piece.i("lvl") <= lastLevel(rows.items().back());
    }

private:
    static int32_t firstLevel(const Value& row) { return row["level"][0].i(); }
    static int32_t lastLevel(const Value& row) { return row["level"][1].i(); }
    static bool suits(int32_t cid, int32_t secondClass, int32_t gender) {
        const Value& item = table("item")[cid];
        return item.i("job") == secondClass && (!item.i("sex") || item.i("sex") == gender);
    }
};
