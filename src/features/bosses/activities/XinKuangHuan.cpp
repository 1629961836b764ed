#include "boss_kuanghuanUI.h"
#include "features/bosses/activities/events.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityMenu.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/TabPane.h"
#include "script/session.h"
#include "velm/anew.h"

namespace {

using Activities = XinHuoDongGanS;

// The window with two activities about bosses, one behind each tab.
struct XinKuangHuan : boss_kuanghuanUI {
    UIBase3D* shownPage = nullptr;
    TabPane& tabs = add<TabPane>(then(&XinKuangHuan::select));

    XinKuangHuan() {
        tabs.addBtnArr({&templeTab, &trialTab});
        addEvent(Events::return_qmbosshddata, &XinKuangHuan::returnAwardList);
        addEvent(Events::activityChanged, [this](int32_t hid) {
            if (hid == running(tabs.index())) returnAwardList(hid, 0, false);
        });
        followTishi(templeTab, templeTab.width() - 26, 2,
                    [] { return session<Activities>().isAnyDue(Activities::QuanBossId); });
        followTishi(trialTab, trialTab.width() - 26, 2,
                    [] { return session<Activities>().isAnyDue(Activities::QuanBossXiYouId); });
    }
    void opened() override { tabs.setindex(std::clamp(index, 0, 1), true); }
    void close(const std::string& type = {}) override {
        boss_kuanghuanUI::close(type);
        if (auto* panel = dynamic_cast<ActivityPanel*>(shownPage)) panel->clears();
    }

    // When the activity of the tab is over, the other tab is selected.
    void select(int tab) {
        if (!running(tab)) {
            tab = 1 - tab;
            tabs.setselected(tab);
        }
        int32_t hid = running(tab);
        if (hid) shownPage = ActivityPanel::change(shownPage, page, hid, Activities::AllBoss);
    }
    // Returns the id of the tab's activity, or 0 if it isn't running.
    static int32_t running(int tab) {
        const auto& ids = session<Activities>().getHDArr(Activities::AllBoss);
        int32_t hid = tab < std::ssize(ids) ? ids[static_cast<size_t>(tab)] : 0;
        return session<Activities>().ActivityHave(hid) ? hid : 0;
    }
    // Draws the page again. Only after the player has taken a reward the lists go back to their beginning.
    void returnAwardList(int32_t hid, int32_t row, bool isClaimed) {
        ShownAnew anew(!isClaimed);
        if (shownPage && isClaimed) View::startAll(*shownPage);
        if (auto* panel = dynamic_cast<ActivityPanel*>(shownPage)) panel->returnAward(hid, row, isClaimed);
    }
};

const Registered<XinKuangHuan> quanminboss("quanminboss");

}  // namespace
