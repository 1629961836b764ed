#include "gamedata/ColorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "kaifu_dengjiUI.h"
#include "kaifu_washi_listUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/ActivityTime.h"
#include "screens/widgets/Basebox.h"
#include "velm/ObjFilterUtil.h"

namespace {

class WsdhListItem : public kaifu_washi_listUI {
public:
    WsdhListItem() {
        for (Image* place : img_wp) {
            slots_.push_back(&add<Basebox>());
            slots_.back()->setPosition(place->x(), place->y());
        }
        click(but_qiandao, [this] { row_.claim(); });
    }
    void dataSource(const ShownRow& row) {
        row_ = row;
        UIBase3D* plus[] = {&jia1, &jia2, &jia3};
        const Value& wanted = row.data["get_condition1"];
        for (int i = 0; i < 4; ++i) {
            bool isThere = i < static_cast<int>(wanted.size());
            showIf(isThere, *slots_[i], *lab_sl[i]);
            if (i) showIf(isThere, *plus[i - 1]);
            if (isThere) showWanted(i, wanted[i].i(), row.data["get_condition1_num"][i].i());
        }
        slots_[4]->show(row.data["award_items"][0].s(), row.data["award_num"][0].d());
        lab_cs.text(std::to_string(row.count) + "/" + std::to_string(row.limit()));
        but_qiandao.disabled(!row.isDue());
        ObjFilterUtil::showEffect(but_qiandao, row.isDue() && row.left());
    }

private:
    void showWanted(int slot, int32_t cid, int32_t count) {
        int64_t held = session<ItemDataManager>().getItemCntByItemCid(cid);
        slots_[slot]->show(std::to_string(cid));
        lab_sl[slot]->text(std::to_string(held) + "/" + std::to_string(count));
        lab_sl[slot]->color(held >= count ? ColorUtil::GREEN : ColorUtil::ORANGE);
    }

    ShownRow row_;
    std::vector<Basebox*> slots_;
};

// What miners dig up, for something better.
struct XinWaShiDuiHuanView : kaifu_dengjiUI, ActivityRowsPanel {
    XinWaShiDuiHuanView() { addEvent("upduihuanwashi", &XinWaShiDuiHuanView::UpItemDates); }
    void UpItemDates() {
        if (scene()) redraw();
    }
    void redraw() override {
        lab_ms.text(info().s("activity_desc"));
        time.text(activityTime(hid_));
        list_dj.array<WsdhListItem>(rows());
    }
};
const Registered<XinWaShiDuiHuanView> entered;

}  // namespace
