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

using All = XinHuoDongGanS;

// Two activities about bosses, one behind each tab.
struct XinKuangHuan : boss_kuanghuanUI {
    UIBase3D* shown = nullptr;  // the session keeps it
    TabPane& tabs = add<TabPane>(then(&XinKuangHuan::select));

    XinKuangHuan() {
        tabs.addBtnArr({&but_shendian, &btn_xiyou});
        addEvent(Events::return_qmbosshddata, &XinKuangHuan::returnAwardList);
        addEvent(Events::activityChanged, [this](int32_t hid) {
            if (hid == running(tabs.index())) returnAwardList(hid, 0, false);
        });
        followTishi(but_shendian, but_shendian.width() - 26, 2,
                    [] { return session<All>().isAnyDue(All::QuanBossId); });
        followTishi(btn_xiyou, btn_xiyou.width() - 26, 2, [] { return session<All>().isAnyDue(All::QuanBossXiYouId); });
    }
    void opened() override { tabs.setindex(std::clamp(index, 0, 1), true); }
    void close(const std::string& type = {}) override {
        boss_kuanghuanUI::close(type);
        if (auto* panel = dynamic_cast<ActivityPanel*>(shown)) panel->clears();
    }

    // The tab of one that is over leads to the other.
    void select(int tab) {
        if (!running(tab)) {
            tab = 1 - tab;
            tabs.setselected(tab);
        }
        if (int32_t hid = running(tab)) shown = ActivityPanel::change(shown, page, hid, All::AllBoss);
    }
    static int32_t running(int tab) {
        const auto& all = session<All>().getHDArr(All::AllBoss);
        int32_t hid = tab < std::ssize(all) ? all[static_cast<size_t>(tab)] : 0;
        return session<All>().ActivityHave(hid) ? hid : 0;
    }
    void returnAwardList(int32_t hid, int32_t row, bool claimed) {
        ShownAnew anew(!claimed);
        if (shown && claimed) View::startAll(*shown);
        if (auto* panel = dynamic_cast<ActivityPanel*>(shown)) panel->returnAward(hid, row, claimed);
    }
};

const Registered<XinKuangHuan> quanminboss("quanminboss");

}  // namespace
