#include "base/lists.h"
#include "features/dungeons/FubenDataControl.h"
#include "features/guidepanels/host/events.h"
#include "features/tasks/tracker/events.h"
#include "gamedata/Battlefield.h"
#include "gamedata/Scenes.h"
#include "screens/panels/events.h"
#include "screens/panels/Here.h"
#include "screens/widgets/slideAtEdge.h"
#include "script/Extension.h"
#include "script/Offer.h"
#include "script/Screen.h"
#include "velm/Box.h"
#include "velm/Tween.h"
#include "velm/UILayout.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

namespace {

// What guides the player through places of special kinds, by their scenes, or by the hundred that a scene belongs to.
const struct {
    int32_t scene;
    Screen<UIBase3D> panel;
} panels[] = {
    {1, "TaskGuideLudra"},
    {5, "TaskPelMarShanZhuangView"},
    {6, "TaskBirNaMiJingView"},
    {100, "DupTaskView"},
    {200, "DupKelumenView"},
    {MAP_BENYUAN_MIN, "TaskGuideBenyuan"},
    {MAP_SHENWEI, "NpcShenWeiTaskView"},
    {MAP_SHOUREN, "NpcShouRenTaskView"},
    {MAP_JIDOUBOSS, "NpcJiDouBossTaskView"},
    {MAP_XIULUO_MIN, "TaskGuideXiuluo"},
    {MAP_XINGCHEN, "TaskGuideXingchen"},
    {MAP_SEASON_CAMP, "SaiJiTaskMaxView"},
    {MAP_JIALAN, "TaskGuideJiaLanView"},
    {Map_WKTTT, "TaskWkTTTView"},
    {MAP_TONGTIAN, "TongTianTaTaskView"},
    {MAP_KFTONGTIAN, "KuaTongTianTaskView"},
    {MAP_FENGMO, "FengMoTask"},
    {MAP_CANGBAOTU, "TaskCangBaoView"},
    {MAP_HANGHUIBOSS, "DupHanghuiView"},
    {MAP_SHOUWEI, "HangHuiShouWei"},
    {MAP_XIULUO, "TaskGuideXiuluobaozang"},
    {MAP_RUINS, "TaskTesKelYiJiView"},
    {MAP_DUOBAO, "NpcDuoBaoTaskView"},
    {MAP_ZHENGFENG, "TaskGuideZhengfeng"},
    {MAP_MOFANG, "NpcMofangTaskView"},
    {Map_SangShi, "TaskShangShiView"},
    {Map_1v1, "pk1V1TaskView"},
    {MAP_PELMAR_WAR, "PelMarZYView"},
    {MAP_SHALU_MIN, "TaskGuideShalu"},
    {MAP_SHIJIEBOSS, "TaskGuideShijieBoss"},
    {Map_QUNMO, "QunMoLaiXiView"},
    {MAP_BRAWL, "Task_BNLD_View"},
    {MAP_KFBOSS, "TaskGuideKuaFuView"},
    {MAP_BENZHEN, "NpcZhenYingTaskView"},
    {Map_LCZC, "LongChengRenWu"},
    {Map_Saiji, "pk1V1TaskView"},
    {MAP_TEAMS, "TaskGuideTuanDuiFuBenView"},
    {MAP_TOLVEK, "RenwuTolvekTaskView"},
};

bool isKey(int32_t scene) {
    return any(panels, [&](const auto& row) { return row.scene == scene; });
}

int32_t getkeyByMapId(int32_t scene) {
    int32_t family = scene / 100 * 100;
    if (isKey(scene)) return scene;
    if (MapUtil::isTuanDuiFu(scene)) return MAP_TEAMS;
    if (MapUtil::isMofang(scene)) return MAP_MOFANG;
    if (MapUtil::isDuplicate(scene)) {
        if (has(teskelmapId, family)) return MAP_RUINS;
        if (has(ExitFubenArr, family)) return 200;
        return isKey(family) ? family : 100;
    }
    if (MapUtil::isShowkfBoss(scene)) return MAP_KFBOSS;
    int32_t kind = MapUtil::isShowJinYing(scene);
    return kind == 1 || kind == 5 || kind == 6 ? kind : family;
}

// Stands at the left edge of the main screen, beside the button that brings the tasks back, and makes way for them. On
// the maps of activities it is the first of three tabs.
class NpcYouDi : public Box {
public:
    NpcYouDi() {
        name = "NpcYouDi";
        addEvent(Events::minmapChangeid, &NpcYouDi::showTaskView);
        addEvent(Events::mobiletask_show, [this](bool on) {
            isAway_ = !on;
            showOrHide();
        });
        addEvent(Events::upnpchdview_visible, [this](bool tasks) {
            if (!MapUtil::isActivityMap()) {
                *makesWay_ = tasks;
                showOrHide();
            }
        });
        addEvent(Events::s_changetaskpanel, [this](int tab) {
            *makesWay_ = tab;
            tab < 0 ? slideOut(*this) : showOrHide();
        });
        UILayout::layout(*this, {.x = besideTabs, .y = 178});
    }

private:
    // Fades in while the tasks slide away, so that the two don't mix.
    void showOrHide() {
        bool isShown = !isAway_ && !*makesWay_ && !children().empty();
        if (isShown && !visible()) {
            alpha(0);
            Tween::to(*this, .8, {.alpha = 1}, {}, Ease::quadIn);
        }
        isShown ? slideIn(*this, besideTabs) : visible(false);
    }
    void showTaskView(int32_t scene) {
        if (!children().empty()) Extension::goOn(*children().front(), "removeSelf");
        removeAllChild();
        int32_t key = getkeyByMapId(scene);
        for (const auto& row : panels)
            if (row.scene == key) showPanel(row.panel.shared(), scene);
        showOrHide();
        bool isInstead = !children().empty() && !MapUtil::isActivityMap(scene);
        if (std::exchange(isInstead_, isInstead) || isInstead)
            SendEvent(Events::upnpchdview_visible, !isInstead || *makesWay_);
    }

    // A script that goes on from a panel of the game hears of the scene behind that.
    void showPanel(UIBase3D& panel, int32_t scene) {
        addChild(panel);
        {
            Extension::Running both(Extension::of(panel), "dataSource");
            panel.dataSource(Value(scene));
        }
        Extension::goOn(panel, "dataSource", {scene});
    }

    bool isInstead_ = false;  // in the place of the tasks
    Here<bool> makesWay_;     // for them, as the player wants
    bool isAway_ = false;     // behind a window
};

const Registered<NpcYouDi> npcYouDi;
// What scripts keep for a scene, and the panel that is shown there. Of the waves that come to some the server's word
// stands there as well.
struct SceneNotes : Owner {
    std::map<int32_t, ScriptValue> all;

    ScriptValue& of(int32_t scene) {
        const auto& waves = session<Battlefield>().waves;
        const auto& guildWave = *session<FubenDataControl>().guildWave;
        if (scene == Map_QUNMO && waves.time) add(scene, toScript(waves));
        if (scene == MAP_SHOUWEI && guildWave.curr) add(scene, toScript(guildWave));
        return all[scene];
    }

private:
    void add(int32_t scene, const ScriptValue& told) {
        if (!all[scene].object()) all[scene] = std::make_shared<ScriptMap>();
        for (const std::string& field : told.object()->keys()) all[scene].object()->set(field, told.get(field));
    }
};
const OfferAs panelTable[] = {
    {"FuBenTaskControl.getkeyByMapId", getkeyByMapId},
    {"FuBenTaskControl.getViewByMapID",
     [](int32_t key) -> UIBase3D* {
         const auto* row = std::ranges::find(panels, key, [](const auto& one) { return one.scene; });
         return row == std::end(panels) ? nullptr : &row->panel.shared();
     }},
    {"FuBenTaskControl.getMapObj",
     [](int32_t scene) {
         ScriptValue& note = session<SceneNotes>().of(scene);
         if (!note.truthy()) note = std::make_shared<ScriptMap>();
         return note;
     }},
    {"FuBenTaskControl.setMapObj", [](int32_t scene, ScriptValue note) { session<SceneNotes>().all[scene] = note; }},
    {"FuBenTaskControl.hasMapObj", [](int32_t scene) { return session<SceneNotes>().of(scene).truthy(); }},
};

}  // namespace
