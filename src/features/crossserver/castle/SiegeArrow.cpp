#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "screens/Watcher.h"
#include "world/entities/ThingSprite.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

namespace {

// Before the castle an arrow on the ground shows where it is stormed, as long as it is.
class SiegeArrow : public Owner {
public:
    SiegeArrow() {
        addEvent(Events::changemapmoster, &SiegeArrow::upDateTolVekEff);
        follow(*this, &DateUtil::GongChengState).tell([this](DateUtil::Window) { upDateTolVekEff(); });
    }

private:
    void upDateTolVekEff() {
        bool isWanted = MapUtil::here() == MAP_TOLVEK_B && DateUtil::GongChengState() == DateUtil::Running;
        const Value &row = table("league_battle")[MAP_TOLVEK], &cell = row["jiantouweizhi"];
        auto place = isWanted ? std::optional(MapUtil::getRealPosition({cell[0].i(), cell[1].i()})) : std::nullopt;
        session<ThingSprite>().addMapeff(6000, row.s("jiantou"), place);
    }
};

const Controller<SiegeArrow> siegeArrow;

}  // namespace
