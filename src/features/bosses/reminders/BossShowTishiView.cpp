#include "bossshuaxin_listUI.h"
#include "bossshuaxinUI.h"
#include "config/GlobalConfig.h"
#include "features/bosses/hub/BossTiaoZhanMangeS.h"
#include "features/bosses/hub/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/room.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/TapAway.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "world/map/MapUtil.h"

namespace {

constexpr const char* key = "bossshuaxin";

// A boss that the player wants to hear of, in one of its places.
struct Reminded {
    int32_t mid, mapid;
    int32_t die() const { return session<BossTiaoZhanMangeS>().getDieTimeNum(mid, mapid); }
};

std::vector<Reminded> reminded() {
    auto& bosses = session<BossTiaoZhanMangeS>();
    std::vector<Reminded> all;
    for (int32_t boss : bosses.bossTixing)
        for (const Value& scene : table("scene_elite")[boss]["scene"].items())
            if (bosses.isKnown(boss)) all.push_back({boss, scene.i()});
    sortBy(all, std::mem_fn(&Reminded::die));
    return all;
}

struct BossShuaXinListItem : bossshuaxin_listUI {
    void dataSource(const Reminded& boss) {
        int32_t back = boss.die(), stars = session<BossTiaoZhanMangeS>().starsOf(boss.mid, boss.mapid);
        lab_1.text(table("scene_elite")[boss.mid].s("name"));
        lab_map.text(table("scene")[boss.mapid].s("name"));
        showIf(!back, boss_lv, yfh);
        showIf(back, boss_hong, lab_ywc);
        lab_ywc.text(DateUtil::getPeriodTimes(GlobalConfig::daojishi(back)));
        showIf(stars > 0, xingx_1, clip_xing);
        clip_xing.index(std::max(stars - 1, 0));
    }
};

// Whether the bosses that the player waits for are there, or how long they are still away.
struct BossShowTishiView : TapAway<bossshuaxinUI> {
    BossShowTishiView() {
        above = 15;
        beside = 28;
        closesWithScene(*this);
        btnbox.selectHandler(then([this](int) { go(); }));
        addEvent(Events::upanimer_xinglvldata, [this](const BossStars&) { btnbox.refresh(); });
    }
    void opened() override {
        auto bosses = reminded();
        for (const Reminded& boss : bosses) SendEvent(Events::sendanimerxing_lvl, boss.mapid, boss.mid);
        btnbox.array<BossShuaXinListItem>(std::move(bosses));
        btnbox.selectedIndex(-1);
        doLoop(1000, &BossShowTishiView::count);
    }
    void removedFromStage() override { clearTimer(&BossShowTishiView::count); }
    void count() { btnbox.refresh(); }
    void go() {
        auto* boss = btnbox.selectedItem<Reminded>();
        if (!boss) return;
        int tab = session<BossTiaoZhanMangeS>().getIndexs(boss->mid);
        close();
        UIopenManager::Open({.type = "yongzhezhilu", .index = tab, .action = MenuParams::OPEN});
    }
};

const Registered<BossShowTishiView> bossShowTishiView(key);
// For scripts.
const OfferMember shows("Shows", [](BossShowTishiView& list) { list.show(); });
const OfferRow<BossShuaXinListItem> reminderRow;
const OpenRule hasBosses(key, [] {
    bool isAny = !session<BossTiaoZhanMangeS>().bossTixing.empty();
    if (!isAny) Alert("暂时没有Boss提醒");
    return isAny;
});
const Running isAsked(key, [] {
    return MapUtil::here() != Map_SangShi && MapUtil::here() != MAP_PELMAR_WAR &&
           !session<BossTiaoZhanMangeS>().bossTixing.empty();
});
const RedDot isThere(key, [] { return any(reminded(), [](const Reminded& boss) { return !boss.die(); }); });

}  // namespace
