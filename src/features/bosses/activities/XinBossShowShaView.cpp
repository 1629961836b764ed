#include "features/bosses/activities/messages.h"
#include "features/bosses/activities/XinbossQMItem.h"
#include "gamedata/Definitions.h"
#include "gamedata/XinHuoDongGanS.h"
#include "huodong_bossshousha_listUI.h"
#include "huodong_bossshoushaUI.h"
#include "net/ScriptRows.h"
#include "screens/panels/ActivityTime.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "velm/OfferRow.h"

namespace {

const Refusal firstKills(Silent, {listFirstKillers});

using All = XinHuoDongGanS;

// Who was the first to beat a boss, as the server has told last.
struct FirstKills : BaseControl {
    std::vector<FirstKill> bossShaArr;
    FirstKills() {
        reply(listFirstKillers, [this](const std::vector<FirstKill>& kills) { bossShaArr = kills; });
    }
};

struct FirstKillRow {
    Value data;
    std::string name;  // of who was the first; empty while it can still be had

    int32_t key() const { return data.i("get_condition1"); }
    const Value& boss() const { return table("robot")[key()]; }
};

struct shouShaItem : huodong_bossshousha_listUI {
    BaseBoxpanel& awards = addOver<BaseBoxpanel>(img_wp2, 4, 1, SlotLook{.offx = 3});
    int32_t boss = 0;

    shouShaItem() {
        click(btn_chakan, [this] { UIopenManager::Open({.type = "yongzhezhilu", .tag = boss}); });
    }
    void dataSource(const FirstKillRow& row) {
        boss = row.data.i("get_condition1");
        int32_t lvl = row.boss().i("lvl");
        setAwaditem(awards, row.data["award_items"], row.data["award_num"]);
        lab_name.text(row.boss().s("name"));
        lab_dejyi9.text(lvl > 1000 ? std::to_string(lvl % 1000) + "转" : std::to_string(lvl) + "级");
        lab_map.text(table("scene")[row.data.i("special_condition")].s("name"));
        lab_paiming.text(row.name);
        showIf(!row.name.empty(), lab_paiming);
        showIf(row.name.empty(), btn_chakan);
    }
};

// Who was the first of the server to beat each boss, and what he got for it.
struct XinBossShowShaView : huodong_bossshoushaUI {
    BaseControl server;
    std::vector<int32_t> groups;
    std::vector<FirstKillRow> rows;

    XinBossShowShaView() {
        server.reply(listFirstKillers, [this] { showKills(); });
        btnbox.selectHandler(then([this](int tab) {
            if (tab >= 0 && tab < std::ssize(groups)) showGroup(groups[static_cast<size_t>(tab)]);
        }));
    }
    void startOver() override { btnbox.selectedIndex(-1); }
    void opened() override {
        server.con.Send(listFirstKillers);
        setDate(All::ssBossId);
    }
    void setDate(int32_t hid) {
        lab_time.text(activityTime(hid));
        lab_sm.text(table("activity_info")[hid].s("activity_desc"));
        if (!session<All>().ActivityHave(hid)) return;
        rows.clear();
        groups.clear();
        std::vector<BossPage> tabs;
        for (const All::Row& row : session<All>().getOtherHDArr(hid)) {
            rows.push_back({row.row, ""});
            int32_t group = row.row.i("get_condition1_num");
            if (has(groups, group)) continue;
            groups.push_back(group);
            tabs.push_back({row.row.s("special_condition_desc"), false, false});
        }
        btnbox.array<XinbossQMItem>(std::move(tabs));
        showKills();
    }
    void showKills() {
        for (const FirstKill& kill : session<FirstKills>().bossShaArr)
            for (FirstKillRow& row : rows)
                if (row.data.i("get_condition1") == kill.mid) row.name = kill.name;
        btnbox.keep();
    }
    // What can still be had stands first.
    void showGroup(int32_t group) {
        std::vector<FirstKillRow> shown = rows;
        drop(shown, [group](const FirstKillRow& row) { return row.data.i("get_condition1_num") != group; });
        sortBy(shown, [](const FirstKillRow& row) { return std::pair(!row.name.empty(), row.boss().i("lvl")); });
        list_cz.array<shouShaItem>(std::move(shown));
    }
};

const Registered<XinBossShowShaView> bossshousha("bossshousha");
const Controller<FirstKills> firstKillsCome;

// For scripts.
const OfferRow<shouShaItem> firstKillRow;
const OfferRow<XinbossQMItem, BossPage> pageRow([](const Value& told) {
    int32_t state = told.i("state");
    return BossPage{told.s("name", told.s()), state == XinHuoDong::Claimable, state == XinHuoDong::Taken};
});
const ScriptCommand firstKillsEvent("upbossshousha", listFirstKillers);
const ScriptNews<std::vector<FirstKill>> killsCame("upbossshousha_data", {listFirstKillers});
const Offer<&FirstKills::bossShaArr> onBlackboard("GlobalVar");

}  // namespace
