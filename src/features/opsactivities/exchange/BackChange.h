#pragma once
#include "base/lists.h"
#include "gamedata/Definitions.h"

// For what equipment of the second class is exchanged, by the tables. Client and server go by the same.
struct BackChange {
    struct Target {
        int32_t cid = 0, limit = 0;  // 0 without one; how often for each part
    };
    // Of those in the row for its level, the piece that suits the player.
    static Target getCanUse(int32_t cid, int32_t secondClass, int32_t gender) {
        const Value& piece = table("item")[cid];
        for (const Value& row : table("back_change")[piece.i("part")].items()) {
            if (piece.i("lvl") < row["level"][0].i() || piece.i("lvl") > row["level"][1].i()) continue;
            for (const Value& id : row["item_id"].items())
                if (suits(id.i(), secondClass, gender)) return {id.i(), row.i("limit_num")};
            break;
        }
        return {};
    }
    static bool isExchangeable(int32_t cid, int32_t secondClass, int32_t gender) {
        const Value &piece = table("item")[cid], &rows = table("back_change")[piece.i("part")];
        return rows.size() && secondClass && piece.i("type") < 100 && suits(cid, secondClass, gender) &&
               piece.i("lvl") >= rows[0]["level"][0].i() && piece.i("lvl") <= rows.items().back()["level"][1].i();
    }

private:
    static bool suits(int32_t cid, int32_t secondClass, int32_t gender) {
        const Value& item = table("item")[cid];
        return item.i("job") == secondClass && (!item.i("sex") || item.i("sex") == gender);
    }
};
