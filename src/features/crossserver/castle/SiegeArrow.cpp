#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "screens/Watcher.h"
#include "world/entities/ThingSprite.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

namespace {

// On the field in front of the castle, an arrow on the ground points to the gate while the siege is running.
class SiegeArrow : public Owner {
public:
    SiegeArrow() {
        addEvent(Events::changemapmoster, &SiegeArrow::upDateTolVekEff);
        follow(*this, &DateUtil::GongChengState).tell([this](DateUtil::Window) { upDateTolVekEff(); });
    }

private:
    void upDateTolVekEff() {
        constexpr int effectId = 6000;
        bool isShown = MapUtil::here() == MAP_TOLVEK_B && DateUtil::GongChengState() == DateUtil::Running;
        const Value& terms = table("league_battle")[MAP_TOLVEK];
        const Value& cell = terms["jiantouweizhi"];
        auto position = isShown ? std::optional(MapUtil::getRealPosition({cell[0].i(), cell[1].i()})) : std::nullopt;
        session<ThingSprite>().addMapeff(effectId, terms.s("jiantou"), position);
    }
};

const Controller<SiegeArrow> siegeArrow;

}  // namespace
