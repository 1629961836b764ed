/*
 * Offers help with a task as a popup of buttons beside the task's row. A tap closes the popup
 * first and then runs what the button leads to.
 */
#include "features/tasks/tracker/TaskTishiView.h"

#include "gamedata/TaskTrackItemVO.h"
#include "renwuyindao_kadengji_btnUI.h"
#include "screens/widgets/TaskUtil.h"
#include "script/session.h"
#include "velm/ObjFilterUtil.h"
#include "velm/StageObj.h"

namespace {

struct Help {
    std::string name, leadsTo;
    bool glows = false;
};
struct HelpButton : renwuyindao_kadengji_btnUI {
    std::string leadsTo;
    HelpButton() {
        click(btn, [this] {
            session<TaskTishiView>().close();
            TaskUtil::exeStr(leadsTo);
        });
    }
    void dataSource(const Help& help) {
        btn.label(help.name);
        leadsTo = help.leadsTo;
        ObjFilterUtil::addEffect1(btn, help.glows, true);
    }
};

}  // namespace

bool TaskTishiView::showBeside(const TaskTrackItemVO& task, const UIBase3D& row) {
    const Value &kinds = task.row()["msg_type"], &glows = task.row()["is_shanguang"];
    std::vector<Help> all;
    // The two lists run in parallel, so the glow is read with the index of the kind. Kinds without
    // a row in `task_logic` are skipped, so `all` can be shorter than `kinds`.
    for (int i = 0; i < static_cast<int>(kinds.size()); ++i)
        if (const Value& help = table("task_logic")[kinds[i].s()]; !help.isNull())
            all.push_back({help.s("btn_name"), help.s("do_what"), glows[i].truthy()});
    if (all.empty()) return false;
    constexpr double step = 56, margins = 36;
    // Three buttons, for example, give 3 * 56 + 36 = 204.
    di.height(static_cast<double>(all.size()) * step + margins);
    height(di.height());
    list_btn.array<HelpButton>(std::move(all));
    show();
    // Starts from the row's top right corner.
    UIPoint place = StageObj::toUI(row.devicePlace(row.width(), 0));
    setPosition(place.x, place.y);
    return true;
}
