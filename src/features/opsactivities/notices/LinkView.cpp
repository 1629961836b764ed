#include "features/opsactivities/window/ActivityPage.h"
#include "nianshouUI.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TaskUtil.h"
#include "velm/ObjFilterUtil.h"

namespace {

// A page that tells the player about something in another window, and has a button that leads there. The text of the
// activity has the form "command|label|picture|x|y|x|y": the command, label and position of the button, and the
// position of the prizes. Only the page for hints shows the picture.
struct LinkView : ActivityPage<nianshouUI> {
    BaseBoxpanel& prizes;
    std::string command;
    // The values of the layout, for fields that the text leaves empty.
    const std::string usualLabel = goButton.label(), usualPicture = hintImage.skin();
    const double usualX = goButton.x(), usualY = goButton.y();

    explicit LinkView(int slots = 6, bool areBig = true)
        : prizes(addOver<BaseBoxpanel>(prizeSlotImage, slots, 1, SlotLook{.offx = 10, .big = areBig})) {
        prizes.targetObj(58, 700);
        click(goButton, [this] { go(); });
        ObjFilterUtil::showEffect(goButton, true);
    }
    virtual void go() {
        if (!command.empty()) TaskUtil::exeStr(command);
    }
    void redraw() override {
        activityHead.show(activity);
        titleLabel.text(activity.name);
        auto items = activity.itemObjArr.empty() ? std::vector<ItemCount>() : activity.itemObjArr[0].items;
        showIf(!items.empty(), prizesCaption);
        prizes.setPosition(prizeSlotImage.x(), prizeSlotImage.y());  // before setAwaditem(), which centres the prizes
        setAwaditem(prizes, items);
        readText(activity.info);
    }
    void readText(const std::string& info) {
        enum Field { Command, Label, Picture, ButtonX, ButtonY, PrizesX, PrizesY, FieldCount };
        std::vector<std::string_view> fields = split(info, '|');
        fields.resize(FieldCount);
        command = fields[Command];
        goButton.label(fields[Label].empty() ? usualLabel : fields[Label]);
        goButton.setPosition(usualX, usualY);
        move(goButton, fields[ButtonX], fields[ButtonY]);
        if (activity.type == ActivityVO::Hints)
            hintImage.skin(fields[Picture].empty() ? usualPicture : fields[Picture]);
        else move(prizes, fields[PrizesX], fields[PrizesY]);
    }
    static void move(UIBase3D& part, std::string_view x, std::string_view y) {
        if (!x.empty() && !y.empty()) part.setPosition(Value(std::string(x)).d(), Value(std::string(y)).d());
    }
};
struct ActivityType8View : LinkView {
    ActivityType8View() : LinkView(8, false) {}
};
struct ActivityType20View : LinkView {};
struct DoubleAwardByBoss : LinkView {
    void go() override { UIopenManager::Open({"yongzhezhilu", 5, MenuParams::OPEN}); }  // the bosses of all servers
};

const ActivityTab<ActivityType8View> treasure(ActivityVO::Hints, ActivityUtil::isNew);
const ActivityTab<DoubleAwardByBoss> doubleBosses(ActivityVO::DoubleBosses);
const ActivityTab<ActivityType20View> others(ActivityVO::Hints + 1, ActivityVO::LastHint, ActivityUtil::isNew);

}  // namespace
