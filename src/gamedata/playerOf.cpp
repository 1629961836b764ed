#include "gamedata/playerOf.h"

#include "gamedata/DragVO.h"
#include "gamedata/MoreUtil.h"

UsData playerOf(int32_t gender, int32_t faction, const std::vector<WornPiece>& worn) {
    constexpr int32_t first = 10001;
    constexpr size_t places = 70;
    UsData player;
    player.gender = gender, player.faction = faction;
    player.eqvoarr.resize(places);
    for (const WornPiece& piece : worn) {
        auto place = static_cast<size_t>(piece.seq - first);
        if (place < places && piece.cid)
            player.eqvoarr[place] = std::dynamic_pointer_cast<EquipVO>(MoreUtil::getVobycid(piece.cid));
    }
    return player;
}

int32_t sideOf(int64_t role) {
    UsData player;
    player.id = role;
    return player.getLongChengIndex();
}
