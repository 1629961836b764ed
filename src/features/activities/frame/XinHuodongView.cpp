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

// The window of the activities (福利大厅). Each of its three tabs shows the running activities of a group.
class XinHuodongView : public fuliUI {
public:
    XinHuodongView() {
        tabs_.addBtnArr({&welfareTabButton, &openingTabButton, &competitionTabButton});
        addEvent(Events::return_xinhuodonglist, &XinHuodongView::redraw);
        redrawOn(Events::TitleChange, &XinHuodongView::redraw);
    }
    // The window is opened for an activity, by a tag or by its id in `index`. A small `index` is a tab.
    void opened() override {
        constexpr int firstActivityId = 100, competitionTab = 2;
        auto* request = std::any_cast<ActivityTag>(&tag);
        int32_t hid = index > firstActivityId ? index : 0;
        if (request) hid = request->hid;
        int tab = hid ? tabOf(hid) : index;
        if (tab == competitionTab && all_.ActByTypeOver(All::Competition)) tab = 0;
        tabs_.setindex(tab, true);
        redraw();
        menu_.select(hid);
    }
    void close(const std::string& type) override {
        fuliUI::close(type);
        tabs_.setindex(-1);
        menu_.clears();
        // The player has seen the red dots of these activities, in which he can only buy or retrieve something.
        for (int32_t id : {All::tehuiId, All::tehuiId2, All::ziyuan})
            if (all_.sateByHid(id)) all_.see(id);
    }

private:
    int tabOf(int32_t hid) const {
        for (int tab = 0; tab < 3; ++tab)
            if (has(all_.getHDArr(groups_[tab]), hid)) return tab;
        return 0;
    }
    void showList() { menu_.show(groups_[std::clamp(tabs_.index(), 0, 2)]); }
    void redraw() {
        menu_.refresh();
        UIButton* buttons[] = {&welfareTabButton, &openingTabButton, &competitionTabButton};
        for (int i = 0; i < 3; ++i)
            followTishi(*buttons[i], buttons[i]->width() - 26, 2, [i] { return session<All>().hasDot(groups_[i]); });
        showIf(!all_.ActByTypeOver(All::Competition), competitionTabButton);
    }

    static constexpr int32_t groups_[] = {All::Welfare, All::Opening, All::Competition};  // by the tab
    All& all_ = session<All>();
    ActivityMenu menu_{activityList, pageView, noActivityImage, Events::return_hdawarddata};
    TabPane& tabs_ = add<TabPane>(then([this](int tab) {
        if (tab >= 0) showList();
    }));
};

const Registered<XinHuodongView> fuli("fuli");

}  // namespace
