/*
 * Runs banners that appear, play a burst behind running digits, stay for a while and fade out.
 * Both kinds share the helpers burst, play and show, and start their digits after a short pause.
 * They differ in what happens to gains during that pause: ExpRollView adds them up in pending_,
 * while ZhanLiRollView keeps only the latest one in gain_.
 */
#include "session/hud/RollViews.h"

#include "animations/GameClip2D.h"
#include "gamedata/Definitions.h"
#include "screens/Column.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "script/session.h"
#include "velm/App.h"
#include "velm/Tween.h"

namespace {

constexpr int rollPause = 200, expShownFor = 3000, powerShownFor = 2000;  // milliseconds
constexpr double bannerFadeTime = 1, powerSpacing = 20;                   // seconds, and pixels

struct ExpRollViews : Owner {
    std::shared_ptr<ExpRollView> player = make<ExpRollView>(false), hero = make<ExpRollView>(true);
};

// An animation in the middle of a banner.
std::shared_ptr<GameClip2D> burst(UIBase3D& view, const char* name, double scale) {
    auto clip = make<GameClip2D>();
    clip->setSourcedata("effect", name, true);
    clip->frameSpeed = 100;
    clip->scale(scale);
    clip->setPosition(view.width() / 2, view.height() / 2);
    return clip;
}

// Plays the animation once, behind the digits.
void play(UIBase3D& view, const std::shared_ptr<GameClip2D>& clip) {
    view.addChildAt(clip, 0);
    clip->gotoAndPlay(0);
    // The handler holds a plain pointer, since a shared one stored in the clip itself would keep
    // the clip alive for good.
    clip->overhandler(clip->then([clip = clip.get()] { clip->removeSelf(); }));
}

void show(UIBase3D& view) {
    // A new gain can arrive while the banner is still fading. Without this stop the old fade would
    // go on lowering the alpha that is set next.
    Tween::stop(view);
    view.alpha(1);
    App::addChild(view.self());
}

}  // namespace

ExpRollView::ExpRollView(bool isHero)
    : digits_(make<ShuziGunDong>(digitClip)), burst_(burst(*this, "huodejingyan", 1.5)) {
    mouseEnabled = mouseChildren = false;
    standInColumn(*this, Rank::Gain, Anchor::Far, 235 - height());
    backgroundClip.index(isHero);
    titleClip.index(isHero);
    digits_->y(digitClip.y());
    addChild(digits_);
}

ExpRollView& ExpRollView::getView(std::string_view type) {
    auto& views = session<ExpRollViews>();
    return type == "heroExp" ? *views.hero : *views.player;
}

void ExpRollView::gundong(int64_t gain) {
    // Gains of 300 and 200 that arrive before roll runs appear as one 500.
    pending_ += gain;
    doOnce(rollPause, &ExpRollView::roll);
}

bool ExpRollView::isLarge(int64_t gain) {
    constexpr int32_t defaultLimit = 1000000;
    int32_t limit = table("fight_sundry").i("11");
    // A limit of 0 in the table stands for the default, and a gain equal to the limit doesn't
    // count as large.
    return gain > (limit ? limit : defaultLimit);
}

void ExpRollView::roll() {
    show(*this);
    // Taking the sum and clearing it in one step lets later gains start a new sum. The digits are
    // centred afterwards, when they hold the new number.
    digits_->creatStar(std::exchange(pending_, 0));
    digits_->x((width() - digits_->width()) / 2);
    play(*this, burst_);
    doOnce(expShownFor, [this] { Tween::to(*this, bannerFadeTime, {.alpha = 0}, then([this] { removeSelf(); })); });
}

ZhanLiRollView::ZhanLiRollView(const char* name)
    : digits_(make<ShuziGunDong>(digitClip)), burst_(burst(*this, name, 1)) {
    mouseEnabled = mouseChildren = false;
    digits_->setPosition(digitClip.x(), digitClip.y());
    addChild(digits_);
    // While a window is open the player's banner stands below it. There is only room for one, so the banner of the
    // heroes stays above.
    follow(*this, [this] {
        // HeroZhanLiRollView runs this constructor too, so the address tells the player's banner
        // from that of the heroes.
        return UIopenManager::isOpenModule() && this == &session<ZhanLiRollView>();
    }).tell([this](bool isBelow) { standInColumn(*this, Rank::Gain, isBelow ? Anchor::Far : Anchor::Near, 0); });
}

void ZhanLiRollView::rollZhanli(int32_t gain, bool up) {
    gain_ = gain;
    signClip.index(!up);
    digits_->chongzhi();
    show(*this);
    const Image& background = backgroundImage;
    // Centres the burst on the background picture, replacing the position in the middle of the
    // view that burst gave it.
    burst_->setPosition(background.x() + background.width() / 2, background.y() + background.height() / 2);
    play(*this, burst_);
    // Reads gain_ only when the pause is over, so a second call within 200 ms replaces the number.
    // The fade begins 2000 ms after the call, which leaves the digits about 1.8 seconds.
    doOnce(rollPause, [this] { digits_->creatStar(gain_, 100, powerSpacing); });
    doOnce(powerShownFor, [this] { Tween::to(*this, bannerFadeTime, {.alpha = 0}, then([this] { removeSelf(); })); });
}

static const OfferAs bannerCalls[] = {
    {"ExpRollView.getView", [](std::string type) { return &ExpRollView::getView(type); }, "playerExp"},
    {"ZhanLiRollView.rollZhanli", [](int32_t gain) { session<ZhanLiRollView>().rollZhanli(gain); }},
    {"HeroZhanLiRollView.rollZhanli", [](int32_t gain, bool up) { session<HeroZhanLiRollView>().rollZhanli(gain, up); },
     true},
};
static const Offer<&ExpRollView::gundong> gains;
