#include "features/bosses/activities/XinbossQMItem.h"
#include "gamedata/Definitions.h"
#include "gamedata/UrlManager.h"
#include "kaifu_boss_tipsUI.h"
#include "kaifu_bossUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/ObjFilterUtil.h"
#include "velm/OfferRow.h"
#include "velm/UILoader.h"

namespace {

struct Boss {
    int32_t msid;
    Value mapId;  // two numbers: the monster whose name is shown, and the level
    bool isSha;   // the player has killed it
    int32_t key() const { return msid; }
};
struct XinBossList : kaifu_boss_tipsUI {
    UILoader& head = add<UILoader>();

    XinBossList() {
        head.setPosition(headImage.x() + 10, headImage.y() + 10);
        head.setSize(80, 80);
        addChild(killedImage);
    }
    void dataSource(const Boss& boss) {
        nameLabel.text(table("robot")[boss.mapId[0].i()].s("name"));
        levelLabel.text(boss.mapId[1].s());
        head.load(UrlManager::getBossHead(std::to_string(boss.msid)));
        showIf(boss.isSha, killedImage);
    }
};

// An activity in the first days of a server: the player kills all bosses of a group for a reward.
class XinKaiFuBossView : public kaifu_bossUI, public ActivityRowsPanel {
public:
    XinKaiFuBossView() {
        awards_.y(rewardSlot.y());
        awards_.targetObj(rewardSlot.x(), rewardSlot.width());
        pagesList.selectHandler(then([this](int page) {
            if (page >= 0 && page < std::ssize(pages_)) showPage(page);
        }));
        bossesList.selectHandler(then([this](int) {
            if (auto* boss = bossesList.selectedItem<Boss>()) selectedBoss_ = boss->msid;
        }));
        click(claimButton, [this] { pages_[static_cast<size_t>(pageInde_)].claim(); });
        click(huntButton, &XinKaiFuBossView::hunt);
    }

    void startOver() override {
        pagesList.selectedIndex(-1);
        bossesList.selectedIndex(-1);
    }

private:
    void redraw() override {
        auto pages = rows();
        if (pages.empty()) return;
        pages_ = std::move(pages);
        std::vector<BossPage> tabs;
        for (const ShownRow& page : pages_)
            tabs.push_back({page.data.s("special_condition_desc"), page.isDue(), page.isDone()});
        pagesList.array<XinbossQMItem>(std::move(tabs));
        pagesList.keep(firstPage());
    }
    // The page that is selected first: one with a reward that the player can take, or else one that isn't finished.
    int firstPage() const {
        for (int32_t state : {XinHuoDong::Claimable, XinHuoDong::NotYet}) {
            int page = indexOf(pages_, state, &ShownRow::state);
            if (page >= 0) return page;
        }
        return 0;
    }

    void showPage(int index) {
        pageInde_ = index;
        const ShownRow& page = pages_[static_cast<size_t>(index)];
        setAwaditem(awards_, page.data["award_items"], page.data["award_num"]);
        showIf(page.isDue(), claimButton);
        showIf(page.state == XinHuoDong::NotYet, huntButton);
        showIf(page.state == XinHuoDong::Taken, claimedImage);
        ObjFilterUtil::showEffect(claimButton, page.isDue());
        showBosses(page);
    }
    // The row's `count` isn't a number here: each of its bits says whether the player has killed one of the bosses.
    void showBosses(const ShownRow& page) {
        std::vector<Boss> bosses;
        for (const Value& boss : page.data["get_condition1"].items()) {
            auto place = static_cast<int>(bosses.size());
            bool isKilled = (page.count >> place & 1) != 0;
            bosses.push_back({boss.i(), page.data["special_condition"][place], isKilled});
        }
        int firstAlive = indexOf(bosses, false, &Boss::isSha);
        bossesList.array<XinBossList>(std::move(bosses));
        bossesList.keep(firstAlive);
    }
    void hunt() { UIopenManager::Open({.type = "yongzhezhilu", .action = MenuParams::OPEN, .tag = selectedBoss_}); }

    std::vector<ShownRow> pages_;
    int pageInde_ = 0;
    int32_t selectedBoss_ = 0;
    BaseBoxpanel& awards_ = add<BaseBoxpanel>(4, 1, SlotLook{.offx = 3});
};

const ActivityKind<XinKaiFuBossView> xinKaiFuBossView(8);
const OfferRow<XinBossList> bossRow;  // for scripts

}  // namespace
