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
    Value mapId;  // a monster whose name it has, and its level
    bool isSha;
    int32_t key() const { return msid; }
};
struct XinBossList : kaifu_boss_tipsUI {
    UILoader& head = add<UILoader>();

    XinBossList() {
        head.setPosition(img_boss.x() + 10, img_boss.y() + 10);
        head.setSize(80, 80);
        addChild(yijisha);
    }
    void dataSource(const Boss& boss) {
        lab_name.text(table("robot")[boss.mapId[0].i()].s("name"));
        boss_lvl.text(boss.mapId[1].s());
        head.load(UrlManager::getBossHead(std::to_string(boss.msid)));
        showIf(boss.isSha, yijisha);
    }
};

// Bosses that everybody hunts in the first days: a reward for each group of them.
class XinKaiFuBossView : public kaifu_bossUI, public ActivityRowsPanel {
public:
    XinKaiFuBossView() {
        awards_.y(img_wp2.y());
        awards_.targetObj(img_wp2.x(), img_wp2.width());
        btnbox.selectHandler(then([this](int page) {
            if (page >= 0 && page < std::ssize(pages_)) showPage(page);
        }));
        list_item.selectHandler(then([this](int) {
            if (auto* boss = list_item.selectedItem<Boss>()) chosen_ = boss->msid;
        }));
        click(but_lq, [this] { pages_[static_cast<size_t>(pageInde_)].claim(); });
        click(but_jisha, &XinKaiFuBossView::hunt);
    }

    void startOver() override {
        btnbox.selectedIndex(-1);
        list_item.selectedIndex(-1);
    }

private:
    void redraw() override {
        auto pages = rows();
        if (pages.empty()) return;
        pages_ = std::move(pages);
        std::vector<BossPage> tabs;
        for (const ShownRow& page : pages_)
            tabs.push_back({page.data.s("special_condition_desc"), page.isDue(), page.isDone()});
        btnbox.array<XinbossQMItem>(std::move(tabs));
        btnbox.keep(firstPage());
    }
    // Where there is something to take, or else to do.
    int firstPage() const {
        for (int32_t state : {XinHuoDong::Claimable, XinHuoDong::NotYet})
            if (int page = indexOf(pages_, state, &ShownRow::state); page >= 0) return page;
        return 0;
    }

    void showPage(int index) {
        pageInde_ = index;
        const ShownRow& page = pages_[static_cast<size_t>(index)];
        setAwaditem(awards_, page.data["award_items"], page.data["award_num"]);
        showIf(page.isDue(), but_lq);
        showIf(page.state == XinHuoDong::NotYet, but_jisha);
        showIf(page.state == XinHuoDong::Taken, yilingquh);
        ObjFilterUtil::showEffect(but_lq, page.isDue());
        showBosses(page);
    }
    // The count of such a row has a bit for each boss.
    void showBosses(const ShownRow& page) {
        std::vector<Boss> bosses;
        for (const Value& boss : page.data["get_condition1"].items()) {
            auto place = static_cast<int>(bosses.size());
            bosses.push_back({boss.i(), page.data["special_condition"][place], (page.count >> place & 1) != 0});
        }
        int alive = indexOf(bosses, false, &Boss::isSha);
        list_item.array<XinBossList>(std::move(bosses));
        list_item.keep(alive);
    }
    void hunt() { UIopenManager::Open({.type = "yongzhezhilu", .action = MenuParams::OPEN, .tag = chosen_}); }

    std::vector<ShownRow> pages_;
    int pageInde_ = 0;
    int32_t chosen_ = 0;
    BaseBoxpanel& awards_ = add<BaseBoxpanel>(4, 1, SlotLook{.offx = 3});
};

const ActivityKind<XinKaiFuBossView> xinKaiFuBossView(8);
const OfferRow<XinBossList> bossRow;  // for scripts

}  // namespace
