#include "features/dungeons/events.h"
#include "features/welfare/treasuremaps/CangbaotuControl.h"
#include "gamedata/Definitions.h"
#include "renwuyindao_cangbaotuUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"

namespace {

// The panel beside the task list while the player is in the cave. It shows which items can be in the chests, and has a
// button that leaves the cave.
struct TaskCangBaoView : renwuyindao_cangbaotuUI {
    BaseBoxpanel& items = addOver<BaseBoxpanel>(itemSlotImage, 3, 3, SlotLook{.offx = 3, .offy = 0});

    TaskCangBaoView() {
        show({}, {});
        click(leaveButton, [] { SendEvent(Events::s_exitfuben); });
    }
    // The items depend on the quality of the map.
    void dataSource(const Value&) override {
        constexpr std::string_view columns[] = {"putong_baozang", "gaoji_baozang", "chaoji_baozang"};
        int32_t grade = session<CangbaotuControl>().takeGrade();
        if (grade < 1 || grade > 3) return;
        std::string column(columns[grade - 1]);
        constexpr int lastChest = 5;
        const Value& row = table("treasure")["reward"][lastChest];
        show(row[column], row[column + "_count"]);
    }
    // When the player comes back into the cave, the quality of the map isn't known any more. Then the panel has no
    // items and is only as high as the button needs it.
    void show(const Value& itemIds, const Value& counts) {
        constexpr double margin = 10, columns = 3;
        setAwaditem(items, itemIds, counts);
        itemsCaption.visible(itemIds.size() > 0);
        double lines = std::ceil(static_cast<double>(itemIds.size()) / columns);
        double slotHeight = items.getitemArr()[0]->height();
        double itemsBottom = lines > 0 ? items.y() + lines * slotHeight : itemsCaption.y();
        leaveButton.y(itemsBottom + margin);
        backgroundImage.height(leaveButton.y() + leaveButton.height() + margin);
    }
};

const Registered<TaskCangBaoView> taskCangBaoView;

}  // namespace
