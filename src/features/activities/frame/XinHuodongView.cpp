#include "features/activities/frame/events.h"
#include "fuliUI.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityMenu.h"
#include "screens/panels/events.h"
#include "screens/panels/MenuParams.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/TabPane.h"
#include "script/session.h"
#include "world/notices/events.h"

namespace {

using All = XinHuoDongGanS;

// The window of the activities: those that run, by three groups.
class XinHuodongView : public fuliUI {
public:
    XinHuodongView() {
        tabs_.addBtnArr({&btn_fl, &btn_kf, &btn_jj});
        addEvent(Events::return_xinhuodonglist, &XinHuodongView::redraw);
        redrawOn(Events::TitleChange, &XinHuodongView::redraw);
    }
    // One asks for a tab by its number, or for an activity by its id.
    void opened() override {
        auto* wanted = std::any_cast<ActivityTag>(&tag);
        int32_t hid = wanted ? wanted->hid : index > 100 ? index : 0;
        int tab = hid ? tabOf(hid) : index;
        tabs_.setindex(tab == 2 && all_.ActByTypeOver(All::Competition) ? 0 : tab, true);
        redraw();
        menu_.select(hid);
    }
    void close(const std::string& type) override {
        fuliUI::close(type);
        tabs_.setindex(-1);
        menu_.clears();
        for (int32_t id : {All::tehuiId, All::tehuiId2, All::ziyuan})
            if (all_.sateByHid(id)) all_.see(id);
    }

private:
    int tabOf(int32_t hid) const {
        for (int tab = 0; tab < 3; ++tab)
            if (has(all_.getHDArr(types_[tab]), hid)) return tab;
        return 0;
    }
    void showList() { menu_.show(types_[std::clamp(tabs_.index(), 0, 2)]); }
    void redraw() {
        menu_.refresh();
        UIButton* buttons[] = {&btn_fl, &btn_kf, &btn_jj};
        for (int i = 0; i < 3; ++i)
            followTishi(*buttons[i], buttons[i]->width() - 26, 2, [i] { return session<All>().hasDot(types_[i]); });
        showIf(!all_.ActByTypeOver(All::Competition), btn_jj);
    }

    static constexpr int32_t types_[] = {All::Welfare, All::Opening, All::Competition};
    All& all_ = session<All>();
    ActivityMenu menu_{btnbox, page, zanwu, Events::return_hdawarddata};
    TabPane& tabs_ = add<TabPane>(then([this](int tab) {
        if (tab >= 0) showList();
    }));
};

const Registered<XinHuodongView> fuli("fuli");

}  // namespace
