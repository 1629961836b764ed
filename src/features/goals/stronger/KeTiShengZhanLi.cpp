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
#include "velm/OfferRow.h"
#include "velm/UILayout.h"
#include "world/map/MapSprite.h"

namespace {

struct Way {
    int32_t type = 0;
    std::string exts;  // its name, a panel and its tab

    std::string part(size_t place) const {
        auto parts = split(exts, ',');
        return place < parts.size() ? std::string(parts[place]) : "";
    }
};
std::vector<Way> waysToGrow() {
    const Value &row = table("fight_sundry")[30], &types = row["ketisheng2"];
    std::string texts = row.s("ketisheng1");
    std::vector<std::string_view> all = split(texts, '|');
    std::vector<Way> ways;
    for (int32_t type : session<GameStatic>().Listrr) {
        Way& way = ways.emplace_back(type);
        for (size_t i = 0; i < std::min(all.size(), types.size()); ++i)
            if (types[static_cast<int64_t>(i)].i() == type) way.exts = all[i];
    }
    return ways;
}

struct KTZListItem : ketisheng1UI {
    Way way;

    KTZListItem() {
        click(btn_qw, [this] { UIopenManager::Open({way.part(1), Value(way.part(2)).i()}); });
    }
    void dataSource(const Way& shown) {
        way = shown;
        lab_name.text(way.part(0));
    }
};

// What the player could make stronger now, beside the skills.
struct KeTiShengZhanLi : TapAway<ketishenglbUI> {
    KeTiShengZhanLi() {
        popupCenter(false);
        closesWithScene(*this);
        above = 15;
        beside = 28;
        addEvent(Events::upzhukong_singered, [this](int32_t, bool) {
            if (isPopup()) redraw();
        });
    }
    void opened() override { redraw(); }
    bool isNear(const UIPoint& at) const { return isPopup() && area().contains(at.x - x(), at.y - y()); }
    void redraw() {
        std::vector<Way> ways = waysToGrow();
        drop(ways, [](const Way& way) { return way.part(1).empty(); });
        list_item.array<KTZListItem>(std::move(ways));
        list_item.fit(4, {&di, this});
        UILayout::layout(*this, {Anchor::Far, Anchor::Far, 320, 210});
    }
};
const Registered<KeTiShengZhanLi> keTiShengZhanLi;
const OfferRow<KTZListItem, Way> wayRow;
const OfferAs growsBy[] = {
    {"GameStatic.Listrr", Told{waysToGrow}},
    {"KeTiShengZhanLi.addItems", [](int32_t way, bool on) { SendEvent(Events::upzhukong_singered, way, on); }},
    {"KeTiShengZhanLi.Shows", [] { session<KeTiShengZhanLi>().show(); }}};
// Who misses it by little doesn't walk away from it.
const TouchGuard besideIt([](const UIPoint& at) {
    auto* ways = session().find<KeTiShengZhanLi>();
    return ways && ways->isNear(at);
});

}  // namespace
