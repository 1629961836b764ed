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

// Cells that battles close: what belongs to other sides, what a dragon guards, and the parts of a siege that open one
// after the other. Lists of them are x, y, x, y and so on.
class Barriers : public BaseControl {
public:
    Barriers() {
        addEvent(Events::minmapChangeid, &Barriers::close);
        addEvent(Events::longchengzhanchenginfo, &Barriers::close);
        reply(siegeWaveCame, [this](int32_t stage) {
            if (MapUtil::here() == Map_SangShi) {
                *stage_ = stage;
                close();
                mark();
            }
        });
        addEvent(Events::changemapmoster, &Barriers::mark);
    }

private:
    void close() {
        session<MapData>().barriers.clear();
        const Value& battle = table("battle")[Map_LCZC];
        int32_t here = MapUtil::here(), own = myself().getLongChengIndex() - 1;
        if (here == MAP_LONGCHENG) addGroups(battle["ptflag_effect"], [=](int32_t side) { return side != own; });
        if (here == Map_LCZC && !session<Battlefield>().phase.boosdied) add(battle["flag_coord"]);
        if (here == Map_SangShi)
            addGroups(table("kf_battle")[Map_SangShi]["arena"]["coord"],
                      [this](int32_t part) { return part >= *stage_; });
    }
    // In the siege: the wall that is closed next, and an arrow to the part that has opened last.
    void mark() {
        if (MapUtil::here() != Map_SangShi) return;
        const Value& arena = table("kf_battle")[Map_SangShi]["arena"];
        const Value &wall = arena["coord_effect"][*stage_], &way = arena["effect"][*stage_ - 1];
        std::optional<MapPoint> atWall, atWay;
        if (wall.size()) atWall = {wall[0].d(), wall[1].d()};
        if (way.size()) atWay = MapUtil::getRealPosition({way[0].i(), way[1].i()});
        session<ThingSprite>().addMapeff(590, "sswc_m", atWall);
        session<ThingSprite>().addMapeff(591, "sswc_jt", atWay, false);
    }
    static void add(const Value& cells) {
        for (int64_t i = 0; i + 1 < static_cast<int64_t>(cells.size()); i += 2)
            session<MapData>().barriers.push_back({cells[i].i(), cells[i + 1].i()});
    }
    template <class F> static void addGroups(const Value& groups, F isClosed) {
        for (int32_t i = 0; i < static_cast<int32_t>(groups.size()); ++i)
            if (isClosed(i)) add(groups[i]);
    }

    Here<int32_t> stage_;  // parts of the siege that are open
};

const Controller<Barriers> barriersRow;

}  // namespace
