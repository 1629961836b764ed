#include "features/opsactivities/window/ActivityPage.h"
#include "nianshouUI.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TaskUtil.h"
#include "velm/ObjFilterUtil.h"

namespace {

// Tells of something that is played elsewhere, and leads there. The activity's text says where to, and what the button
// looks like: "command|label|picture|x|y|x|y". The picture is for hints, and the place of the prizes for all others.
struct LinkView : ActivityPage<nianshouUI> {
    BaseBoxpanel& prizes;
    std::string link;
    // What the text leaves out is as in the layout, whatever the activity before had.
    const std::string label = but_cz.label(), picture = baozang.skin();
    const double left = but_cz.x(), top = but_cz.y();

    explicit LinkView(int slots = 6, bool areBig = true)
        : prizes(addOver<BaseBoxpanel>(dagezi1, slots, 1, SlotLook{.offx = 10, .big = areBig})) {
        prizes.targetObj(58, 700);
        click(but_cz, [this] { go(); });
        ObjFilterUtil::showEffect(but_cz, true);
    }
    virtual void go() {
        if (!link.empty()) TaskUtil::exeStr(link);
    }
    void redraw() override {
        tou.show(activity);
        tiaojian.text(activity.name);
        prizes.setPosition(dagezi1.x(), dagezi1.y());
        auto items = activity.itemObjArr.empty() ? std::vector<ItemCount>() : activity.itemObjArr[0].items;
        showIf(!items.empty(), lab_jl);
        setAwaditem(prizes, items);
        std::vector<std::string_view> fields = split(activity.info, '|');
        fields.resize(7);
        link = fields[0];
        but_cz.label(fields[1].empty() ? label : fields[1]);
        but_cz.setPosition(left, top);
        place(but_cz, fields[3], fields[4]);
        if (activity.type != ActivityVO::Hints) place(prizes, fields[5], fields[6]);
        else baozang.skin(fields[2].empty() ? picture : fields[2]);
    }
    static void place(UIBase3D& part, std::string_view x, std::string_view y) {
        if (!x.empty() && !y.empty()) part.setPosition(Value(std::string(x)).d(), Value(std::string(y)).d());
    }
};
struct ActivityType8View : LinkView {
    ActivityType8View() : LinkView(8, false) {}
};
struct ActivityType20View : LinkView {};
struct DoubleAwardByBoss : LinkView {
    void go() override { UIopenManager::Open({"yongzhezhilu", 5, MenuParams::OPEN}); }  // across the servers
};

const ActivityTab<ActivityType8View> treasure(ActivityVO::Hints, ActivityUtil::isNew);
const ActivityTab<DoubleAwardByBoss> doubleBosses(ActivityVO::DoubleBosses);
const ActivityTab<ActivityType20View> others(ActivityVO::Hints + 1, ActivityVO::LastHint, ActivityUtil::isNew);

}  // namespace
