/*
 * Shows life and mana as two liquids whose height follows the share of the maximum. The
 * constructor places the clips, subscribes to the event for changed values and draws once; after
 * that the event drives update, which hands both shares to fill.
 */
#include "session/hud/Orb.h"

#include "gamedata/UserData.h"
#include "world/replication/events.h"
#include "zhukongUI.h"

namespace {

constexpr double HPHeight = 100, radius = HPHeight / 2, lineWidth = 52;
constexpr double narrowest = 15;  // a shorter line on the liquid is left out

std::shared_ptr<GameClip2D> clip(zhukongUI& panel, const char* name) {
    auto made = make<GameClip2D>();
    made->setSourcedata("effect", name, true);
    made->setPosition(panel.qiudi.x() + panel.qiudi.width() / 2, panel.qiudi.y() + panel.qiudi.height() / 2);
    panel.addAt(made, panel.getChildIndex(panel.lab_xue));
    return made;
}

double share(double part, double whole) { return whole > 0 ? std::clamp(part / whole, 0., 1.) : 0; }

}  // namespace

Orb::Orb(zhukongUI& panel)
    : life_{panel.lab_xue, clip(panel, "qiu_hong"), clip(panel, "qiu_tiao_hong")},
      mana_{panel.lab_lan, clip(panel, "qiu_lan"), clip(panel, "qiu_tiao_lan")} {
    addEvent(Events::playerhpmpchange, &Orb::update);
    update();
}

void Orb::update() {
    const PlayerData& me = myself();
    fill(life_, share(static_cast<double>(me.hp), static_cast<double>(me.maxhp)));
    fill(mana_, share(me.mp, me.maxmp));
}

void Orb::fill(Half& half, double share) {
    // A half starts with share -1, outside the range 0 to 1, so its first call gets past this test
    // and draws.
    if (std::exchange(half.share, share) == share) return;
    double level = radius - share * HPHeight;  // below the middle
    if (share < 1) half.liquid->scrollRect({-HPHeight, level, HPHeight * 2, HPHeight});
    else half.liquid->removeScrollRect();
    // Half the chord of the circle at this level: for a share of 0.75 the level is -25 and the
    // width 43.3; for 0.02 they are 48 and 14, too short to show the surface.
    double width = std::sqrt(radius * radius - level * level);
    half.surface->y(half.liquid->y() + level);
    half.surface->scaleX(width / lineWidth);
    half.surface->visible(width > narrowest);
    half.label.text(std::to_string(static_cast<int>(share * 100)) + "%");
}
