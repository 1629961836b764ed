/*
 * Keeps a loading layer on top of the main UI while a scene loads. Show puts it there and resets
 * the progress, showProgress2 passes text and percentage on to the shared progress bar, and close
 * takes the layer away. Scripts drive the same steps through the tables at the end.
 */
#include "world/map/ScenceLoading.h"

#include "animations/GameClip2D.h"
#include "base/random.h"
#include "gamedata/Definitions.h"
#include "launcher/Mloading.h"
#include "script/Offer.h"
#include "velm/Image.h"
#include "velm/StageObj.h"
#include "velm/UI3D.h"
#include "velm/UILabel.h"

namespace {

constexpr double backgroundSize = 3000, tipWidth = 800;
constexpr int clipSpeed = 200, clipTime = 1000;  // milliseconds of each frame, and of the whole animation

// Cleared by the first constructor call, so later instances get no clip.
bool isFirstSinceStart = true;

}  // namespace

// Builds the loading screen: a black background, the progress bar, a line for tips, and for the first scene an
// animation.
ScenceLoading::ScenceLoading() : loadprops_(Mloading::shared()), textlab_(add<UILabel>()) {
    name = "ScenceLoading";
    // This is -750, so the square reaches from -750 to 2250 on both axes.
    constexpr double corner = -backgroundSize / 4;
    auto background = make<Image>("1");
    background->setSize(backgroundSize, backgroundSize);
    background->setPosition(corner, corner);
    background->color(0);
    addAt(background);
    uirect = Rectangle{corner, corner, backgroundSize, backgroundSize};
    mouseEnabled = true;
    textlab_.setSize(tipWidth, 30);
    textlab_.size(20);
    textlab_.color(0xFFFFFF);
    textlab_.align("center");
    textlab_.isHtml(true);
    if (!isFirstSinceStart) return;
    isFirstSinceStart = false;
    clip_ = make<GameClip2D>();
    clip_->frameSpeed = clipSpeed;
    clip_->setSourcedata("neiguan", "loading", true);
    clip_->gotoAndStop(0);
    addChild(clip_);
}

// Shows the loading screen with another random tip.
void ScenceLoading::Show() {
    // A removal still pending from close() would otherwise take away the screen that is being
    // shown again.
    clearTimer(&ScenceLoading::closed);
    addChildAt(loadprops_, 1);
    const auto& tips = table("xiaotishi").fields();
    // With 5 tips, a chance of 0.5 gives 2.5, which is cut to index 2. An empty table leaves the
    // label as it is.
    if (size_t count = tips.size())
        textlab_.text(tips[static_cast<size_t>(chance() * static_cast<float>(count))].value.s());
    // If the screen is already displayed, only the tip changes and the progress is kept.
    if (parent()) return;
    UI3D::main().addChild(self());
    updateLayout();
    showProgress2(0, "正在加载...");
}

void ScenceLoading::showProgress2(int percent, const std::string& text) {
    loadprops_->setLables(text);
    loadprops_->setpercent(percent);
    // The clip rests on frame 0 until exactly 100 is reported.
    if (percent == 100 && clip_) clip_->gotoAndPlay(0);
}

const std::string& ScenceLoading::getlables() const { return loadprops_->getText(); }

void ScenceLoading::close() {
    if (clip_) doOnce(clipTime, &ScenceLoading::closed);
    else closed();
}

void ScenceLoading::closed() {
    if (clip_) {
        clip_->removeSelf();
        // With the clip gone, later calls of close() take effect at once.
        clip_.reset();
    }
    removeSelf();
}

void ScenceLoading::updateLayout() {
    loadprops_->updateLayout();
    textlab_.setPosition((StageObj::startWidth - tipWidth) / 2, StageObj::startHeight - 80);
    if (clip_) clip_->setPosition(StageObj::startWidth / 2, StageObj::startHeight / 2);
}
static const Offer<&ScenceLoading::Show, &ScenceLoading::showProgress2, &ScenceLoading::getlables> loadingScreen;
static const OfferAs loadingOfTheirOwn[] = {
    {"ScenceLoading.showProgress",
     [](int percent, std::string text) {
         session<ScenceLoading>().showProgress2(percent, "正在加载..." + text + " " + std::to_string(percent) + "% ");
     },
     ""},
    {"ScenceLoading.close", [](std::string type) {
         // Any other type leaves the screen open.
         if (type == "autoClose") session<ScenceLoading>().close();
     }}};
