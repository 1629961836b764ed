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

constexpr int rollTogether = 200, expSeen = 3000, powerSeen = 2000;
constexpr double fade = 1, powerSpacing = 20;

struct ExpRollViews : Owner {
    std::shared_ptr<ExpRollView> player = make<ExpRollView>(false), hero = make<ExpRollView>(true);
};

std::shared_ptr<GameClip2D> burst(UIBase3D& view, const char* name, double scale) {
    auto clip = make<GameClip2D>();
    clip->setSourcedata("effect", name, true);
    clip->frameSpeed = 100;
    clip->scale(scale);
    clip->setPosition(view.width() / 2, view.height() / 2);
    return clip;
}

void play(UIBase3D& view, const std::shared_ptr<GameClip2D>& clip) {
    view.addChildAt(clip, 0);
    clip->gotoAndPlay(0);
    clip->overhandler(clip->then([clip = clip.get()] { clip->removeSelf(); }));
}

void show(UIBase3D& view) {
    Tween::stop(view);
    view.alpha(1);
    App::addChild(view.self());
}

}  // namespace

ExpRollView::ExpRollView(bool isHero)
    : digits_(make<ShuziGunDong>(clip_qifu)), burst_(burst(*this, "huodejingyan", 1.5)) {
    mouseEnabled = mouseChildren = false;
    standInColumn(*this, Rank::Gain, Anchor::Far, 235 - height());
    di.index(isHero);
    huodejingyan2.index(isHero);
    digits_->y(clip_qifu.y());
    addChild(digits_);
}

ExpRollView& ExpRollView::getView(std::string_view type) {
    auto& views = session<ExpRollViews>();
    return type == "heroExp" ? *views.hero : *views.player;
}

void ExpRollView::gundong(int64_t gain) {
    pending_ += gain;
    doOnce(rollTogether, &ExpRollView::roll);
}

bool ExpRollView::isLarge(int64_t gain) {
    constexpr int32_t usual = 1000000;
    int32_t least = table("fight_sundry").i("11");
    return gain > (least ? least : usual);
}

void ExpRollView::roll() {
    show(*this);
    digits_->creatStar(std::exchange(pending_, 0));
    digits_->x((width() - digits_->width()) / 2);
    play(*this, burst_);
    doOnce(expSeen, [this] { Tween::to(*this, fade, {.alpha = 0}, then([this] { removeSelf(); })); });
}

ZhanLiRollView::ZhanLiRollView(const char* name) : digits_(make<ShuziGunDong>(clip_zl)), burst_(burst(*this, name, 1)) {
    mouseEnabled = mouseChildren = false;
    digits_->setPosition(clip_zl.x(), clip_zl.y());
    addChild(digits_);
    // Below a window there is room for one. Above it stands what he has won, or another.
    follow(*this, [this] {
        return UIopenManager::isOpenModule() && this == &session<ZhanLiRollView>();
    }).tell([this](bool isBelow) { standInColumn(*this, Rank::Gain, isBelow ? Anchor::Far : Anchor::Near, 0); });
}

void ZhanLiRollView::rollZhanli(int32_t gain, bool up) {
    gain_ = gain;
    clip_jia.index(!up);
    digits_->chongzhi();
    show(*this);
    burst_->setPosition(di.x() + di.width() / 2, di.y() + di.height() / 2);
    play(*this, burst_);
    doOnce(rollTogether, [this] { digits_->creatStar(gain_, 100, powerSpacing); });
    doOnce(powerSeen, [this] { Tween::to(*this, fade, {.alpha = 0}, then([this] { removeSelf(); })); });
}

// For scripts.
static const OfferAs rolls[] = {
    {"ExpRollView.getView", [](std::string type) { return &ExpRollView::getView(type); }, "playerExp"},
    {"ZhanLiRollView.rollZhanli", [](int32_t gain) { session<ZhanLiRollView>().rollZhanli(gain); }},
    {"HeroZhanLiRollView.rollZhanli", [](int32_t gain, bool up) { session<HeroZhanLiRollView>().rollZhanli(gain, up); },
     true},
};
static const Offer<&ExpRollView::gundong> gains;
