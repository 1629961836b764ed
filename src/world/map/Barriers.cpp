#include "gamedata/Battlefield.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "screens/panels/Here.h"
#include "script/session.h"
#include "world/entities/ThingSprite.h"
#include "world/events.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/map/messages.h"

namespace {

// Closes cells of the map during a battle, so that players can't walk there: the bases of the other sides in the guild
// city, the area behind the dragon in the battle for it, and the parts of the zombies' siege that aren't open yet.
class Barriers : public BaseControl {
public:
    Barriers() {
        addEvent(Events::minmapChangeid, &Barriers::close);
        addEvent(Events::longchengzhanchenginfo, &Barriers::close);
        reply(siegeWaveCame, [this](int32_t wave) {
            if (MapUtil::here() != Map_SangShi) return;
            *openParts_ = wave;
            close();
            mark();
        });
        addEvent(Events::changemapmoster, &Barriers::mark);
    }

private:
    void close() {
        session<MapData>().barriers.clear();
        const Value& battle = table("battle")[Map_LCZC];
        int32_t here = MapUtil::here(), ownSide = myself().getLongChengIndex() - 1;
        if (here == MAP_LONGCHENG) addGroups(battle["ptflag_effect"], [=](int32_t side) { return side != ownSide; });
        bool isDragonAlive = !session<Battlefield>().phase.boosdied;
        if (here == Map_LCZC && isDragonAlive) add(battle["flag_coord"]);
        if (here == Map_SangShi) {
            const Value& parts = table("kf_battle")[Map_SangShi]["arena"]["coord"];
            addGroups(parts, [this](int32_t part) { return part >= *openParts_; });
        }
    }
    // Shows two marks in the zombies' siege: a wall where the next part is still closed, and an arrow that points to
    // the part that was opened last.
    void mark() {
        constexpr int64_t wallId = 590, arrowId = 591;
        if (MapUtil::here() != Map_SangShi) return;
        const Value& arena = table("kf_battle")[Map_SangShi]["arena"];
        const Value &wall = arena["coord_effect"][*openParts_], &arrow = arena["effect"][*openParts_ - 1];
        std::optional<MapPoint> wallPlace, arrowPlace;
        if (wall.size()) wallPlace = {wall[0].d(), wall[1].d()};
        if (arrow.size()) arrowPlace = MapUtil::getRealPosition({arrow[0].i(), arrow[1].i()});
        session<ThingSprite>().addMapeff(wallId, "sswc_m", wallPlace);
        session<ThingSprite>().addMapeff(arrowId, "sswc_jt", arrowPlace, false);
    }
    // Closes the cells of a list that contains their coordinates in turn: x, y, x, y.
    static void add(const Value& cells) {
        for (int64_t i = 0; i + 1 < static_cast<int64_t>(cells.size()); i += 2)
            session<MapData>().barriers.push_back({cells[i].i(), cells[i + 1].i()});
    }
    // Closes the cells of those groups for whose index `isClosed` returns true.
    template <class F> static void addGroups(const Value& groups, F isClosed) {
        for (int32_t i = 0; i < static_cast<int32_t>(groups.size()); ++i)
            if (isClosed(i)) add(groups[i]);
    }

    Here<int32_t> openParts_;  // how many parts of the zombies' siege are open
};

const Controller<Barriers> barriersRow;

}  // namespace
