#include "base/random.h"
#include "features/bosses/hub/BossTiaoZhanMangeS.h"
#include "features/bosses/hub/events.h"
#include "features/bosses/hub/WorldDataMange.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/RouteTarget.h"
#include "meirihuodong_boss_itemUI.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "world/map/MapUtil.h"
#include "world/replication/FlyControl.h"
#include "yongzhezhilu_shijie_listUI.h"
#include "yongzhezhilu_shijieUI.h"
#include "yongzhezhilu_teshuUI.h"

namespace {

using World = WorldDataMange;

constexpr int wantedMark = 4;  // a frame of the clips beside names

World& world() { return session<World>(); }

struct WBossList : meirihuodong_boss_itemUI {
    WBossList() {
        lab_lvl.removeSelf();
        img_kn.index(wantedMark);
    }
    void dataSource(const Value& told) override {
        meirihuodong_boss_itemUI::dataSource(told);
        for (const World::Group& group : world().getListBoss(told.i("tabtype"), told.i("ptype")))
            if (group.stype == told.i("stype")) dataSource(group);
    }
    void dataSource(const World::Group& group) {
        lab_name.text(group.row->s("name"));
        auto wanted = world().getTabData(group.row->i("type"));
        showIf(wanted && wanted->stype == group.stype, img_kn);
    }
};

struct WorldBossListItem : yongzhezhilu_shijie_listUI {
    const uint32_t normal = lab_dj.color();
    World::Place place{};

    WorldBossListItem() {
        img_kn.index(wantedMark);
        click(lab_dm1, &WorldBossListItem::go);
    }
    void dataSource(const Value& told) override {
        yongzhezhilu_shijie_listUI::dataSource(told);
        for (const World::Place& known : world().getBossItemArr(told.i("type"), told.i("ptype")))
            if (known.data->i("scene") == told.i("scenId")) dataSource(known);
    }
    void dataSource(const World::Place& shown) {
        place = shown;
        lab_map.text(place.scename);
        lab_dj.text(place.dece);
        lab_dj.color(place.gobool <= World::OpenForPrice ? normal : Color::RED);
        Html number = colored(place.num ? Color::GREEN_S : Color::RED_S, std::to_string(place.num));
        lab_num.fillIn(number.markup);
        bool isWanted = World::isIn(*place.data, world().qmboss);
        showIf(isWanted, img_kn);
        ObjFilterUtil::showEffect(lab_dm1, isWanted);
    }
    void go() {
        if (!place.data) return;  // a script's row that knows none
        int32_t scene = place.data->i("scene"), wanted = world().qmboss;
        const Value& all = (*place.data)["monster"];
        bool isMarked = place.gobool <= World::OpenForPrice && World::isIn(*place.data, wanted);
        int32_t boss = isMarked ? wanted : all[0].i();
        if (BossTiaoZhanMangeS::walk(scene, boss)) return UIopenManager::closeDialog("yongzhezhilu");
        if (isMarked) {
            int64_t at = 0;
            while (all[at].i() != wanted) ++at;
            fly(scene, at, boss);
        } else if (place.station) {
            BossTiaoZhanMangeS::ride(place.station, place.index, scene, boss);
        } else {
            if (!reachLvl(place.lvl, Aloud)) return;
            fly(scene, std::min(place.data->i("type"), 1), boss);
        }
    }
    // Some rows name who else may be met where a boss lives. From where he lands he goes on to the boss himself.
    void fly(int32_t scene, int64_t list, int32_t boss) const {
        const Value &candidates = (*place.data)["monster2"][list], &elite = table("scene_elite")[scene];
        auto onward = RouteTarget{.scene = scene, .thing = boss}.route();
        if (!candidates.size()) return session<FlyControl>().Fly({.sceneId = scene}, FlyControl::Anywhere, onward);
        int32_t drawn = candidates[std::lround(chance() * static_cast<float>(candidates.size() - 1))].i();
        const Value& cell = elite["path"][0];
        if (any(elite["id"].items(), [&](const Value& one) { return one.i() == drawn; }))
            session<FlyControl>().Fly({.sceneId = scene, .cell = Cell{cell[0].i(), cell[1].i()}}, FlyControl::OnWay,
                                      onward);
    }
};

// World bosses by their tiers, and the temples in which they live.
class WorldBossMian : public yongzhezhilu_shijieUI {
public:
    WorldBossMian() {
        name = "shijie";
        img_kn2.index(wantedMark);
        list_boss.selectHandler(then([this](int) { showPlaces(); }));
        tabs_.addRow(*this, std::max({world().getTabButton(0), world().getTabButton(1), world().getTabButton(2)}));
        addEvent({Events::bossjuanzhou_info, Events::eqdata_update}, &WorldBossMian::upShijieBoss);
        World::setbossnums(lab_shenyu);
        World::setbosstimenums(lab_daojishi);
    }
    void startOver() override { list_boss.selectedIndex(-1); }
    // For scripts: the bosses of another world.
    void setPanelInit(int32_t type) {
        type_ = type;
        if (parent()) addedToStage();
    }
    bool bossOpen() const { return world().getTabData(type_).has_value(); }
    void upShijieBoss() {
        const auto* group = list_boss.selectedItem<World::Group>();
        auto places = group ? world().getBossItemArr(group->stype, type_) : std::vector<World::Place>();
        UIBase3D* door = nullptr;
        list_xx.array<WorldBossListItem>(places);
        for (size_t i = 0; i < places.size() && !door; ++i)
            if (isOnWay(places[i].data->i("scene"))) door = list_xx.getCell(static_cast<int>(i));
        if (door) session<NewbieControl>().show("shijie", static_cast<WorldBossListItem&>(*door).lab_dm1);
        else session<NewbieControl>().removeFormlast("shijie");
    }
    void addedToStage() override {
        constexpr int pause = 5000;  // nobody tells when one is killed or comes back
        doLoop(pause, &WorldBossMian::ask);
        auto wanted = world().getTabData(type_);
        int tab = std::max(std::exchange(session<BossTiaoZhanMangeS>().kfBossIndex, -1), 0);
        if (wanted) tab = wanted->row->i("table");
        bool isClosed = tab && !SystemOpen::PageOpen(name, tab, Silently);
        showIf(wanted && isClosed, img_kn2);
        tabs_.refreashButton();
        for (int i = 0; UIButton* button = tabs_.getBut(i); ++i)
            if (world().getListBoss(i, type_).empty()) button->visible(false);
        tabs_.setindex(isClosed ? 0 : tab, true);
    }
    void removedFromStage() override { clearTimer(&WorldBossMian::ask); }

private:
    // From there a road leads to where the main task is done.
    static bool isOnWay(int32_t scene) {
        auto goal = session<TaskDataManager>().mainRoute();
        return goal && MapUtil::findMapPath(scene, goal->sceneId);
    }
    void ask() { SendEvent(Events::boss_refresh_info, int32_t{BossLives::World}); }
    void selectTab(int tab) {
        if (tab < 0) return;
        auto groups = world().getListBoss(tab, type_);
        auto wanted = world().getTabData(type_);
        int row = indexOf(groups, wanted ? wanted->stype : 0, &World::Group::stype);
        list_boss.array<WBossList>(std::move(groups));
        list_boss.keep(std::max(row, 0));
    }
    void showPlaces() {
        upShijieBoss();
        if (const auto* group = list_boss.selectedItem<World::Group>())
            setAwaditem(award_, dropsToday((*group->row)["kaifuday"], (*group->row)["show"]), {});
    }

    int32_t type_ = 0;  // of the world
    TabPane& tabs_ = add<TabPane>(then(&WorldBossMian::selectTab));
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(item0, 8, 1, SlotLook{.offx = 3});
};

// A second page, for bosses that no server has yet.
struct WorldBossTeShuView : yongzhezhilu_teshuUI {};

const Registered<WorldBossMian, WorldBossTeShuView> worldBossMian;
const OfferMember pageForScripts[] = {
    {"setPanelInit", &WorldBossMian::setPanelInit, 0},
    {"upShijieBoss", &WorldBossMian::upShijieBoss},
    {"bossOpen", &WorldBossMian::bossOpen},
};

}  // namespace
