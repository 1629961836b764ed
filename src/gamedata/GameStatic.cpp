#include "gamedata/GameStatic.h"

#include "base/lists.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"

namespace {

enum { GuildPackets = 14, GuildCity = 58 };
constexpr int32_t cityStation = 450;  // its places are those of the sides in the siege
constexpr int32_t firstBattlefield = 30001;

}  // namespace

void GameStatic::sendes(const Value& row) {
    int32_t level = row.i("level"), sort = row.i("sort");
    bool isRebirth = level > 1000;
    if (!hasReached(level)) return Prompts::alert(isRebirth ? language(21018, level % 1000) : language(18057, level));
    if (isRebirth && sort == GuildPackets) hongbaoIndex = 2;
    std::string open = row.s("open");
    if (open.find(',') == open.npos) {
        int32_t place = row.i("open");
        return place >= firstBattlefield ? SendEvent(Events::into_Battlefield, place)
                                         : SendEvent(Events::s_jinrufuben, place);
    }
    if (!isRebirth && sort == GuildCity) Prompts::chuansong(cityStation, myself().getLongChengIndex() - 1);
    else Prompts::exeStr(open);
}

bool GameStatic::isPersonalBoss(int32_t id) {
    constexpr int32_t forVip[] = {23800, 23900, 24000, 24100, 24200};
    return (id >= 22000 && id <= 23500) || has(forVip, id);
}
