#include "config/GlobalConfig.h"
#include "gamedata/Scenes.h"
#include "gamedata/Tower.h"
#include "net/BaseControl.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "world/map/MapData.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"

namespace {

// Receives the messages about the tower (通天塔), in which the player fights on one floor after the other.
struct TowerNotices : BaseControl {
    // Listens to what the player does in the tower, and to the answers of the server.
    TowerNotices() {
        reply(Events::s_tongtianxinxi, *this, &TowerNotices::setState);
        // The player climbs to the next floor, has cleared his floor, has failed there, or has left the tower.
        addEvent(Events::s_tongtiannext, [this](int32_t cleared) { con.Send(climbTower, Aside{cleared}); });
        reply(climbTower, *this, &TowerNotices::nextFloor);
        reply(climbCleared, [] {
            SendEvent(Events::tongtianok);
            open("TongTianTaChengGuan");
        });
        reply(climbFailed, [] { open("TongTianTaShiBai"); });
        reply(Events::s_tongtiantuichu, [this] { con.Send(Events::s_tongtianxinxi); });
        hearForScripts();
    }
    // The windows of scripts wait for these events: the server has answered whether the player may enter the tower, or
    // he has activated a technology.
    void hearForScripts() {
        reply(Events::s_tongtianjoin, [] { SendEvent(Events::s_tongtianstart); });
        refused(Events::s_tongtianjoin, [] { SendEvent(Events::s_tongtianstart); });
        reply(Events::s_tongtianjihuo, [](Asked<int32_t> technology) {
            session<Tower>().arrkeji.push_back(technology);
            SendEvent(Events::s_tongtiankejihuo);
        });
    }
    void start() override { con.Send(Events::s_tongtianxinxi); }
    static void open(const char* panel) {
        if (MapUtil::here() == MAP_TONGTIAN) UIopenManager::Open({panel, 0, MenuParams::OPEN});
    }

    // Stores the player's progress in the tower. `dangguan` is the floor on which he fights, or outside of the tower
    // the one that he will enter next.
    void setState(const TowerState& state) {
        auto& tower = session<Tower>();
        tower.maxGuan = state.maxGuan;
        tower.jointime = state.jointime;
        tower.guaiwu = state.guaiwu;
        tower.saodang = state.saodang;
        int32_t floor = std::max(state.dangguan, 1);
        bool isInTower = MapUtil::here() == MAP_TONGTIAN, isCleared = floor == state.maxGuan;
        session<MapData>().dangguan = isCleared && !isInTower ? floor + 1 : floor;
        if (isInTower) session<MapSprite>().maplayer2.restId(MapUtil::getEnterid());  // the ground of this floor
        SendEvent(Events::s_tongtiantadatas);
        if (UIopenManager::isOpen("TongTianTa")) SendEvent(Events::s_tongtiangeng);
    }

    // The player climbs to the next floor. The scene stays the same and only gets another ground.
    void nextFloor(Asked<int32_t> cleared) {
        int32_t floor = cleared + 1;
        session<MapData>().dangguan = floor;
        session<MapSprite>().maplayer2.restId(MapUtil::getEnterid());
        auto& tower = session<Tower>();
        tower.maxGuan = std::max(tower.maxGuan, cleared.value);
        tower.jointime = GlobalConfig::serverSeconds();
        const Value& row = Tower::rowOf(floor);
        bool hasFloor = !row.isNull();
        if (!hasFloor) return con.Send(Events::s_tongtianxinxi);  // asks the server for the player's progress
        tower.guaiwu = 0;                                         // the monsters that are left
        for (const Value& count : row["monster_num"].items()) tower.guaiwu += count.i();
        SendEvent(Events::s_tongtiantadatas);
    }
};

const Controller<TowerNotices> towerNotices;
const OfferAs floorCleared("MainSprite.isTongtian", [] { TowerNotices::open("TongTianTaChengGuan"); });

}  // namespace
