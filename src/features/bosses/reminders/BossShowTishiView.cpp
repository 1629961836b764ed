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

// A boss for which the player has switched on the reminder, in one of its scenes.
struct Reminded {
    int32_t mid, mapid;
    // When the boss comes back, in seconds since 1970; 0 while it is there.
    int32_t die() const { return session<BossTiaoZhanMangeS>().getDieTimeNum(mid, mapid); }
};

// The reminders of the player, with one entry for each scene of a boss. Bosses that are alive stand first, then those
// that come back soonest.
std::vector<Reminded> reminded() {
    auto& bosses = session<BossTiaoZhanMangeS>();
    std::vector<Reminded> places;
    for (int32_t boss : bosses.bossTixing)
        for (const Value& scene : table("scene_elite")[boss]["scene"].items())
            if (bosses.isKnown(boss)) places.push_back({boss, scene.i()});
    sortBy(places, std::mem_fn(&Reminded::die));
    return places;
}

struct BossShuaXinListItem : bossshuaxin_listUI {
    void dataSource(const Reminded& boss) {
        int32_t returnTime = boss.die();
        int32_t stars = session<BossTiaoZhanMangeS>().starsOf(boss.mid, boss.mapid);
        nameLabel.text(table("scene_elite")[boss.mid].s("name"));
        sceneLabel.text(table("scene")[boss.mapid].s("name"));
        showIf(!returnTime, presentImage, returnedImage);
        showIf(returnTime, absentImage, returnTimeLabel);
        returnTimeLabel.text(DateUtil::getPeriodTimes(GlobalConfig::daojishi(returnTime)));
        showIf(stars > 0, starImage, starsClip);
        starsClip.index(std::max(stars - 1, 0));
    }
};

// The window with the bosses for which the player has switched on the reminder: whether they are there, or when they
// come back.
struct BossShowTishiView : TapAway<bossshuaxinUI> {
    BossShowTishiView() {
        above = 15;
        beside = 28;
        closesWithScene(*this);
        bossesList.selectHandler(then([this](int) { go(); }));
        addEvent(Events::upanimer_xinglvldata, [this](const BossStars&) { bossesList.refresh(); });
    }
    void opened() override {
        auto bosses = reminded();
        for (const Reminded& boss : bosses) SendEvent(Events::sendanimerxing_lvl, boss.mapid, boss.mid);
        bossesList.array<BossShuaXinListItem>(std::move(bosses));
        bossesList.selectedIndex(-1);
        doLoop(1000, &BossShowTishiView::count);
    }
    void removedFromStage() override { clearTimer(&BossShowTishiView::count); }
    void count() { bossesList.refresh(); }
    void go() {
        auto* boss = bossesList.selectedItem<Reminded>();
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
// The button on the main screen is visible if the player has reminders, except in battles with many players.
const Running isAsked(key, [] {
    bool isInBattle = MapUtil::here() == Map_SangShi || MapUtil::here() == MAP_PELMAR_WAR;
    return !isInBattle && !session<BossTiaoZhanMangeS>().bossTixing.empty();
});
const RedDot isThere(key, [] { return any(reminded(), [](const Reminded& boss) { return !boss.die(); }); });

}  // namespace
