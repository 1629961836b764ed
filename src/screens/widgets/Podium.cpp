#include "screens/widgets/Podium.h"

#include "animations/AnConst.h"
#include "base/lists.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Definitions.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "script/registry.h"

void Podium::show(const std::string& model) {
    if (shown_ == model) return;
    shown_ = model;
    // Small monsters are enlarged to this size, but at most by the factor `mostScale`.
    constexpr double wantedWidth = 130, wantedHeight = 140, mostScale = 1.5;
    const Value& monster = table("robot")[model];
    double width = monster.d("select_w"), height = monster.d("select_h");
    bool isMonster = width && height;
    figure.scale(isMonster ? std::clamp(std::min(wantedWidth / width, wantedHeight / height), 1., mostScale) : 1);
    figure.setSourcedata(AnCategory::NEIGUAN, model, true);
}

void Podium::showOutfit(int32_t cid) {
    constexpr double shoulderHeight = 90;
    constexpr int32_t wings[] = {52, 53};
    // The model of wings is drawn at the height of a player's shoulders, so it has to be moved down.
    figure.y(has(wings, table("item")[cid].i("type")) ? shoulderHeight : 0);
    show(AnCategory::getjid(cid));
}

void Podium::celebrate(const std::string& effect) { UIeffadd::playOnceEff(effect, *this, width() / 2, height() / 2); }

void Podium::resized() {
    constexpr double feetHeight = .8, usualSize = 200;  // the figures are drawn for a circle of this size
    feet_.setPosition(width() / 2, height() * feetHeight);
    feet_.scale(height() / usualSize);
    Image::resized();
}

// Lets the figure of a boss strike once when the player taps it. Afterwards it stands still again.
void BossActionControl(GameClip2D& boss) {
    boss.mouseEnabled = true;
    boss.uirect = Rectangle{-90, -200, 180, 210};  // the area for taps; the boss's feet are at 0, 0
    auto stand = [boss = &boss] {
        boss->overhandler({});
        boss->setAction(AnConst::STAND);
    };
    auto strike = [boss = &boss, stand] {
        boss->setAction(AnConst::ATTACK);
        boss->overhandler(boss->then(stand));  // called at the end of the animation
    };
    boss.clickHandler(boss.then(strike));
}

static const OfferAs strikes("BossActionControl.new", [](GameClip2D* boss) {
    if (boss) BossActionControl(*boss);
});
static const Registered<Podium> podium;  // layouts use the class by its name
