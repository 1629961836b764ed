#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "script/session.h"
#include "session/hud/events.h"
#include "world/entities/SceneEffect.h"
#include "world/entities/ThingSprite.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

namespace {

// Before the castle an arrow on the ground shows where it is stormed, as long as it is.
class SiegeArrow : public Owner {
public:
    SiegeArrow() {
        addEvent(Events::changemapmoster, &SiegeArrow::upDateTolVekEff);
        addEvent(Events::up_tolvek_state, &SiegeArrow::upDateTolVekEff);
    }

private:
    void upDateTolVekEff() {
        constexpr ThingKey key{AnKind::T_EFFECT, 6000};
        auto& scene = session<ThingSprite>();
        Thing* shown = scene.getThing(key);
        bool isWanted = MapUtil::here() == MAP_TOLVEK_B && DateUtil::GongChengState() == DateUtil::Running;
        if (isWanted == (shown != nullptr)) return;
        if (shown) return scene.removeThing(*shown);
        const Value& row = table("league_battle")[MAP_TOLVEK];
        MapPoint place = MapUtil::getRealPosition({row["jiantouweizhi"][0].i(), row["jiantouweizhi"][1].i()});
        auto data = std::make_shared<ThingData>();
        data->kind = AnKind::EFFECT, data->id = key.id, data->cid = row.s("jiantou"), data->actiontype = 1;
        data->px = static_cast<int16_t>(place.x), data->py = static_cast<int16_t>(place.y);
        scene.addThing(make<SceneEffect>(data));
    }
};

const Controller<SiegeArrow> entered;

}  // namespace
