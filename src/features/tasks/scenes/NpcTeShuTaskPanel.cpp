#include "features/tasks/tracker/events.h"
#include "gamedata/Scenes.h"
#include "screens/widgets/slideAtEdge.h"
#include "script/Screen.h"
#include "velm/Box.h"
#include "velm/UILayout.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

namespace {

// The panels of the scenes that have tasks of their own. `first` and `last` are the ids of the scenes.
const struct {
    int32_t first, last;
    Screen<UIBase3D> panel;
} panels[] = {
    {Map_BIRNAL, 13599, "BirNalTask"},  // the island and its realms
    {MAP_PELMAR, MAP_PELMAR, "PelMarTask"},
    {MAP_LONGCHENG, MAP_LONGCHENG, "LongChengTask"},
    {Map_LCZC, Map_LCZC, "TaskRongYaoGongXian"},
};

// Shows the tasks of the present scene at the edge of the screen. In scenes with tasks of their own this panel replaces
// the usual list of tasks.
class NpcTeShuTaskPanel : public Box {
public:
    NpcTeShuTaskPanel() {
        name = "NpcTeShuTaskPanel";
        addEvent(Events::s_changetaskpanel, &NpcTeShuTaskPanel::showTab);
        // After a change of the scene the panel is hidden until the tabs send the next event.
        addEvent(Events::minmapChangeid, [this](int32_t) { visible(false); });
        visible(false);
        UILayout::layout(*this, {.x = besideTabs, .y = 176});
    }

private:
    // Shows or hides the panel when the player changes the tab at the edge of the screen. With a negative `tab` he has
    // folded all panels away.
    void showTab(int tab) {
        constexpr int tasks = 1;
        if (tab < 0) slideOut(*this);
        else if (tab == tasks && MapUtil::tsMapIsboo()) {
            showPanel();
            slideIn(*this, besideTabs);
        } else visible(false);
    }

    // The panel for the present scene. Null when the scene has none.
    static UIBase3D* panelHere() {
        int32_t scene = MapUtil::here();
        for (const auto& row : panels)
            if (row.first <= scene && scene <= row.last) return &row.panel.shared();
        return nullptr;
    }
    void showPanel() {
        removeAllChild();
        UIBase3D* panel = panelHere();
        if (!panel) return;
        addChild(*panel);
        panel->dataSource(Value(MapUtil::here()));
    }
};

const Registered<NpcTeShuTaskPanel> npcTeShuTaskPanel;

}  // namespace
