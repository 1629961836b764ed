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

using Activities = XinHuoDongGanS;

// Keeps the server's last answer: who was the first to kill each boss.
struct FirstKills : BaseControl {
    std::vector<FirstKill> bossShaArr;
    FirstKills() {
        reply(listFirstKillers, [this](const std::vector<FirstKill>& kills) { bossShaArr = kills; });
    }
};

// A row of the activity, with the reward for the first player who kills a boss.
struct FirstKillRow {
    Value data;
    std::string name;  // the player who was the first; empty until the boss was killed

    int32_t key() const { return data.i("get_condition1"); }
    const Value& boss() const { return table("robot")[key()]; }
};

struct shouShaItem : huodong_bossshousha_listUI {
    BaseBoxpanel& awards = addOver<BaseBoxpanel>(rewardSlot, 4, 1, SlotLook{.offx = 3});
    int32_t boss = 0;

    shouShaItem() {
        click(showButton, [this] { UIopenManager::Open({.type = "yongzhezhilu", .tag = boss}); });
    }
    void dataSource(const FirstKillRow& row) {
        boss = row.key();
        bool isKilled = !row.name.empty();
        setAwaditem(awards, row.data["award_items"], row.data["award_num"]);
        nameLabel.text(row.boss().s("name"));
        levelLabel.text(levelText(row.boss().i("lvl")));
        sceneLabel.text(table("scene")[row.data.i("special_condition")].s("name"));
        winnerLabel.text(row.name);
        showIf(isKilled, winnerLabel);
        showIf(!isKilled, showButton);
    }
    // Levels above 1000 count transmigrations.
    static std::string levelText(int32_t level) {
        constexpr int32_t transmigrations = 1000;
        if (level > transmigrations) return std::to_string(level % transmigrations) + "转";
        return std::to_string(level) + "级";
    }
};

// The window with the first player of the server who has killed each boss, and his reward.
struct XinBossShowShaView : huodong_bossshoushaUI {
    BaseControl server;
    std::vector<int32_t> groups;
    std::vector<FirstKillRow> rows;

    XinBossShowShaView() {
        server.reply(listFirstKillers, [this] { showKills(); });
        groupsList.selectHandler(then([this](int tab) {
            if (tab >= 0 && tab < std::ssize(groups)) showGroup(groups[static_cast<size_t>(tab)]);
        }));
    }
    void startOver() override { groupsList.selectedIndex(-1); }
    void opened() override {
        server.con.Send(listFirstKillers);
        setDate(Activities::ssBossId);
    }
    // Shows the activity with the id `hid`. Its bosses are sorted into groups, with a tab for each.
    void setDate(int32_t hid) {
        periodLabel.text(activityTime(hid));
        rulesLabel.text(table("activity_info")[hid].s("activity_desc"));
        bool isRunning = session<Activities>().ActivityHave(hid);
        if (!isRunning) return;
        rows.clear();
        groups.clear();
        std::vector<BossPage> tabs;
        for (const Activities::Row& row : session<Activities>().getOtherHDArr(hid)) {
            rows.push_back({row.row, ""});
            int32_t group = row.row.i("get_condition1_num");
            if (has(groups, group)) continue;
            groups.push_back(group);
            std::string groupName = row.row.s("special_condition_desc");
            tabs.push_back({.name = groupName, .isDue = false, .isDone = false});
        }
        groupsList.array<XinbossQMItem>(std::move(tabs));
        showKills();
    }
    void showKills() {
        for (const FirstKill& kill : session<FirstKills>().bossShaArr)
            for (FirstKillRow& row : rows)
                if (row.key() == kill.mid) row.name = kill.name;
        groupsList.keep();
    }
    // Lists the bosses of a group. Those that nobody has killed yet stand first.
    void showGroup(int32_t group) {
        std::vector<FirstKillRow> bosses = rows;
        drop(bosses, [group](const FirstKillRow& row) { return row.data.i("get_condition1_num") != group; });
        sortBy(bosses, [](const FirstKillRow& row) {
            bool isKilled = !row.name.empty();
            return std::pair(isKilled, row.boss().i("lvl"));
        });
        bossesList.array<shouShaItem>(std::move(bosses));
    }
};

const Registered<XinBossShowShaView> bossshousha("bossshousha");
const Controller<FirstKills> firstKillsCome;

// For scripts.
const OfferRow<shouShaItem> firstKillRow;
const OfferRow<XinbossQMItem, BossPage> pageRow([](const Value& record) {
    int32_t state = record.i("state");
    return BossPage{record.s("name", record.s()), state == XinHuoDong::Claimable, state == XinHuoDong::Taken};
});
const ScriptCommand firstKillsEvent("upbossshousha", listFirstKillers);
const ScriptNews<std::vector<FirstKill>> killsCame("upbossshousha_data", {listFirstKillers});
const Offer<&FirstKills::bossShaArr> onBlackboard("GlobalVar");

}  // namespace
