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
    constexpr double width = 130, height = 140, most = 1.5;  // small monsters are drawn nearly as large as these
    const Value& monster = table("robot")[model];
    double wide = monster.d("select_w"), high = monster.d("select_h");
    figure.scale(wide && high ? std::clamp(std::min(width / wide, height / high), 1., most) : 1);
    figure.setSourcedata(AnCategory::NEIGUAN, model, true);
}

void Podium::showOutfit(int32_t cid) {
    constexpr double shoulders = 90;
    constexpr int32_t wings[] = {52, 53};
    figure.y(has(wings, table("item")[cid].i("type")) ? shoulders : 0);  // they are drawn for somebody who wears them
    show(AnCategory::getjid(cid));
}

void Podium::celebrate(const std::string& effect) { UIeffadd::playOnceEff(effect, *this, width() / 2, height() / 2); }

void Podium::resized() {
    constexpr double ground = .8, usual = 200;  // figures are drawn for a circle of that size
    feet_.setPosition(width() / 2, height() * ground);
    feet_.scale(height() / usual);
    Image::resized();
}

void BossActionControl(GameClip2D& boss) {
    boss.mouseEnabled = true;
    boss.uirect = Rectangle{-90, -200, 180, 210};  // over its feet
    auto rest = [boss = &boss] {
        boss->overhandler({});
        boss->setAction(AnConst::STAND);
    };
    auto strike = [boss = &boss, rest] {
        boss->setAction(AnConst::ATTACK);
        boss->overhandler(boss->then(rest));
    };
    boss.clickHandler(boss.then(strike));
}

static const OfferAs strikes("BossActionControl.new", [](GameClip2D* boss) {
    if (boss) BossActionControl(*boss);
});
static const Registered<Podium> podium;  // layout documents name it
