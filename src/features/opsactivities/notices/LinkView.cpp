#include "features/opsactivities/window/ActivityPage.h"
#include "nianshouUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/TaskUtil.h"
#include "velm/ObjFilterUtil.h"

namespace {

// Tells of something that is played elsewhere, and leads there. The activity's text says where to, and what the button
// and the picture look like: "command|label|picture|x|y".
struct LinkView : ActivityPage<nianshouUI> {
    BaseBoxpanel& prizes = add<BaseBoxpanel>(6, 1, SlotLook{.offx = 10, .autohide = true, .big = true});
    std::string link;

    LinkView() {
        prizes.setPosition(dagezi1.x(), dagezi1.y());
        prizes.targetObj(58, 700);
        click(but_cz, [this] {
            if (!link.empty()) TaskUtil::exeStr(link);
        });
        ObjFilterUtil::showEffect(but_cz, true);
    }
    void redraw() override {
        tou.show(activity);
        tiaojian.text(activity.name);
        showItems(prizes, activity.itemObjArr.empty() ? std::vector<ActivityItem>() : activity.itemObjArr[0].items);
        std::vector<std::string_view> fields = split(activity.info, '|');
        fields.resize(5);
        link = fields[0];
        if (!fields[1].empty()) but_cz.label(fields[1]);
        if (!fields[2].empty()) baozang.skin(fields[2]);
        if (!fields[3].empty() && !fields[4].empty())
            but_cz.setPosition(Value(std::string(fields[3])).d(), Value(std::string(fields[4])).d());
    }
};
struct ActivityType8View : LinkView {};
struct ActivityType20View : LinkView {};
struct DoubleAwardByBoss : LinkView {};

bool isNew(const ActivityVO& activity) { return !session<ActivityControlS>().isSeen(activity.type); }
const ActivityTab<ActivityType8View> treasure(ActivityVO::Hints, isNew);
const ActivityTab<DoubleAwardByBoss> bosses(ActivityVO::DoubleBosses);
const ActivityTab<ActivityType20View> others(ActivityVO::Hints + 1, ActivityVO::LastHint, isNew);

}  // namespace
