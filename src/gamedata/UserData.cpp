/*
 * Finds the table rows for the player's VIP level and privilege, and decodes level requirements,
 * where the number's size selects the level compared.
 */
#include "gamedata/UserData.h"

#include "gamedata/Definitions.h"

const Value& UserData::getCurrVip() const { return table("VIP")["vip_item"][vipNum() - 1]; }
const Value& UserData::getCurrTeQuan() const { return table("VIP")["vip_month"][data.tequanLvl - 1]; }

bool hasReached(int32_t level) {
    const PlayerData& player = myself();
    if (level > 10000) return player.lunlvl >= level % 10000;
    return level > 1000 ? player.trangeLvl >= level % 1000 : player.lvl >= level;
}
