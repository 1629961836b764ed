#include "combat/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "ketisheng1UI.h"
#include "ketishenglbUI.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/TapAway.h"
#include "script/Offer.h"
#include "script/session.h"
#include "velm/UILayout.h"
#include "world/map/MapSprite.h"

namespace {

// A name, a panel and its tab.
using Way = std::vector<std::string>;
Way wayOf(int32_t type) {
    const Value &row = table("fight_sundry")[30], &types = row["ketisheng2"];
    std::string texts = row.s("ketisheng1");
    std::vector<std::string_view> all = split(texts, '|');
    Way way;
    for (size_t i = 0; i < std::min(all.size(), types.size()); ++i)
        if (types[static_cast<int64_t>(i)].i() == type)
            for (std::string_view field : split(all[i], ',')) way.emplace_back(field);
    way.resize(3);
    return way;
}

struct KTZListItem : ketisheng1UI {
    Way way;

    KTZListItem() {
        click(btn_qw, [this] { UIopenManager::Open({way[1], Value(way[2]).i()}); });
    }
    void dataSource(const Way& shown) {
        way = shown;
        lab_name.text(way[0]);
    }
};

// What the player could make stronger now, beside the skills.
struct KeTiShengZhanLi : TapAway<ketishenglbUI> {
    KeTiShengZhanLi() {
        popupCenter(false);
        closesWithScene(*this);
        above = 15, beside = 28;
        addEvent(Events::upzhukong_singered, [this](int32_t, bool) {
            if (isPopup()) redraw();
        });
    }
    void opened() override { redraw(); }
    bool isNear(const UIPoint& at) const { return isPopup() && area().contains(at.x - x(), at.y - y()); }
    void redraw() {
        std::vector<Way> ways;
        for (int32_t type : session<GameStatic>().Listrr) ways.push_back(wayOf(type));
        drop(ways, [](const Way& way) { return way[1].empty(); });
        list_item.array<KTZListItem>(std::move(ways));
        list_item.fit(4, {&di, this});
        UILayout::layout(*this, {Anchor::Far, Anchor::Far, 320, 210});
    }
};
const Registered<KeTiShengZhanLi> keTiShengZhanLi;
struct Suggestion {
    int32_t type;
    std::string exts;
};
const OfferAs growsBy[] = {
    {"GameStatic.Listrr", Told{[] {
         std::vector<Suggestion> all;
         for (int32_t type : session<GameStatic>().Listrr) {
             Way way = wayOf(type);
             all.push_back({type, way[0] + "," + way[1] + "," + way[2]});
         }
         return all;
     }}},
    {"KeTiShengZhanLi.addItems", [](int32_t way, bool on) { SendEvent(Events::upzhukong_singered, way, on); }},
    {"KeTiShengZhanLi.Shows", [] { session<KeTiShengZhanLi>().show(); }}};
// Who misses it by little doesn't walk away from it.
const TouchGuard besideIt([](const UIPoint& at) {
    auto* ways = session().find<KeTiShengZhanLi>();
    return ways && ways->isNear(at);
});

}  // namespace
