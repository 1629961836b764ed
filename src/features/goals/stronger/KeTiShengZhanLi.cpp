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

// A way in which the player can become stronger now. Scripts use the names of the fields.
struct Way {
    int32_t type = 0;
    std::string exts;  // the name of the way, the key of a panel, and a tab, separated by commas

    // The part of `exts` at this index; empty if there is none.
    std::string part(size_t index) const {
        auto parts = split(exts, ',');
        return index < parts.size() ? std::string(parts[index]) : "";
    }
    std::string name() const { return part(0); }
    std::string panel() const { return part(1); }
    int32_t tab() const { return Value(part(2)).i(); }
};
// The ways in which the player can become stronger now. The table has a text for each type of way.
std::vector<Way> waysToGrow() {
    const Value &row = table("fight_sundry")[30], &types = row["ketisheng2"];
    std::string column = row.s("ketisheng1");
    std::vector<std::string_view> texts = split(column, '|');  // one for each of the `types`
    std::vector<Way> ways;
    for (int32_t type : session<GameStatic>().Listrr) {
        Way& way = ways.emplace_back(type);
        for (size_t i = 0; i < std::min(texts.size(), types.size()); ++i)
            if (types[static_cast<int64_t>(i)].i() == type) way.exts = texts[i];
    }
    return ways;
}

struct KTZListItem : ketisheng1UI {
    Way way;

    KTZListItem() {
        click(goThereButton, [this] { UIopenManager::Open({way.panel(), way.tab()}); });
    }
    void dataSource(const Way& shown) {
        way = shown;
        nameLabel.text(way.name());
    }
};

// A list of ways in which the player can become stronger now. It stands beside the buttons of his skills. A tap
// elsewhere closes it.
struct KeTiShengZhanLi : TapAway<ketishenglbUI> {
    KeTiShengZhanLi() {
        popupCenter(false);
        closesWithScene(*this);
        above = 15;
        beside = 28;
        // The abilities that the player can improve have changed.
        addEvent(Events::upzhukong_singered, [this](int32_t, bool) {
            if (isPopup()) redraw();
        });
    }
    void opened() override { redraw(); }
    bool isNear(const UIPoint& place) const { return isPopup() && area().contains(place.x - x(), place.y - y()); }
    void redraw() {
        std::vector<Way> ways = waysToGrow();
        drop(ways, [](const Way& way) { return way.panel().empty(); });
        wayList.array<KTZListItem>(std::move(ways));
        wayList.fit(4, {&backgroundImage, this});
        UILayout::layout(*this, {Anchor::Far, Anchor::Far, 320, 210});
    }
};
const Registered<KeTiShengZhanLi> keTiShengZhanLi;
const OfferRow<KTZListItem, Way> wayRow;
const OfferAs growsBy[] = {
    {"GameStatic.Listrr", Told{waysToGrow}},
    {"KeTiShengZhanLi.addItems", [](int32_t way, bool on) { SendEvent(Events::upzhukong_singered, way, on); }},
    {"KeTiShengZhanLi.Shows", [] { session<KeTiShengZhanLi>().show(); }}};
// A tap that just misses the list doesn't move the player's character.
const TouchGuard besideList([](const UIPoint& place) {
    auto* list = session().find<KeTiShengZhanLi>();
    return list && list->isNear(place);
});

}  // namespace
