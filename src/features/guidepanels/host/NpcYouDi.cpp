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

// The panels that guide the player through scenes. The key of a panel is the id of its scene. For several scenes with
// ids from 13100 to 13199 it can also be 13100. Keys below 100 stand for all scenes with this number in the column
// `day_type`.
const struct {
    int32_t key;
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

constexpr int32_t anyDungeon = 100, siegeDungeon = 200;  // keys for dungeons without a key of their own

bool isKey(int32_t key) {
    return any(panels, [&](const auto& row) { return row.key == key; });
}

// The key of a scene's panel in the table above. For a scene without a panel, the result isn't in the table.
int32_t getkeyByMapId(int32_t scene) {
    constexpr int32_t dayTypesWithPanel[] = {1, 5, 6};
    int32_t firstOfHundred = scene / 100 * 100;
    if (isKey(scene)) return scene;
    if (MapUtil::isTuanDuiFu(scene)) return MAP_TEAMS;  // a dungeon for teams
    if (MapUtil::isMofang(scene)) return MAP_MOFANG;    // a floor of the maze
    if (MapUtil::isDuplicate(scene)) {
        if (has(teskelmapId, firstOfHundred)) return MAP_RUINS;
        if (has(ExitFubenArr, firstOfHundred)) return siegeDungeon;
        return isKey(firstOfHundred) ? firstOfHundred : anyDungeon;
    }
    if (MapUtil::isShowkfBoss(scene)) return MAP_KFBOSS;  // a boss for the players of all servers
    int32_t dayType = MapUtil::isShowJinYing(scene);      // the column `day_type`
    return has(dayTypesWithPanel, dayType) ? dayType : firstOfHundred;
}

// Shows the guide to the present scene at the left edge of the main screen, in the place of the tasks. In scenes with
// an activity the guide is the first of three tabs. In other scenes the player can bring the tasks back with a button.
class NpcYouDi : public Box {
public:
    // Listens to all events after which another guide is shown, or after which the guide is hidden.
    NpcYouDi() {
        name = "NpcYouDi";
        // The player has entered another scene.
        addEvent(Events::minmapChangeid, &NpcYouDi::showGuide);
        // A window covers the main screen, or has closed.
        addEvent(Events::mobiletask_show, [this](bool on) {
            isCovered_ = !on;
            showOrHide();
        });
        // The player switches between the guide and the tasks with a button. Scenes with an activity have tabs instead.
        addEvent(Events::upnpchdview_visible, [this](bool showsTasks) {
            if (MapUtil::isActivityMap()) return;
            *isReplaced_ = showsTasks;
            showOrHide();
        });
        // The player has chosen a tab: 0 for the guide, or -1 to hide all of them.
        addEvent(Events::s_changetaskpanel, [this](int tab) {
            *isReplaced_ = tab != 0;
            if (tab < 0) slideOut(*this);
            else showOrHide();
        });
        UILayout::layout(*this, {.x = besideTabs, .y = 178});
    }

private:
    // The guide fades in while the tasks slide out of the screen.
    void showOrHide() {
        bool isShown = !isCovered_ && !*isReplaced_ && !children().empty();
        if (!isShown) return visible(false);
        if (!visible()) {
            alpha(0);
            Tween::to(*this, .8, {.alpha = 1}, {}, Ease::quadIn);
        }
        slideIn(*this, besideTabs);
    }
    // Called when the player enters a scene.
    void showGuide(int32_t scene) {
        // If a script extends the old panel, its function removeSelf() is called.
        if (!children().empty()) Extension::goOn(*children().front(), "removeSelf");
        removeAllChild();
        int32_t key = getkeyByMapId(scene);
        for (const auto& row : panels)
            if (row.key == key) showPanel(row.panel.shared(), scene);
        showOrHide();
        // A guide takes the place of the list of tasks. This event tells the list whether it is visible now. It is sent
        // when the player enters or leaves a scene with a guide.
        bool replacedTasks = replacesTasks_;
        replacesTasks_ = !children().empty() && !MapUtil::isActivityMap(scene);
        bool showsTasks = !replacesTasks_ || *isReplaced_;  // the player may prefer the tasks to the guide
        if (replacedTasks || replacesTasks_) SendEvent(Events::upnpchdview_visible, showsTasks);
    }

    // Shows a panel, and then calls the function dataSource() of a script that extends it.
    void showPanel(UIBase3D& panel, int32_t scene) {
        addChild(panel);
        {
            // While this guard exists, the panel's own dataSource() doesn't call the script. The script is called once,
            // below.
            Extension::Running guard(Extension::of(panel), "dataSource");
            panel.dataSource(Value(scene));
        }
        Extension::goOn(panel, "dataSource", {scene});
    }

    bool replacesTasks_ = false;  // the guide stands in the place of the tasks
    Here<bool> isReplaced_;       // the player has brought the tasks back, or has chosen another tab
    bool isCovered_ = false;      // a window is open
};

const Registered<NpcYouDi> npcYouDi;
// Data that scripts keep for each scene. For two scenes it also has the state of the attacking waves, as the server has
// sent it.
struct SceneNotes : Owner {
    std::map<int32_t, ScriptValue> notes;

    ScriptValue& of(int32_t scene) {
        const auto& waves = session<Battlefield>().waves;
        const auto& guildWave = *session<FubenDataControl>().guildWave;
        if (scene == Map_QUNMO && waves.time) add(scene, toScript(waves));
        if (scene == MAP_SHOUWEI && guildWave.curr) add(scene, toScript(guildWave));
        return notes[scene];
    }

private:
    // Copies all fields of a record into the data of the scene.
    void add(int32_t scene, const ScriptValue& record) {
        if (!notes[scene].object()) notes[scene] = std::make_shared<ScriptMap>();
        for (const std::string& field : record.object()->keys()) notes[scene].object()->set(field, record.get(field));
    }
};
const OfferAs panelTable[] = {
    {"FuBenTaskControl.getkeyByMapId", getkeyByMapId},
    {"FuBenTaskControl.getViewByMapID",
     [](int32_t key) -> UIBase3D* {
         const auto* row = std::ranges::find(panels, key, [](const auto& entry) { return entry.key; });
         return row == std::end(panels) ? nullptr : &row->panel.shared();
     }},
    {"FuBenTaskControl.getMapObj",
     [](int32_t scene) {
         ScriptValue& note = session<SceneNotes>().of(scene);
         if (!note.truthy()) note = std::make_shared<ScriptMap>();
         return note;
     }},
    {"FuBenTaskControl.setMapObj", [](int32_t scene, ScriptValue note) { session<SceneNotes>().notes[scene] = note; }},
    {"FuBenTaskControl.hasMapObj", [](int32_t scene) { return session<SceneNotes>().of(scene).truthy(); }},
};

}  // namespace
