#include "base/lists.h"
#include "features/guidepanels/host/events.h"
#include "features/tasks/tracker/events.h"
#include "screens/panels/events.h"
#include "script/session.h"
#include "velm/Box.h"
#include "world/DisplaySettings.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

namespace {

// What guides the player through places of special kinds, by their scenes, or by the hundred that a scene belongs to.
// One that nobody has written yet leaves the place free.
constexpr struct {
    int32_t scene;
    const char* panel;
} panels[] = {
    {1, "TaskGuideLudra"},          {5, "TaskPelMarShanZhuangView"}, {6, "TaskBirNaMiJingView"},
    {100, "DupTaskView"},           {200, "DupKelumenView"},         {11300, "TaskGuideBenyuan"},
    {11600, "NpcShenWeiTaskView"},  {11800, "NpcShouRenTaskView"},   {11900, "NpcJiDouBossTaskView"},
    {12300, "TaskGuideXiuluo"},     {12900, "TaskGuideXingchen"},    {15100, "SaiJiTaskMaxView"},
    {17200, "TaskGuideJiaLanView"}, {19400, "TaskWkTTTView"},        {19900, "TongTianTaTaskView"},
    {19909, "KuaTongTianTaskView"}, {20900, "FengMoTask"},           {21001, "TaskCangBaoView"},
    {23600, "DupHanghuiView"},      {23700, "HangHuiShouWei"},       {24301, "TaskGuideXiuluobaozang"},
    {25100, "TaskTesKelYiJiView"},  {30100, "NpcDuoBaoTaskView"},    {30400, "TaskGuideZhengfeng"},
    {30501, "NpcMofangTaskView"},   {30600, "TaskShangShiView"},     {30601, "pk1V1TaskView"},
    {30700, "PelMarZYView"},        {30800, "TaskGuideShalu"},       {31000, "TaskGuideShijieBoss"},
    {31100, "QunMoLaiXiView"},      {31200, "Task_BNLD_View"},       {31300, "TaskGuideKuaFuView"},
    {34000, "NpcZhenYingTaskView"}, {36000, "LongChengRenWu"},       {38000, "TaskGuideTuanDuiFuBenView"},
    {42002, "RenwuTolvekTaskView"},
};

bool isKey(int32_t scene) {
    return any(panels, [&](const auto& row) { return row.scene == scene; });
}

int32_t getkeyByMapId(int32_t scene) {
    int32_t family = scene / 100 * 100;
    if (isKey(scene)) return scene;
    if (MapUtil::isTuanDuiFu(scene)) return 38000;
    if (MapUtil::isMofang(scene)) return 30501;
    if (MapUtil::isDuplicate(scene)) {
        if (has(std::array{25100, 25200, 25300}, family)) return 25100;
        if (has(std::array{20700, 21800, 21200}, family)) return 200;
        return isKey(family) ? family : 100;
    }
    if (MapUtil::isShowkfBoss(scene)) return 31300;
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
        addEvent(Events::mobiletask_show, [this](bool on) { visible(on && !children().empty()); });
        addEvent(Events::upnpchdview_visible, [this](bool tasks) { visible(!tasks && !children().empty()); });
        addEvent(Events::s_changetaskpanel, [this](int tab) { visible(!tab && !children().empty()); });
    }
    void updateLayout() override {
        Box::updateLayout();
        setPosition(DisplaySettings::getOff() + besideButton, fromTop);
    }
    void addedToStage() override {
        Box::addedToStage();
        updateLayout();
    }

private:
    static constexpr double besideButton = 48, fromTop = 178;

    void showTaskView(int32_t scene) {
        removeAllChild();
        int32_t key = getkeyByMapId(scene);
        for (const auto& row : panels) {
            if (row.scene != key || !findClass(row.panel)) continue;
            auto* panel = dynamic_cast<UIBase3D*>(session().getInstanceScript(row.panel));
            if (!panel) continue;
            addChild(*panel);
            panel->dataSource(Value(scene));
        }
        visible(!children().empty());
        bool isInstead = visible() && !MapUtil::isActivityMap(scene);
        if (std::exchange(isInstead_, isInstead) != isInstead) SendEvent(Events::upnpchdview_visible, !isInstead);
    }

    bool isInstead_ = false;  // in the place of the tasks
};

const Registered<NpcYouDi> entered;

}  // namespace
