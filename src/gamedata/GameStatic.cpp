#include "gamedata/GameStatic.h"

#include "base/lists.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"

namespace {

enum { GuildPackets = 14, GuildCity = 58 };  // activities: values of the column "sort"
constexpr int32_t cityStation = 450;         // the player is taken there to the place of his side in the siege
constexpr int32_t firstBattlefield = 30001;  // scenes with smaller numbers are dungeons

}  // namespace

// Leads the player to the activity in a row of the table "activity", if his level is high enough.
void GameStatic::sendes(const Value& row) {
    constexpr int32_t tooFewRebirths = 21018, levelTooLow = 18057;  // texts
    int32_t level = row.i("level"), sort = row.i("sort");
    bool needsRebirths = level > 1000;  // 1002 means two rebirths
    if (!hasReached(level))
        return Prompts::alert(needsRebirths ? language(tooFewRebirths, level % 1000) : language(levelTooLow, level));

    constexpr int32_t dicePage = 2;  // of the window with the guild's red packets
    if (needsRebirths && sort == GuildPackets) hongbaoIndex = dicePage;
    // The column "open" contains either the number of a scene or an instruction with commas.
    std::string open = row.s("open");
    bool isScene = open.find(',') == open.npos;
    if (isScene) {
        int32_t scene = row.i("open");
        if (scene >= firstBattlefield) SendEvent(Events::into_Battlefield, scene);
        else SendEvent(Events::s_jinrufuben, scene);
        return;
    }
    if (!needsRebirths && sort == GuildCity) Prompts::chuansong(cityStation, myself().getLongChengIndex() - 1);
    else Prompts::exeStr(open);
}

bool GameStatic::isPersonalBoss(int32_t id) {
    constexpr int32_t forVip[] = {23800, 23900, 24000, 24100, 24200};
    return (id >= 22000 && id <= 23500) || has(forVip, id);
}
