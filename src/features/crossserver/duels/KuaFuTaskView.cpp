#include "features/crossserver/duels/DuelControl.h"
#include "features/crossserver/duels/events.h"
#include "kuafurongyao_1v1_rongyao_listUI.h"
#include "kuafurongyao_1v1_rongyaoUI.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"

namespace {

struct dayTaskItem : kuafurongyao_1v1_rongyao_listUI {
    BaseBoxpanel& award = addOver<BaseBoxpanel>(img_wp1, 5, 1, SlotLook{.offx = 10});
    int32_t id = 0;

    dayTaskItem() {
        click(but_qiandao, [this] { SendEvent(Events::S_lvlAward, id); });
    }
    void dataSource(const Value& told) override {  // a script's list
        kuafurongyao_1v1_rongyao_listUI::dataSource(told);
        dataSource(DuelControl::Task{told.i("task_id"), &told, told.i("overnum"), told.i("state")});
    }
    void dataSource(const DuelControl::Task& task) {
        id = task.id;
        setAwaditem(award, (*task.row)["award_item"], (*task.row)["award_num"]);
        lab_money.text(task.row->s("desc"));
        showIf(task.state == 1, lab_ylq);
        showIf(task.state != 1, but_qiandao);
        showIf(!task.state && !task.isDue(), lab_cs);
        lab_cs.text(std::to_string(task.overnum) + "/" + task.row->s("num"));
        but_qiandao.disabled(!task.isDue());
    }
};

// Tasks for duellists: of the day, and of the season.
class KuaFuTaskView : public kuafurongyao_1v1_rongyaoUI {
public:
    KuaFuTaskView() {
        tabs_.addBtnArr({&btn_hao, &btn_chou});
        redrawOn(Events::return1v1TaskData, &KuaFuTaskView::refresh);
        followTishi(btn_hao, btn_hao.width() - 40, 5, [] { return session<DuelControl>().taskTishi(0); });
        followTishi(btn_chou, btn_chou.width() - 40, 5, [] { return session<DuelControl>().taskTishi(1); });
    }
    void dataSource(const Value&) override {
        tabs_.setindex(0, true);
        SendEvent(Events::S_1v1Task);
    }

private:
    void refresh() {
        if (tabs_.index() >= 0) list_cz.array<dayTaskItem>(shown());
    }
    const std::vector<DuelControl::Task>& shown() const {
        return session<DuelControl>().tasks[static_cast<size_t>(tabs_.index())];
    }

    TabPane& tabs_ = add<TabPane>(then([this](int) { refresh(); }), false);
};

const Registered<KuaFuTaskView> kuaFuTaskView;

}  // namespace
