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

struct TowerNotices : BaseControl {
    TowerNotices() {
        addEvent(Events::s_tongtiannext, [this](int32_t cleared) { con.Send(climbTower, Aside{cleared}); });
        reply(Events::s_tongtianjihuo, [this](Asked<int32_t> index) {
            session<Tower>().arrkeji.push_back(index);
            SendEvent(Events::s_tongtiankejihuo);
        });
        reply(Events::s_tongtianxinxi, *this, &TowerNotices::setState);
        reply(Events::s_tongtianjoin, [] { SendEvent(Events::s_tongtianstart); });
        refused(Events::s_tongtianjoin,
                [] { SendEvent(Events::s_tongtianstart); });  // a script's window waits for either
        reply(Events::s_tongtiantuichu, [this] { con.Send(Events::s_tongtianxinxi); });
        reply(climbTower, *this, &TowerNotices::nextFloor);
        reply(climbCleared, [] {
            SendEvent(Events::tongtianok);
            open("TongTianTaChengGuan");
        });
        reply(climbFailed, [] { open("TongTianTaShiBai"); });
    }
    void start() override { con.Send(Events::s_tongtianxinxi); }
    static void open(const char* panel) {
        if (MapUtil::here() == MAP_TONGTIAN) UIopenManager::Open({panel, 0, MenuParams::OPEN});
    }

    void setState(const TowerState& state) {
        auto& tower = session<Tower>();
        tower.maxGuan = state.maxGuan;
        tower.jointime = state.jointime;
        tower.guaiwu = state.guaiwu;
        tower.saodang = state.saodang;
        int32_t floor = std::max(state.dangguan, 1);
        bool isThere = MapUtil::here() == MAP_TONGTIAN;  // and fights for that very floor
        session<MapData>().dangguan = floor == state.maxGuan && !isThere ? floor + 1 : floor;
        if (isThere) session<MapSprite>().maplayer2.restId(MapUtil::getEnterid());
        SendEvent(Events::s_tongtiantadatas);
        if (UIopenManager::isOpen("TongTianTa")) SendEvent(Events::s_tongtiangeng);
    }

    // The ground changes under him, and all else stays.
    void nextFloor(Asked<int32_t> cleared) {
        int32_t floor = session<MapData>().dangguan = cleared + 1;
        session<MapSprite>().maplayer2.restId(MapUtil::getEnterid());
        auto& tower = session<Tower>();
        tower.maxGuan = std::max(tower.maxGuan, cleared.value);
        tower.jointime = GlobalConfig::serverSeconds();
        const Value& monsters = Tower::rowOf(floor)["monster_num"];
        if (Tower::rowOf(floor).isNull()) return con.Send(Events::s_tongtianxinxi);
        tower.guaiwu = 0;
        for (const Value& count : monsters.items()) tower.guaiwu += count.i();
        SendEvent(Events::s_tongtiantadatas);
    }
};

const Controller<TowerNotices> towerNotices;
const OfferAs floorCleared("MainSprite.isTongtian", [] { TowerNotices::open("TongTianTaChengGuan"); });

}  // namespace
