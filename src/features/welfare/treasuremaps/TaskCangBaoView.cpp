#include "features/dungeons/events.h"
#include "features/welfare/treasuremaps/CangbaotuControl.h"
#include "gamedata/Definitions.h"
#include "renwuyindao_cangbaotuUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"

namespace {

// Beside the chests of a cave: what they may hold, by the map that has led there.
struct TaskCangBaoView : renwuyindao_cangbaotuUI {
    BaseBoxpanel& awards = addOver<BaseBoxpanel>(img_wp1, 3, 3, SlotLook{.offx = 3, .offy = 0});

    TaskCangBaoView() {
        show({}, {});
        click(but_tuichu, [] { SendEvent(Events::s_exitfuben); });
    }
    void dataSource(const Value&) override {
        constexpr std::string_view grades[] = {"putong_baozang", "gaoji_baozang", "chaoji_baozang"};
        int32_t grade = session<CangbaotuControl>().takeGrade();
        if (grade < 1 || grade > 3) return;
        std::string list(grades[grade - 1]);
        const Value& all = table("treasure")["reward"][5];
        show(all[list], all[list + "_count"]);
    }
    // Nobody tells it to who comes back: then the panel is only as high as its button needs it.
    void show(const Value& items, const Value& counts) {
        constexpr double margin = 10;
        setAwaditem(awards, items, counts);
        lab_keneng.visible(items.size() > 0);
        double lines = std::ceil(static_cast<double>(items.size()) / 3), slot = awards.getitemArr()[0]->height();
        but_tuichu.y((lines > 0 ? awards.y() + lines * slot : lab_keneng.y()) + margin);
        di.height(but_tuichu.y() + but_tuichu.height() + margin);
    }
};

const Registered<TaskCangBaoView> taskCangBaoView;

}  // namespace
