/*
 * Fills temporary UsData objects, either with equipment for display or with just an id, from which
 * getLongChengIndex() gets the side.
 */
#include "gamedata/playerOf.h"

#include "gamedata/DragVO.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/SequenceUtil.h"

UsData playerOf(int32_t gender, int32_t faction, const std::vector<WornPiece>& worn) {
    constexpr int32_t lastPart = 70;
    UsData player;
    player.gender = gender;
    player.faction = faction;
    for (const WornPiece& piece : worn) {
        // Slots count from sBody, so sBody + 1 is part 1. Slots outside 1 to 70 and a cid of 0 are
        // skipped.
        int32_t part = piece.seq - SequenceUtil::sBody;
        if (part > 0 && part <= lastPart && piece.cid) player.wear(part, asEquip(MoreUtil::getVobycid(piece.cid)));
    }
    return player;
}

int32_t sideOf(int64_t role) {
    UsData player;
    player.id = role;
    return player.getLongChengIndex();
}
