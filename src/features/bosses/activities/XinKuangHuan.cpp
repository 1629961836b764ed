#include "boss_kuanghuanUI.h"
#include "features/bosses/activities/events.h"
#include "gamedata/XinHuoDongGanS.h"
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
        followTishi(but_shendian, but_shendian.width() - 26, 2,
                    [] { return session<All>().isAnyDue(All::QuanBossId); });
        followTishi(btn_xiyou, btn_xiyou.width() - 26, 2, [] { return session<All>().isAnyDue(All::QuanBossXiYouId); });
    }
    void opened() override {
        int wanted = std::clamp(index, 0, 1);
        tabs.setindex(wanted, true);
        if (!shown) tabs.setindex(1 - wanted, true);  // the wanted one is over
    }
    void close(const std::string& type = {}) override {
        boss_kuanghuanUI::close(type);
        if (auto* panel = dynamic_cast<ActivityPanel*>(shown)) panel->clears();
    }

    // One that is over leaves the other's page and its mark where they are.
    void select(int tab) {
        const auto& activities = session<All>().getHDArr(All::AllBoss);
        if (tab < 0 || tab >= std::ssize(activities)) return;
        int32_t hid = activities[static_cast<size_t>(tab)];
        if (session<All>().ActivityHave(hid)) shown = ActivityPanel::change(shown, page, hid, All::AllBoss);
        else if (shown) tabs.setselected(1 - tab);
    }
    void returnAwardList(int32_t hid, int32_t row, bool claimed) {
        ShownAnew anew(!claimed);
        if (shown && claimed) View::startAll(*shown);
        if (auto* panel = dynamic_cast<ActivityPanel*>(shown)) panel->returnAward(hid, row, claimed);
    }
};

const Registered<XinKuangHuan> quanminboss("quanminboss");

}  // namespace
