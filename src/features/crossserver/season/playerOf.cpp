/*
 * Turns a finalist's or champion's card into player data, with the worn pieces sorted into
 * numbered places.
 */
#include "features/crossserver/season/playerOf.h"

#include "gamedata/DragVO.h"
#include "gamedata/MoreUtil.h"

UsData playerOf(const PlayerCard& card) {
    constexpr int32_t first = 10001;
    constexpr size_t places = 70;
    UsData player;
    player.gender = card.chengzhusex, player.faction = card.chengzhufun;
    player.eqvoarr.resize(places);
    for (const WornPiece& piece : card.worn) {
        // A seq below 10001 becomes a huge unsigned number, so the single comparison below rejects
        // both ends.
        auto place = static_cast<size_t>(piece.seq - first);
        if (place < places && piece.cid)
            player.eqvoarr[place] = std::dynamic_pointer_cast<EquipVO>(MoreUtil::getVobycid(std::to_string(piece.cid)));
    }
    return player;
}
