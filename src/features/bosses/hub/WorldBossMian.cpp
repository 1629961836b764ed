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

constexpr int wantedMark = 4;  // the frame of the clips that marks the boss to which a task sends the player

World& world() { return session<World>(); }

// A group of world bosses in the list on the left side.
struct WBossList : meirihuodong_boss_itemUI {
    WBossList() {
        lab_lvl.removeSelf();
        img_kn.index(wantedMark);
    }
    // Fills the row from a record that a script has put into its list.
    void dataSource(const Value& record) override {
        meirihuodong_boss_itemUI::dataSource(record);
        for (const World::Group& group : world().getListBoss(record.i("tabtype"), record.i("ptype")))
            if (group.stype == record.i("stype")) dataSource(group);
    }
    void dataSource(const World::Group& group) {
        lab_name.text(group.row->s("name"));
        auto wanted = world().getTabData(group.row->i("type"));
        showIf(wanted && wanted->stype == group.stype, img_kn);
    }
};

// A scene with world bosses, and a button that takes the player there.
struct WorldBossListItem : yongzhezhilu_shijie_listUI {
    const uint32_t normalColor = conditionLabel.color();
    World::Place place{};

    WorldBossListItem() {
        wantedClip.index(wantedMark);
        click(goButton, &WorldBossListItem::go);
    }
    // Fills the row from a record that a script has put into its list.
    void dataSource(const Value& record) override {
        yongzhezhilu_shijie_listUI::dataSource(record);
        for (const World::Place& known : world().getBossItemArr(record.i("type"), record.i("ptype")))
            if (known.data->i("scene") == record.i("scenId")) dataSource(known);
    }
    void dataSource(const World::Place& shownPlace) {
        place = shownPlace;
        sceneLabel.text(place.scename);
        conditionLabel.text(place.dece);
        conditionLabel.color(canEnter() ? normalColor : Color::RED);
        Html number = colored(place.num ? Color::GREEN_S : Color::RED_S, std::to_string(place.num));
        bossesLabel.fillIn(number.markup);
        bool isWanted = World::isIn(*place.data, world().qmboss);
        showIf(isWanted, wantedClip);
        ObjFilterUtil::showEffect(goButton, isWanted);
    }
    bool canEnter() const { return place.gobool == World::Open || place.gobool == World::OpenForPrice; }

    // Takes the player to the boss that a task or a link has named, if it lives in this scene, or else to the first
    // boss of the scene.
    void go() {
        if (!place.data) return;  // a script's row without a known place
        int32_t scene = place.data->i("scene"), namedBoss = world().qmboss;
        const Value& bosses = (*place.data)["monster"];
        bool goesToNamed = canEnter() && World::isIn(*place.data, namedBoss);
        int32_t boss = goesToNamed ? namedBoss : bosses[0].i();
        // In the same scene the player walks.
        if (BossTiaoZhanMangeS::walk(scene, boss)) return UIopenManager::closeDialog("yongzhezhilu");
        if (goesToNamed) {
            int64_t index = 0;
            while (bosses[index].i() != namedBoss) ++index;
            return fly(scene, index, boss);
        }
        if (place.station) return BossTiaoZhanMangeS::ride(place.station, place.index, scene, boss);
        int32_t monsterList = std::min(place.data->i("type"), 1);  // 1 only in the worlds that scripts use
        if (reachLvl(place.lvl, Aloud)) fly(scene, monsterList, boss);
    }
    // Takes the player to the scene, from where he walks on to the boss. The column "monster2" can have lists of
    // monsters. Then a random monster of the list `index` is chosen, and the player goes to the scene only if this
    // monster lives there.
    void fly(int32_t scene, int64_t index, int32_t boss) const {
        const Value& candidates = (*place.data)["monster2"][index];
        const Value& elite = table("scene_elite")[scene];
        auto routeToBoss = RouteTarget{.scene = scene, .thing = boss}.route();
        if (!candidates.size()) return session<FlyControl>().Fly({.sceneId = scene}, FlyControl::Anywhere, routeToBoss);
        int32_t chosen = candidates[std::lround(chance() * static_cast<float>(candidates.size() - 1))].i();
        bool livesThere = any(elite["id"].items(), [&](const Value& monster) { return monster.i() == chosen; });
        if (!livesThere) return;
        const Value& cell = elite["path"][0];
        session<FlyControl>().Fly({.sceneId = scene, .cell = Cell{cell[0].i(), cell[1].i()}}, FlyControl::OnWay,
                                  routeToBoss);
    }
};

// The page with the world bosses: their groups, and the temples in which each group lives.
class WorldBossMian : public yongzhezhilu_shijieUI {
public:
    WorldBossMian() {
        name = "shijie";
        wantedClip.index(wantedMark);
        groupsList.selectHandler(then([this](int) { showPlaces(); }));
        tabs_.addRow(*this, std::max({world().getTabButton(0), world().getTabButton(1), world().getTabButton(2)}));
        addEvent({Events::bossjuanzhou_info, Events::eqdata_update}, &WorldBossMian::upShijieBoss);
        World::setbossnums(scrollsLabel);
        World::setbosstimenums(nextScrollLabel);
    }
    void startOver() override { groupsList.selectedIndex(-1); }
    // Shows the bosses of another world. Only scripts call this.
    void setPanelInit(int32_t type) {
        type_ = type;
        if (parent()) addedToStage();
    }
    bool bossOpen() const { return world().getTabData(type_).has_value(); }
    // Lists the scenes of the selected group. In the first days of a player the guide points at a scene on his way.
    void upShijieBoss() {
        const auto* group = groupsList.selectedItem<World::Group>();
        auto places = group ? world().getBossItemArr(group->stype, type_) : std::vector<World::Place>();
        placesList.array<WorldBossListItem>(places);
        UIBase3D* cell = nullptr;
        for (size_t i = 0; i < places.size() && !cell; ++i)
            if (isOnWay(places[i].data->i("scene"))) cell = placesList.getCell(static_cast<int>(i));
        if (cell) session<NewbieControl>().show("shijie", static_cast<WorldBossListItem&>(*cell).goButton);
        else session<NewbieControl>().removeFormlast("shijie");
    }
    // Selects a tab: the one of the boss that a task or a link has named, or else the one that was requested, or the
    // first. If the player may not see this tab yet, the first one is selected instead.
    void addedToStage() override {
        constexpr int pause = 5000;
        doLoop(pause, &WorldBossMian::ask);
        int& requestedTab = session<BossTiaoZhanMangeS>().kfBossIndex;  // -1 for none
        int tab = std::max(requestedTab, 0);
        requestedTab = -1;
        auto wantedGroup = world().getTabData(type_);
        if (wantedGroup) tab = wantedGroup->row->i("table");
        bool isLocked = tab && !SystemOpen::PageOpen(name, tab, Silently);
        showIf(wantedGroup && isLocked, wantedClip);
        tabs_.refreashButton();
        for (int i = 0; UIButton* button = tabs_.getBut(i); ++i) {
            bool hasBosses = !world().getListBoss(i, type_).empty();
            if (!hasBosses) button->visible(false);
        }
        tabs_.setindex(isLocked ? 0 : tab, true);
    }
    void removedFromStage() override { clearTimer(&WorldBossMian::ask); }

private:
    // Whether a road leads from the scene to the place of the main task.
    static bool isOnWay(int32_t scene) {
        auto goal = session<TaskDataManager>().mainRoute();
        return goal && MapUtil::findMapPath(scene, goal->sceneId);
    }
    // The server doesn't report when a world boss is killed or comes back, so the page asks every few seconds.
    void ask() { SendEvent(Events::boss_refresh_info, int32_t{BossLives::World}); }
    void selectTab(int tab) {
        if (tab < 0) return;
        auto groups = world().getListBoss(tab, type_);
        auto wantedGroup = world().getTabData(type_);
        int wantedRow = indexOf(groups, wantedGroup ? wantedGroup->stype : 0, &World::Group::stype);
        groupsList.array<WBossList>(std::move(groups));
        groupsList.keep(std::max(wantedRow, 0));
    }
    void showPlaces() {
        upShijieBoss();
        if (const auto* group = groupsList.selectedItem<World::Group>())
            setAwaditem(award_, dropsToday((*group->row)["kaifuday"], (*group->row)["show"]), {});
    }

    int32_t type_ = 0;  // the world; only scripts use others than 0
    TabPane& tabs_ = add<TabPane>(then(&WorldBossMian::selectTab));
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 8, 1, SlotLook{.offx = 3});
};

// An empty page for special bosses, which only scripts fill.
struct WorldBossTeShuView : yongzhezhilu_teshuUI {};

const Registered<WorldBossMian, WorldBossTeShuView> worldBossMian;
const OfferMember pageForScripts[] = {
    {"setPanelInit", &WorldBossMian::setPanelInit, 0},
    {"upShijieBoss", &WorldBossMian::upShijieBoss},
    {"bossOpen", &WorldBossMian::bossOpen},
};

}  // namespace
