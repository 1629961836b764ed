#include "features/tasks/tracker/events.h"
#include "gamedata/Scenes.h"
#include "screens/widgets/slideAtEdge.h"
#include "script/Screen.h"
#include "velm/Box.h"
#include "velm/UILayout.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

namespace {

const struct {
    int32_t first, last;
    Screen<UIBase3D> panel;
} panels[] = {
    {Map_BIRNAL, 13599, "BirNalTask"},  // the island and its realms
    {MAP_PELMAR, MAP_PELMAR, "PelMarTask"},
    {MAP_LONGCHENG, MAP_LONGCHENG, "LongChengTask"},
    {Map_LCZC, Map_LCZC, "TaskRongYaoGongXian"},
};

// What is to be done in places that have tasks of their own. It takes the place of the other tasks there.
class NpcTeShuTaskPanel : public Box {
public:
    NpcTeShuTaskPanel() {
        name = "NpcTeShuTaskPanel";
        addEvent(Events::s_changetaskpanel, [this](int tab) {
            constexpr int tasks = 1;
            if (tab < 0) slideOut(*this);
            else if (tab == tasks && MapUtil::tsMapIsboo()) {
                upTaskPanel();
                slideIn(*this, besideTabs);
            } else visible(false);
        });
        addEvent(Events::minmapChangeid, [this](int32_t) { visible(false); });  // until the tabs say otherwise
        visible(false);
        UILayout::layout(*this, {.x = besideTabs, .y = 176});
    }

private:
    static UIBase3D* getTask() {
        int32_t here = MapUtil::here();
        for (const auto& row : panels)
            if (row.first <= here && here <= row.last) return &row.panel.shared();
        return nullptr;
    }
    void upTaskPanel() {
        removeAllChild();
        UIBase3D* panel = getTask();
        if (!panel) return;
        addChild(*panel);
        panel->dataSource(Value(MapUtil::here()));
    }
};

const Registered<NpcTeShuTaskPanel> npcTeShuTaskPanel;

}  // namespace
